#include "engine/draw/canvas.h"

#include "engine/draw/canvas_images.h"
#include "engine/draw/canvas_texts.h"
#include "engine/draw/repainter.h"

#include <SDL.h>
#include <fmt/format.h>
#include <png.h>
#include <utility>

namespace engine {

using namespace paint;

struct Canvas::Data {
    struct Options {
        // Whether a frame waits until its pictures are read: offscreen, unless a benchmark measures it as in a window.
        bool waitsForPictures = false;
        bool paintsAll = false;  // also what is hidden or has not changed: to check that leaving it out does not change the picture
        bool hasGraphicsCard = true;
    };
    struct Layer {
        Surface* before = nullptr;
        Rect area;
        Color color;
        Matrix matrix;
        const Sprite* shape = nullptr;
        bool inverted = false;  // the layer shows where `shape` is not opaque
    };

    Window& window;
    void (*finish)() = nullptr;  // waits until the graphics card has nothing left to do
    int deviceLosses = 0;        // Window::DeviceLosses() when the canvas last looked: a higher number means that all textures are lost
    Fit fit;
    TextureSheets sheets;
    Pictures pictures;
    GlyphCache glyphs;
    Surfaces surfaces;
    Brush brush;
    CanvasImages images;
    CanvasTexts texts;
    Repainter repainter;
    std::vector<State> saved;
    std::vector<Layer> layers;
    Stats stats, lastStats;  // of the frame that is being painted, and of the last finished one

    Data(Window& w, const Fonts& fonts, const Options& kind)
        : window(w),
          fit(w.GetFit()),
          sheets(w.Renderer()),
          pictures(sheets, kind.waitsForPictures),
          glyphs(sheets, fonts),
          surfaces(w.Renderer(), {w.IsOffscreen(), kind.paintsAll}),
          brush(surfaces),
          images(brush, pictures),
          texts(brush, images, glyphs, fonts, kind.waitsForPictures),
          repainter(surfaces, brush, {kind.paintsAll, kind.waitsForPictures, kind.hasGraphicsCard}) {
        brush.paintsAll = kind.paintsAll;
        brush.hasGraphicsCard = kind.hasGraphicsCard;
    }
    Matrix ToPixels() const { return {fit.scale, 0, 0, -fit.scale, fit.left, fit.top + fit.designHeight * fit.scale}; }
    void Flush() {
        sheets.Upload();
        repainter.Flush();
    }
};

Canvas::Canvas(Window& window, Fonts& fonts) {
    SDL_RendererInfo info{};
    SDL_GetRendererInfo(window.Renderer(), &info);
    const bool isOpenGl = std::string_view(info.name).starts_with("opengl");
    Data::Options kind;
    kind.waitsForPictures = window.IsOffscreen() && !SDL_GetHintBoolean("LAMPFOLK_HURRIES", SDL_FALSE);
    kind.paintsAll = SDL_GetHintBoolean("LAMPFOLK_PAINTS_ALL", SDL_FALSE);
    for (const std::string_view none : {"llvmpipe", "softpipe", "SwiftShader"})
        if (isOpenGl && GraphicsCard().find(none) != std::string_view::npos) kind.hasGraphicsCard = false;
    kind.hasGraphicsCard = SDL_GetHintBoolean("LAMPFOLK_HAS_CARD", SDL_bool(kind.hasGraphicsCard));
    _data = std::make_unique<Data>(window, fonts, kind);
    // Offscreen no display slows the game down: without a wait in each frame the renderer keeps the memory of dozens of frames.
    if (isOpenGl && window.IsOffscreen()) _data->finish = reinterpret_cast<void (*)()>(SDL_GL_GetProcAddress("glFinish"));
}
Canvas::~Canvas() = default;

void Canvas::Begin(const Color& background) {
    Data& d = *_data;
    if (const int losses = d.window.DeviceLosses(); std::exchange(d.deviceLosses, losses) != losses) {
        d.sheets.Forget();
        d.surfaces.ForgetTextures();
    }
    d.fit = d.window.GetFit();
    d.surfaces.background = background.WithAlpha(1);
    const bool isKeptPictureLost = !d.surfaces.Begin(d.fit.width, d.fit.height);
    d.repainter.BeginFrame(isKeptPictureLost);
    d.glyphs.Tidy();
    d.sheets.Tidy(double(SDL_GetTicks64()) / 1000);
    d.pictures.AddLoadedPictures();
    d.surfaces.SetTarget(d.surfaces.frame.texture);

    d.brush.unit = d.fit.scale;
    d.brush.state = {};
    d.brush.state.matrix = d.ToPixels();
    d.brush.state.clip = d.surfaces.grid.WholeWindow();
    d.saved.clear();
    d.layers.clear();
    d.stats = {};
}

void Canvas::End() {
    Data& d = *_data;
    while (!d.layers.empty()) EndLayer();
    d.sheets.Upload();
    d.repainter.End();
    if (d.finish) d.finish();
    d.stats.batches = d.surfaces.cost.batches;
    d.stats.quads = d.surfaces.TakeQuadCount();
    d.stats.textures = d.sheets.Count();
    d.lastStats = d.stats;
}

Repaint& Canvas::GetRepaint() const { return _data->repainter; }
Vec2 Canvas::Size() const { return {DesignWidth, _data->fit.designHeight}; }
Rect Canvas::WholeWindow() const { return _data->fit.WholeWindow(); }
const Canvas::Stats& Canvas::GetStats() const { return _data->lastStats; }
std::vector<std::string> Canvas::TakeProblems() { return std::exchange(_data->pictures.Problems(), {}); }

// ---------------------------------------------------------------- how things are painted

void Canvas::Save() { _data->saved.push_back(_data->brush.state); }

void Canvas::Restore() {
    if (_data->saved.empty()) return;
    _data->brush.state = _data->saved.back();
    _data->saved.pop_back();
}

void Canvas::Transform(const Matrix& matrix) { _data->brush.state.matrix = _data->brush.state.matrix * matrix; }
void Canvas::Tint(const Color& color) { _data->brush.state.tint = _data->brush.state.tint * color; }
void Canvas::Glow(bool on) { _data->brush.state.glow = on; }
void Canvas::Grey(bool on) { _data->brush.state.grey = on; }

static Box ToBox(const Rect& pixels) { return {pixels.x, pixels.y, pixels.Right(), pixels.Top()}; }

void Canvas::Clip(const Rect& area) {
    State& state = _data->brush.state;
    state.clip = state.clip.Intersected(ToBox(state.matrix.Bounds(area)));
}

Matrix Canvas::Current() const { return _data->ToPixels().Inverse() * _data->brush.state.matrix; }

bool Canvas::IsVisible(const Rect& area) const {
    const State& state = _data->brush.state;
    return state.tint.a > 0 && state.clip.Overlaps(ToBox(state.matrix.Bounds(area)));
}

// ---------------------------------------------------------------- what is painted

void Canvas::Draw(const Sprite* sprite, const Rect& area, const ImageStyle& style) {
    if (sprite && style.color.a * _data->brush.state.tint.a > 0) _data->images.AddImage(*sprite, area, style);
}

void Canvas::Draw(const Sprite* sprite, Vec2 position, const Color& color) {
    const Brush& brush = _data->brush;
    if (sprite) _data->images.AddWholeSprite(*sprite, brush.state.matrix * Matrix::Move(position - sprite->pivot), brush.Mix(color));
}

void Canvas::Draw(std::span<const Quad> quads) {
    Brush& brush = _data->brush;
    const bool glow = brush.state.glow;
    for (const Quad& quad : quads) {
        if (!quad.sprite || quad.color.a <= 0) continue;
        brush.state.glow = glow || quad.glow;
        _data->images.AddWholeSprite(
            *quad.sprite, brush.state.matrix * quad.matrix * Matrix::Move(-quad.sprite->pivot), brush.Mix(quad.color));
    }
    brush.state.glow = glow;
}

void Canvas::Draw(const TextLayout& text, Vec2 position) {
    if (text.Get() && _data->brush.state.tint.a > 0) _data->texts.Add(*text.Get(), position);
}

void Canvas::DrawStrip(const Sprite* sprite, const Rect& area, float shift, const Color& color) {
    if (!sprite || sprite->size.x <= 0 || area.IsEmpty()) return;
    const State before = _data->brush.state;
    Clip(area);
    _data->images.AddStrip(*sprite, area, shift, color);
    _data->brush.state = before;
}

void Canvas::FillRect(const Rect& area, const Color& color) { FillRect(area, color, color, color, color); }
void Canvas::FillRect(const Rect& area, const Color& lower, const Color& upper) { FillRect(area, lower, lower, upper, upper); }

void Canvas::FillRect(const Rect& area, const Color& lowerLeft, const Color& lowerRight, const Color& upperLeft, const Color& upperRight) {
    const Brush& brush = _data->brush;
    const TextureSheets::Picture* const white = _data->glyphs.WhitePicture();
    if (!white) return;
    const float u = (white->u0 + white->u1) / 2, v = (white->v0 + white->v1) / 2;
    Corners corners = brush.Place(brush.state.matrix, area, {u, v, u, v}, brush.Mix(lowerLeft));
    corners[1].color = brush.Mix(lowerRight);
    corners[2].color = brush.Mix(upperRight);
    corners[3].color = brush.Mix(upperLeft);
    Shape shape;
    shape.u0 = shape.u1 = u, shape.v0 = shape.v1 = v;
    shape.isSolid = true, shape.rowCount = 2;
    brush.Add(white->texture, corners, &shape);
}

// ---------------------------------------------------------------- layers

void Canvas::BeginLayer(const Rect& area, const Color& color, const Sprite* shape, bool inverted) {
    Data& d = *_data;
    State& state = d.brush.state;
    d.layers.push_back({d.surfaces.current, area, state.tint * color, state.matrix, shape, inverted});
    Save();
    Clip(area);
    const Box& clip = state.clip;
    Surface* const surface =
        d.surfaces.FindFreeLayer({std::floor(clip.left), std::floor(clip.top), std::ceil(clip.right), std::ceil(clip.bottom)});
    if (!surface) return Tint(color);  // without a surface the layer is cut to its area, but not to its shape
    ++d.stats.layers;
    d.surfaces.current = surface;
    state.tint = {};
    state.glow = false;
}

void Canvas::BeginFade(const Color& color) {
    State& state = _data->brush.state;
    const Matrix before = state.matrix;
    const Box clip = state.clip;
    state.matrix = {};
    BeginLayer({clip.left, clip.top, std::max(0.f, clip.right - clip.left), std::max(0.f, clip.bottom - clip.top)}, color);
    state.matrix = before;
    _data->saved.back().matrix = before;
}

void Canvas::EndLayer() {
    Data& d = *_data;
    if (d.layers.empty()) return;
    const Data::Layer layer = d.layers.back();
    d.layers.pop_back();
    SDL_Texture* const texture = d.surfaces.current->texture;
    if (d.surfaces.current == layer.before) return Restore();

    Brush& brush = d.brush;
    if (layer.shape) {
        brush.state.matrix = layer.matrix;
        brush.state.tint = {};
        brush.state.glow = false;
        brush.blend = layer.inverted ? brush.keepOutside : brush.keepInside;
        d.images.AddImage(*layer.shape, layer.area, {});
        brush.blend = brush.cover;
    }
    d.surfaces.current = layer.before;
    Restore();

    const Color tint = std::exchange(brush.state.tint, layer.color);
    const Rect shown = layer.shape && !layer.inverted ? d.images.CoveredArea(*layer.shape, layer.area) : layer.area;
    Corners corners = brush.Place(layer.matrix, shown, {}, brush.Mix({}));
    brush.state.tint = tint;
    for (Vertex& corner : corners) {
        corner.u = corner.x / float(d.fit.width);
        corner.v = corner.y / float(d.fit.height);
    }
    brush.Add(texture, corners);
}

// ---------------------------------------------------------------- reading the picture back

bool Canvas::SavePicture(const std::filesystem::path& file, std::string* error) {
    Data& d = *_data;
    d.Flush();
    std::vector<uint8_t> pixels(size_t(d.fit.width) * size_t(d.fit.height) * 4);
    if (!d.surfaces.Read({0, 0, d.fit.width, d.fit.height}, pixels.data())) {
        if (error) *error = fmt::format("The picture cannot be read back: {}", SDL_GetError());
        return false;
    }
    for (size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(d.fit.width);
    image.height = png_uint_32(d.fit.height);
    image.format = PNG_FORMAT_RGBA;
    if (png_image_write_to_file(&image, file.c_str(), 0, pixels.data(), 0, nullptr)) return true;
    if (error) *error = fmt::format("{}: {}", file.string(), image.message);
    return false;
}

Color Canvas::PixelAt(Vec2 point) {
    Data& d = *_data;
    d.Flush();
    const Fit& fit = d.fit;
    const int x = int(std::floor(fit.left + point.x * fit.scale)), y = int(std::floor(fit.top + (fit.designHeight - point.y) * fit.scale));
    uint8_t rgba[4] = {};
    if (x < 0 || y < 0 || x >= fit.width || y >= fit.height || !d.surfaces.Read({x, y, 1, 1}, rgba)) return {0, 0, 0, 0};
    return {float(rgba[0]) / 255, float(rgba[1]) / 255, float(rgba[2]) / 255, float(rgba[3]) / 255};
}

}  // namespace engine

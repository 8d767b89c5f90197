// scenerysheet: looks at battle backgrounds without starting the game. --help says how.
#include <cairo.h>
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <map>
#include <memory>
#include <stdexcept>

#include "app/command_line.h"
#include "engine/draw/atlas.h"
#include "engine/scenery/background.h"

namespace fs = std::filesystem;
using engine::BackgroundData;

namespace {

struct SurfaceDeleter {
    void operator()(cairo_surface_t* s) const { cairo_surface_destroy(s); }
};
using Surface = std::unique_ptr<cairo_surface_t, SurfaceDeleter>;
struct PenDeleter {
    void operator()(cairo_t* c) const { cairo_destroy(c); }
};
using Pen = std::unique_ptr<cairo_t, PenDeleter>;

struct Options {
    fs::path assets = "assets", art = "build/art", actors;  // actors: a picture that is laid where the fighters are
    std::vector<double> scrolls{0};                         // how far the camera has gone, for each picture
    double time = 0, size = 0.5;                            // time: the second at which moving things are drawn; size: scale of the picture
    int width = 1080, top = 900, bottom = 250, columns = 0;  // top, bottom: units that are drawn above and below the ground line
    bool check = false;                                      // draws nothing, but checks whether the backgrounds repeat without a seam
    fs::path out;
    std::vector<std::string> backgrounds;
};

// The sprites of some built atlases, read and coloured when they are first needed.
class Sprites {
public:
    explicit Sprites(const fs::path& art) : _atlases(art) {}

    BackgroundData Load(const std::string& file) {
        const std::vector<std::string> sheets = BackgroundData::ReadAtlasNames(file);
        for (const std::string& sheet : sheets)
            if (!_atlases.Has(sheet)) throw std::runtime_error(sheet + ": is not there; build the art first");
        const auto find = [&](std::string_view name) -> const engine::Sprite* {
            for (const std::string& sheet : sheets)
                if (const engine::Sprite* const sprite = _atlases.FindOrNone(sheet, name)) return sprite;
            return nullptr;
        };
        BackgroundData data = BackgroundData::Load(file, [&](std::string_view name) -> std::optional<BackgroundData::Box> {
            const engine::Sprite* const s = find(name);
            if (!s) return {};
            const engine::Rect box = s->trimmed.Moved({-s->pivot.x, -s->pivot.y});
            return BackgroundData::Box{box.x, box.y, box.Right(), box.Top()};
        });
        for (const std::string& name : data.Names()) _sprites.push_back(find(name));
        return data;
    }

    void Draw(cairo_t* pen, const BackgroundData::PlacedSprite& placed) {
        const engine::Sprite& s = *_sprites[size_t(placed.name)];
        cairo_save(pen);
        cairo_translate(pen, placed.x, -placed.y);
        cairo_rotate(pen, -placed.rotation * M_PI / 180);
        cairo_scale(pen, placed.scaleX, placed.scaleY);
        cairo_translate(pen, s.trimmed.x - s.pivot.x, s.pivot.y - s.trimmed.Top());
        cairo_scale(pen, 1 / s.pixelsPerUnit, 1 / s.pixelsPerUnit);
        cairo_set_source_surface(pen, GetColoured(s, placed.colour), 0, 0);
        cairo_pattern_set_filter(cairo_get_source(pen), CAIRO_FILTER_BILINEAR);
        cairo_pattern_set_extend(cairo_get_source(pen), CAIRO_EXTEND_PAD);  // the renderer's textures have no soft rim either
        cairo_rectangle(pen, 0, 0, s.width, s.height);
        cairo_clip(pen);
        cairo_paint_with_alpha(pen, placed.colour.a / 255.0);
        cairo_restore(pen);
    }

    size_t bytes = 0;  // of all pictures, uncompressed

private:
    cairo_surface_t* GetColoured(const engine::Sprite& s, BackgroundData::Colour colour) {
        Surface& surface = _colouredSprites[{&s, colour.r << 16 | colour.g << 8 | colour.b}];
        if (!surface) {
            surface.reset(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, s.width, s.height));
            const std::vector<uint8_t> pixels = ReadPixels(s);
            bytes += pixels.size();
            const int stride = cairo_image_surface_get_stride(surface.get());
            const uint8_t times[4] = {colour.b, colour.g, colour.r, 255};
            for (int y = 0; y < s.height; ++y) {
                const uint8_t* in = pixels.data() + size_t(y) * size_t(s.width) * 4;
                uint8_t* out = cairo_image_surface_get_data(surface.get()) + y * stride;
                for (int i = 0; i < s.width * 4; ++i)
                    out[i] = uint8_t(in[i % 4 == 0 ? i + 2 : i % 4 == 2 ? i - 2 : i] * times[i % 4] / 255);  // cairo wants blue first
            }
            cairo_surface_mark_dirty(surface.get());
        }
        return surface.get();
    }

    engine::Atlases _atlases;
    std::vector<const engine::Sprite*> _sprites;
    std::map<std::pair<const engine::Sprite*, int>, Surface> _colouredSprites;
};

struct Scene {
    Sprites sprites;
    BackgroundData data;

    Scene(const Options& options, const std::string& key) : sprites(options.art) {
        const std::vector<std::string> files = BackgroundData::Files(options.assets.string(), key);
        data = sprites.Load(files.front());
        if (files.size() > 1) data.AddDressing(sprites.Load(files.back()));
    }

    // Draws the scene into a picture whose origin is the left end of the ground line.
    void Draw(cairo_t* pen, const Options& options, double scroll, cairo_surface_t* actors) {
        const auto part = [&](BackgroundData::Part which) {
            data.VisitSprites(which, scroll, float(options.width), options.time,
                [&](const BackgroundData::PlacedSprite& placed) { sprites.Draw(pen, placed); });
        };
        part(BackgroundData::Part::behindFighters);
        if (actors) {
            cairo_set_source_surface(pen, actors, 0, -cairo_image_surface_get_height(actors) + 150);
            cairo_paint(pen);
        }
        part(BackgroundData::Part::inFrontOfFighters);
    }

    Surface Picture(const Options& options, double scroll) {
        Surface surface(cairo_image_surface_create(CAIRO_FORMAT_RGB24, options.width, options.top + options.bottom));
        Pen pen(cairo_create(surface.get()));
        cairo_translate(pen.get(), 0, options.top);
        Draw(pen.get(), options, scroll, nullptr);
        return surface;
    }
};

// Prints and returns whether a background repeats without a seam: the picture after the full repeat has to equal the first one, apart from
// rounding, and no pixel may be unpainted.
bool CheckBackgroundHasNoSeam(const Options& options, const std::string& key) {
    Scene scene(options, key);
    const double repeat = scene.data.RepeatDistance();
    const Surface first = scene.Picture(options, 0), again = scene.Picture(options, repeat);
    const int size = cairo_image_surface_get_stride(first.get()) * cairo_image_surface_get_height(first.get());
    const uint8_t *a = cairo_image_surface_get_data(first.get()), *b = cairo_image_surface_get_data(again.get());
    int worst = 0, unpainted = 0;
    for (int i = 0; i < size; i += 4) {
        for (int c = 0; c < 3; ++c) worst = std::max(worst, std::abs(a[i + c] - b[i + c]));
        unpainted += a[i] == 0 && a[i + 1] == 0 && a[i + 2] == 0;
    }
    const bool good = worst <= 2 && unpainted == 0;
    fmt::print("{:<6} {:<22} repeats after {:>8.0f} units, largest difference {}, unpainted {}, textures {:.2f} MB{}\n", key,
        scene.data.Title(), repeat, worst, unpainted, scene.sprites.bytes / 1e6, good ? "" : "   <-- SEAM");
    return good;
}

void DrawCaption(cairo_t* pen, const std::string& text) {
    cairo_select_font_face(pen, "Dosis", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_BOLD);
    cairo_set_font_size(pen, 54);
    cairo_move_to(pen, 24, 60);
    cairo_text_path(pen, text.c_str());
    cairo_set_line_join(pen, CAIRO_LINE_JOIN_ROUND);
    cairo_set_line_width(pen, 12);
    cairo_set_source_rgb(pen, 0.17, 0.14, 0.28);
    cairo_stroke_preserve(pen);
    cairo_set_source_rgb(pen, 1, 0.96, 0.89);
    cairo_fill(pen);
}

// Draws all chosen backgrounds side by side into one picture file.
void Sheet(const Options& options) {
    const int count = int(options.backgrounds.size() * options.scrolls.size());
    const int columns = std::min(count, options.columns ? options.columns : options.scrolls.size() > 1 ? int(options.scrolls.size()) : 4);
    const int rows = (count + columns - 1) / columns;
    const double gap = 16, high = options.top + options.bottom;
    Surface sheet(cairo_image_surface_create(
        CAIRO_FORMAT_RGB24, int((columns * (options.width + gap) - gap) * options.size), int((rows * (high + gap) - gap) * options.size)));
    Surface actors(options.actors.empty() ? nullptr : cairo_image_surface_create_from_png(options.actors.c_str()));
    Pen pen(cairo_create(sheet.get()));
    int index = 0;
    for (const auto& key : options.backgrounds) {
        Scene scene(options, key);
        for (double scroll : options.scrolls) {
            cairo_save(pen.get());
            cairo_scale(pen.get(), options.size, options.size);
            cairo_translate(pen.get(), index % columns * (options.width + gap), index / columns * (high + gap));
            cairo_rectangle(pen.get(), 0, 0, options.width, high);
            cairo_clip(pen.get());
            cairo_translate(pen.get(), 0, options.top);
            scene.Draw(pen.get(), options, scroll, actors.get());
            cairo_translate(pen.get(), 0, -options.top);
            DrawCaption(pen.get(), fmt::format("{}  {}", key, scene.data.Title()));
            cairo_restore(pen.get());
            ++index;
        }
    }
    if (cairo_surface_write_to_png(sheet.get(), options.out.c_str()) != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error(options.out.string() + ": cannot be written");
}

std::optional<int> Read(int argc, char** argv, Options& options) {
    CommandLine line(
        "scenerysheet [options] out.png [background…]\nscenerysheet --check [options] [background…]\n"
        "Draws the places in which fights happen, side by side; without names all of them. \"bg4 hard\" is a place in a dressing.");
    line.Switch("--check", "draws nothing; says whether their seams are seen", options.check)
        .Option("--scroll", "0,300,600", "how far the camera has gone", options.scrolls)
        .Option("--time", "2.5", "seconds, for what moves by itself", options.time)
        .Option("--width", "1080", "of the view", options.width)
        .Option("--size", "0.5", "scale of the picture", options.size)
        .Option("--top", "900", "units above the ground line", options.top)
        .Option("--bottom", "250", "units below it", options.bottom)
        .Option("--columns", "4", "pictures in a row", options.columns)
        .Option("--actors", "a.png", "a picture laid where the fighters are", options.actors)
        .Option("--assets", "FOLDER", "where the places are", options.assets)
        .Option("--art", "FOLDER", "the built pictures", options.art)
        .SetWordCount(0);
    if (const auto end = line.Read(argc, argv)) return end;
    std::vector<std::string> names = line.words;
    if (!options.check) {
        if (names.empty()) return std::fprintf(stderr, "Where to? --help says more.\n"), 2;
        options.out = names.front();
        names.erase(names.begin());
    }
    if (names.empty()) {
        for (const auto& entry : fs::directory_iterator(options.assets / "backgrounds"))
            if (entry.path().extension() == ".xml") names.push_back(entry.path().stem().string());
        for (const auto& entry : fs::directory_iterator(options.assets / "dressings"))
            names.push_back("bg1 " + entry.path().stem().string());
        std::sort(names.begin(), names.end(), [](const auto& a, const auto& b) { return std::pair(a.size(), a) < std::pair(b.size(), b); });
    }
    options.backgrounds = names;
    return std::nullopt;
}

}  // namespace

int main(int argc, char** argv) {
    try {
        Options options;
        if (const auto end = Read(argc, argv, options)) return *end;
        if (!options.check) return Sheet(options), 0;
        bool good = true;
        for (const auto& key : options.backgrounds) good &= CheckBackgroundHasNoSeam(options, key);
        return good ? 0 : 1;
    } catch (const std::exception& error) {
        fmt::print(stderr, "scenerysheet: {}\n", error.what());
        return 1;
    }
}

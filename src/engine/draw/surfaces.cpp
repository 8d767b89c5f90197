#include "engine/draw/surfaces.h"

#include "engine/draw/sheets.h"

#include <algorithm>
#include <cmath>

namespace engine::paint {

void Surface::Destroy() {
    if (texture) SDL_DestroyTexture(texture);
    texture = nullptr;
    Forget();
}

Surfaces::Surfaces(SDL_Renderer* renderer, const Options& kind)
    : _renderer(renderer),
      _options(kind),
      _presenter(renderer),
      _isFrameInWindow(_presenter.CanShow() && !kind.isOffscreen && !kind.paintsAll) {
    SDL_AddEventWatch(&OnSdlEvent, this);
}

Surfaces::~Surfaces() {
    SDL_DelEventWatch(&OnSdlEvent, this);
    Each([](Surface& surface) { surface.Destroy(); });
}

// Notes events after which everything has to be painted or shown anew: a changed window, and the loss of painted textures. Some graphics
// cards lose painted textures, but no others, when the window changes.
int Surfaces::OnSdlEvent(void* self, SDL_Event* event) {
    auto& surfaces = *static_cast<Surfaces*>(self);
    if (event->type == SDL_RENDER_TARGETS_RESET) surfaces._hasLostTextures = true;
    if (event->type == SDL_WINDOWEVENT && event->window.event < SDL_WINDOWEVENT_ENTER) surfaces._fullRefreshesLeft = kSettleFrames;
    return 0;
}

bool Surfaces::Begin(int width, int height) {
    const Box before = grid.WholeWindow();
    grid.Fit(width, height);
    if (grid.WholeWindow() != before) Each([](Surface& surface) { surface.Destroy(); });
    current = &frame;
    isPaintingKept = false;
    FindFreeLayer({});  // pages fade in on a layer: its texture is made now, not when the first one opens
    FreeIdleLayers();
    ClearBatches(frame, frameLayers);
    cost = {};
    const bool isNew = _hasLostTextures.exchange(false) || !kept.texture || !KeepsFrame();
    if (isNew) Each([](Surface& surface) { surface.Forget(); });
    if (!KeepsFrame() && (_options.isOffscreen || !_options.paintsAll)) frame.texture = MakeTarget();
    if (!kept.texture && !_options.paintsAll) kept.texture = MakeTarget();
    return !isNew;
}

void Surfaces::ForgetTextures() {
    Each([](Surface& surface) { surface.texture = nullptr, surface.Forget(); });
}

SDL_Texture* Surfaces::MakeTarget() const {
    const Box all = grid.WholeWindow();
    SDL_Texture* const texture =
        SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, int(all.right), int(all.bottom));
    if (texture) SDL_SetTextureScaleMode(texture, SDL_ScaleModeNearest);
    return texture;
}

void Surfaces::ClearBatches(Surface& surface, const Layers& layers) {
    surface.batches.Clear();
    for (const auto& layer : layers) layer->batches.Clear(), layer->places.clear();
}

int Surfaces::TakeQuadCount() {
    int quads = 0;
    Each([&](Surface& surface) { quads += surface.batches.TakeQuadCount(); });
    return quads;
}

bool Surfaces::IsKeptSurfaceOld() const { return SDL_GetTicks64() - kept.summedAt > 5000; }

// Frees the textures of layers that were not used for a while: two pages that fade over each other need more of them than anything else.
void Surfaces::FreeIdleLayers() {
    constexpr uint64_t kIdle = 500;  // milliseconds
    for (size_t i = 1; i < frameLayers.size(); ++i)
        if (SDL_GetTicks64() - frameLayers[i]->summedAt > kIdle) frameLayers[i]->Destroy();
    for (const auto& surface : keptLayers)
        if (IsKeptSurfaceOld()) surface->Destroy();
}

Surface* Surfaces::FindFreeLayer(const Box& place) {
    Layers& layers = isPaintingKept ? keptLayers : frameLayers;
    size_t number = 0;
    for (size_t i = 0; i < layers.size(); ++i)
        if (layers[i].get() == current) number = i + 1;
    const auto isTaken = [&](const Surface& s) { return std::ranges::any_of(s.places, [&](const Box& o) { return o.Overlaps(place); }); };
    while (number < layers.size() && isTaken(*layers[number])) ++number;
    if (number == layers.size()) layers.emplace_back(std::make_unique<Surface>())->isForLayers = true;
    Surface& surface = *layers[number];
    if (!surface.texture) surface.texture = MakeTarget();
    if (!surface.texture) return nullptr;
    surface.places.push_back(place);
    return &surface;
}

// ---------------------------------------------------------------- what has changed

void Surfaces::UpdateChecksums(Surface& surface, const std::function<void(size_t)>& before, std::vector<uint64_t>* later, size_t from) {
    // If the last call for this surface was kKeepSecondsWhenFull ago or longer, the sheets may hold another picture in the same place by now.
    // The checksums wouldn't show that, so everything counts as changed.
    if (const uint64_t now = SDL_GetTicks64();
        double(now - std::exchange(surface.summedAt, now)) >= TextureSheets::kKeepSecondsWhenFull * 1000)
        surface.Forget();
    std::vector<uint64_t>& tiles = surface.wanted;
    tiles.assign(grid.Count(), EmptyTileChecksum());
    if (later) later->assign(tiles.size(), 0);
    const std::span<const Batch> batches = surface.batches.All();
    for (size_t i = 0; i < batches.size(); ++i) {
        if (before) before(i);
        const Batch& batch = batches[i];
        const Surface* const source = SurfaceShownBy(batch);
        const Box clip = batch.isClipped ? batch.clip : grid.WholeWindow();
        const uint64_t start = Mix(Mix(uint64_t(batch.blend), uint64_t(batch.texture)), &clip, sizeof clip);
        for (size_t k = 0; k < batch.boxes.size(); ++k) {
            const Box box = batch.boxes[k].Intersected(clip);
            if (box.Area() <= 0) continue;
            const uint64_t sum = Mix(start, &batch.vertices[k * 4], 4 * sizeof(Vertex));
            grid.Each(box, [&](size_t tile) {
                const uint64_t seen = source ? Mix(sum, source->wanted[tile]) : sum;
                tiles[tile] = Mix(tiles[tile], seen);
                if (later && i >= from) (*later)[tile] = Mix((*later)[tile], seen);
            });
        }
    }
    if (before) before(batches.size());
}

// The surface that a batch shows, if it shows one. Such a batch shows each pixel in its own place.
Surface* Surfaces::SurfaceShownBy(const Batch& batch) {
    if (!batch.texture) return nullptr;
    if (batch.texture == kept.texture) return &kept;
    for (const Layers* const layers : {&frameLayers, &keptLayers})
        for (const auto& surface : *layers)
            if (batch.texture == surface->texture) return surface.get();
    return nullptr;
}

void Surfaces::UpdateAllSourceChecksums(const Layers& layers) {
    for (size_t i = layers.size(); i-- > 0;)
        if (!layers[i]->places.empty()) UpdateSourceChecksums(*layers[i]);
}

void Surfaces::UpdateSourceChecksums(Surface& surface) {
    UpdateChecksums(surface);
    surface.painted.resize(surface.wanted.size());
    for (size_t i = 0; i < surface.wanted.size(); ++i)
        if (surface.painted[i] != surface.wanted[i]) surface.painted[i] = 0;
}

// ---------------------------------------------------------------- painting

void Surfaces::PaintSurfacesShownBy(const Surface& surface, std::span<const Box> parts) {
    const auto paint = [&](Surface& source) {
        if (!source.texture || &source == &surface) return;
        source.seen.assign(source.wanted.size(), false);
        bool isSeen = false;
        for (const Batch& batch : surface.batches.All())
            for (size_t k = 0; batch.texture == source.texture && k < batch.boxes.size(); ++k)
                for (const Box& part : parts)
                    if (const Box seen = batch.boxes[k].Intersected(part); seen.Area() > 0)
                        grid.Each(seen, [&](size_t tile) { isSeen = source.seen[tile] = true; });
        if (!isSeen) return;
        grid.FindChanges(source.missing,
            [&](size_t tile) { return source.seen[tile] && source.painted[tile] != source.wanted[tile] ? Tile::Changed : Tile::Same; });
        if (source.missing.empty()) return;
        PaintSurfacesShownBy(source, source.missing);
        SetTarget(source.texture);
        Paint(source, source.batches.Count(), source.missing);
        for (const Box& part : source.missing) grid.Each(part, [&](size_t tile) { source.painted[tile] = source.wanted[tile]; });
    };
    paint(kept);
    for (Layers* const layers : {&frameLayers, &keptLayers})
        for (const auto& source : *layers) paint(*source);
}

static SDL_Rect ToSdlRect(const Box& part) {
    return {int(part.left), int(part.top), int(part.right - part.left), int(part.bottom - part.top)};
}

void Surfaces::Paint(const Surface& surface, size_t count, std::span<const Box> parts) {
    const Color color = surface.isForLayers ? Color{0, 0, 0, 0} : background;
    for (const Box& part : parts) {
        const SDL_Rect area = ToSdlRect(part);
        SDL_RenderSetClipRect(_renderer, nullptr);
        SDL_SetRenderDrawBlendMode(_renderer, SDL_BLENDMODE_NONE);
        SDL_SetRenderDrawColor(_renderer, ColorByte(color.r), ColorByte(color.g), ColorByte(color.b), ColorByte(color.a));
        SDL_RenderFillRect(_renderer, &area);
        AddCost(part.Area(), 0.15f);
        for (const Batch& batch : surface.batches.All().first(count)) Draw(batch, part);
    }
}

// Paints what shows of a batch in a part of the target.
void Surfaces::Draw(const Batch& batch, const Box& part) {
    const Box clip = batch.isClipped ? batch.clip.Intersected(part) : part;
    _vertexIndices.clear();
    float area = 0;
    for (size_t k = 0; k < batch.boxes.size(); ++k) {
        const float seen = batch.boxes[k].Intersected(clip).Area();
        if (seen <= 0) continue;
        area += seen * batch.FilledShare(k);
        for (const int corner : {0, 1, 2, 0, 2, 3}) _vertexIndices.push_back(int(k) * 4 + corner);
    }
    if (_vertexIndices.empty()) return;
    ++cost.batches;
    const bool covers = batch.blend == SDL_BLENDMODE_NONE;  // without blending: costs less, as measured with Mesa's llvmpipe
    AddCost(area, batch.texture ? covers ? 0.45f : 1 : covers ? 0.15f : 0.4f);
    if (clip == grid.WholeWindow()) {
        SDL_RenderSetClipRect(_renderer, nullptr);
    } else {
        const int left = int(std::floor(clip.left + 0.5f)), top = int(std::floor(clip.top + 0.5f));
        const SDL_Rect cut{left, top, int(std::floor(clip.right + 0.5f)) - left, int(std::floor(clip.bottom + 0.5f)) - top};
        SDL_RenderSetClipRect(_renderer, &cut);
    }
    if (batch.texture) SDL_SetTextureBlendMode(batch.texture, batch.blend);
    else SDL_SetRenderDrawBlendMode(_renderer, batch.blend);
    const Vertex* const v = batch.vertices.data();
    SDL_RenderGeometryRaw(_renderer, batch.texture, &v->x, sizeof(Vertex), &v->color, sizeof(Vertex), &v->u, sizeof(Vertex),
        int(batch.vertices.size()), _vertexIndices.data(), int(_vertexIndices.size()), sizeof(int));
}

void Surfaces::CopyKeptSurface(const Box& part) {
    const SDL_Rect area = ToSdlRect(part);
    SDL_RenderSetClipRect(_renderer, nullptr);
    SDL_SetTextureBlendMode(kept.texture, SDL_BLENDMODE_NONE);
    SDL_RenderCopy(_renderer, kept.texture, &area, &area);
    AddCost(part.Area(), 0.15f);
}

void Surfaces::SetTarget(SDL_Texture* texture) {
    _target = texture;
    SDL_SetRenderTarget(_renderer, texture);
    SDL_RenderSetClipRect(_renderer, nullptr);
}

void Surfaces::Clear(const Color& color) {
    SDL_SetRenderDrawColor(_renderer, ColorByte(color.r), ColorByte(color.g), ColorByte(color.b), ColorByte(color.a));
    SDL_RenderClear(_renderer);
}

bool Surfaces::Read(const SDL_Rect& area, uint8_t* rgba) {
    SDL_Texture* const before = _target;
    if (!before && frame.texture) SetTarget(frame.texture);
    const bool isRead = SDL_RenderReadPixels(_renderer, &area, SDL_PIXELFORMAT_RGBA32, rgba, area.w * 4) == 0;
    if (before != _target) SetTarget(before);
    return isRead;
}

void Surfaces::Show(std::span<const Box> changes) {
    SetTarget(nullptr);
    if (_options.isOffscreen) return SDL_RenderPresent(_renderer);
    if (_isFrameInWindow) {
        Box all;
        for (const Box& part : changes) all = all.Area() > 0 ? all.United(part) : part;
        if (_fullRefreshesLeft <= 0) {
            if (all.Area() > 0) _presenter.Show(ToSdlRect(all));  // in one piece, as each call waits for an answer of the display
            return;
        }
        --_fullRefreshesLeft;
        frame.Forget();
    }
    if (frame.texture) {
        SDL_SetTextureBlendMode(frame.texture, SDL_BLENDMODE_NONE);
        SDL_RenderCopy(_renderer, frame.texture, nullptr, nullptr);
        AddCost(grid.WholeWindow().Area(), 0.3f);
    }
    SDL_RenderPresent(_renderer);
}

}  // namespace engine::paint

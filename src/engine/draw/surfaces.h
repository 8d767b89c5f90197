// Surfaces to paint on: textures as large as the window, each with the batches that are drawn there. A surface can show another one, as the
// window shows a page that fades. Only visible parts that have changed are painted. No other class draws with SDL.
#pragma once
#include "engine/draw/batches.h"
#include "engine/draw/partial_presenter.h"
#include "engine/draw/tile_grid.h"

#include <atomic>
#include <functional>
#include <memory>
#include <vector>

namespace engine::paint {

// A picture that is painted by itself: the whole frame, a background that is kept for some frames, or layers.
struct Surface {
    SDL_Texture* texture = nullptr;
    Batches batches;                        // what is painted on the surface, from back to front
    std::vector<uint64_t> painted, wanted;  // for each tile a checksum of what has been painted there, and of what should be
    uint64_t summedAt = 0;                  // when `wanted` was worked out, in milliseconds

    // For a surface that others show: which of its tiles they need now, and the parts of those that have yet to be painted.
    std::vector<uint8_t> seen;
    std::vector<Box> missing;

    bool isForLayers = false;  // whether layers are painted on this surface; layers that don't touch each other share one
    std::vector<Box> places;   // the parts of the surface on which layers are painted

    void Forget() { painted.clear(); }  // all of the surface has to be painted anew
    void Destroy();
};

// All surfaces of a window: the frame that it shows, and the layers that are painted apart.
class Surfaces {
public:
    struct Options {
        bool isOffscreen = false;
        bool paintsAll = false;  // also what has not changed since the last frame
    };
    Surfaces(SDL_Renderer* renderer, const Options& kind);
    ~Surfaces();
    Surfaces(const Surfaces&) = delete;

    // For layers (Canvas::BeginLayer). One within another lies on a later surface of the list.
    using Layers = std::vector<std::unique_ptr<Surface>>;
    Surface frame;  // what the display shows
    Surface kept;   // what a page covers, kept for some frames; without such a page, scenery that rests while things before it move
    Layers frameLayers, keptLayers;  // the layers of `frame`, and those of `kept`
    Surface* current = &frame;       // the surface to which the next quads are added
    bool isPaintingKept = false;     // whether quads are added to `kept` or one of its layers now, and not to `frame`
    TileGrid grid;
    Color background;

    bool Begin(int width, int height);                                     // false when nothing is left of what was painted before
    void ForgetTextures();                                                 // when the graphics card has lost them
    bool KeepsFrame() const { return frame.texture || _isFrameInWindow; }  // whether what was painted stays until the next frame
    bool IsKeptSurfaceOld() const;  // whether `kept` was painted so long ago that pictures in it may have left the sheets
    void ClearBatches(Surface& surface, const Layers& layers);  // drops the quads collected for them
    // Returns a surface with room for a layer at `place`, later in the list than the surface that will show the layer. Null when the
    // graphics card has no memory left.
    Surface* FindFreeLayer(const Box& place);

    // Works out `wanted`: for each tile a checksum of all that lies there, in its order. `before` is called before each batch, and at the end
    // with their number. `later` gets the checksums of only those batches that come from `from` on.
    void UpdateChecksums(
        Surface& surface, const std::function<void(size_t batch)>& before = {}, std::vector<uint64_t>* later = nullptr, size_t from = 0);
    uint64_t EmptyTileChecksum() const { return Mix(1, &background, sizeof background); }
    void UpdateAllSourceChecksums(const Layers& layers);  // has to run before UpdateChecksums() for the surface that shows these layers
    void UpdateSourceChecksums(Surface& surface);         // updates the checksums of one layer, and marks its changed tiles as not painted

    // Paints the surfaces that this one shows, as far as these parts of it need them and they are not up to date.
    void PaintSurfacesShownBy(const Surface& surface, std::span<const Box> parts);
    // Paints these parts of the first `count` batches of a surface on the present target.
    void Paint(const Surface& surface, size_t count, std::span<const Box> parts);
    void Draw(const Batch& batch, const Box& part);
    void CopyKeptSurface(const Box& part);  // copies a part of `kept` to the present target
    void SetTarget(SDL_Texture* texture);
    void Clear(const Color& color);
    bool Read(const SDL_Rect& area, uint8_t* rgba);

    // Brings the finished frame to the display, in which these parts have changed.
    void Show(std::span<const Box> changes);

    // What the present frame costs: 1 screen is the whole window painted once with a picture that lets something through.
    struct Cost {
        int batches = 0;
        double paintedScreens = 0;  // 1: as much work as a picture that covers the whole window and lets something through
    };
    Cost cost;
    int TakeQuadCount();  // how many quads were added since the last call

private:
    template <class See>
    void Each(See&& see) {
        for (Surface* const surface : {&frame, &kept}) see(*surface);
        for (Layers* const layers : {&frameLayers, &keptLayers})
            for (const auto& surface : *layers) see(*surface);
    }
    SDL_Texture* MakeTarget() const;              // a texture as large as the window, to paint on; null if there is no memory left
    void FreeIdleLayers();                        // frees the textures of layers that were not used for a while
    Surface* SurfaceShownBy(const Batch& batch);  // the surface whose picture the batch draws; null: it draws something else
    // `weight`: the cost of painting a pixel, 1 for that of a picture that lets something through.
    void AddCost(float area, float weight) { cost.paintedScreens += double(area / grid.WholeWindow().Area() * weight); }
    static int OnSdlEvent(void* self, SDL_Event* event);

    SDL_Renderer* _renderer;
    Options _options;
    PartialPresenter _presenter;  // shows only the changed parts of a frame, where the system can do that
    bool _isFrameInWindow;        // the window itself keeps what was painted, so that no texture has to be copied to it in each frame
    SDL_Texture* _target = nullptr;
    std::vector<int> _vertexIndices;  // of the triangles that are being painted; kept to save allocations
    std::atomic<bool> _hasLostTextures = false;
    static constexpr int kSettleFrames = 3;  // frames that the driver takes to follow a change of the window
    // For so many more frames the whole window is shown anew, after it was covered or resized.
    std::atomic<int> _fullRefreshesLeft = kSettleFrames;
};

}  // namespace engine::paint

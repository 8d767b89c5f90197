#include "engine/draw/pictures.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace engine {

int& Pictures::MissingCount() {
    thread_local int count = 0;
    return count;
}

int& Pictures::BlankPlaceCount() {
    thread_local int count = 0;
    return count;
}

std::atomic<int>& Pictures::PendingReads() {
    static std::atomic<int> count = 0;
    return count;
}

// The picture in half its size. What lies beyond its edge counts as empty.
static std::vector<uint8_t> Halve(const std::vector<uint8_t>& rgba, int width, int height) {
    const int w = (width + 1) / 2, h = (height + 1) / 2;
    std::vector<uint8_t> half(size_t(w) * size_t(h) * 4);
    for (int y = 0; y < h; ++y) {
        for (int x = 0; x < w; ++x) {
            const bool hasRight = 2 * x + 1 < width, hasBelow = 2 * y + 1 < height;
            const uint8_t* const from = rgba.data() + (size_t(2 * y) * size_t(width) + size_t(2 * x)) * 4;
            const uint8_t* const below = from + size_t(width) * 4;
            uint8_t* const to = half.data() + (size_t(y) * size_t(w) + size_t(x)) * 4;
            for (int c = 0; c < 4; ++c)
                to[c] = uint8_t(
                    (from[c] + (hasRight ? from[c + 4] : 0) + (hasBelow ? below[c] : 0) + (hasRight && hasBelow ? below[c + 4] : 0) + 2) /
                    4);
        }
    }
    return half;
}

Pictures::~Pictures() {
    for (std::jthread& thread : _threads) thread.request_stop();
    _threads.clear();
    PendingReads() -= static_cast<int>(_wantedPictures.size());
}

Pictures::Pixels Pictures::Read(const Sprite& sprite, size_t variant) const {
    Pixels result{&sprite, variant, {}, {}};
    std::vector<uint8_t> rgba;
    try {
        rgba = ReadPixels(sprite);
    } catch (const std::exception& e) {
        result.problem = e.what();
        return result;
    }
    int width = sprite.width, height = sprite.height;
    for (size_t i = 0; i < variant / 2; ++i) {
        rgba = Halve(rgba, width, height);
        width = (width + 1) / 2;
        height = (height + 1) / 2;
    }
    for (size_t i = 0; variant % 2 && i < rgba.size(); i += 4) {
        uint8_t* const p = rgba.data() + i;
        p[0] = p[1] = p[2] = uint8_t((p[0] * 54 + p[1] * 183 + p[2] * 19) / 256);
    }
    result.shape = FindShape(rgba, width, height);
    result.framedPixels = _sheets.AddBorder(width, height, rgba.data());
    return result;
}

const TextureSheets::Picture* Pictures::Add(Pixels pixels) {
    const Sprite& sprite = *pixels.sprite;
    Variant& variant = _variants[size_t(sprite.number)][pixels.variant];
    variant.isWanted = false;
    variant.isBroken = !pixels.problem.empty();
    if (variant.isBroken) return _problems.push_back(std::move(pixels.problem)), nullptr;
    const int width = pixels.framedPixels.width, height = pixels.framedPixels.height;
    TextureSheets::Picture* const picture = _sheets.Add(std::move(pixels.framedPixels), &variant.picture);
    if (!picture) return nullptr;
    const float perPixelU = (picture->u1 - picture->u0) / float(width), perPixelV = (picture->v1 - picture->v0) / float(height);
    picture->shape = std::make_unique<const Shape>(pixels.shape.InTexture({picture->u0, picture->v0, perPixelU, perPixelV}));
    const float full = float(1 << pixels.variant / 2);
    picture->u1 = picture->u0 + (picture->u1 - picture->u0) * float(sprite.width) / full / float(width);
    picture->v1 = picture->v0 + (picture->v1 - picture->v0) * float(sprite.height) / full / float(height);
    return picture;
}

const TextureSheets::Picture* Pictures::Load(const Sprite& sprite, size_t number) {
    std::array<Variant, 6>& variants = _variants[size_t(sprite.number)];
    Variant& variant = variants[number];
    if (variant.isBroken) return nullptr;
    if (_waitsForPictures) return Add(Read(sprite, number));
    if (!std::exchange(variant.isWanted, true)) {
        const std::lock_guard lock(_mutex);
        _wantedPictures.emplace_back(&sprite, number);
        ++PendingReads();
        while (_threads.size() < kThreads) _threads.emplace_back([this](std::stop_token stop) { ReadInBackground(stop); });
        _changed.notify_all();
    }
    ++MissingCount();
    for (size_t other = number % 2; other < variants.size(); other += 2)  // until this size is read, another one is shown
        if (variants[other].picture) return _sheets.MarkSeen(*variants[other].picture), variants[other].picture;
    ++BlankPlaceCount();
    return nullptr;
}

void Pictures::ReadInBackground(std::stop_token stop) {
    std::unique_lock lock(_mutex);
    while (_changed.wait(lock, stop, [this] { return !_wantedPictures.empty(); })) {
        if (stop.stop_requested()) return;
        const auto [sprite, variant] = _wantedPictures.front();
        _wantedPictures.pop_front();
        lock.unlock();
        Pixels pixels = Read(*sprite, variant);
        lock.lock();
        _loadedPictures.push_back(std::move(pixels));
        --PendingReads();
    }
}

void Pictures::AddLoadedPictures() {
    constexpr size_t most = 4 << 20;  // bytes of pictures that one frame may add to the textures
    for (size_t taken = 0; !_threads.empty() && taken < most;) {
        Pixels pixels;
        {
            const std::lock_guard lock(_mutex);
            if (_loadedPictures.empty()) return;
            pixels = std::move(_loadedPictures.front());
            _loadedPictures.pop_front();
        }
        taken += pixels.framedPixels.rgba.size();
        Add(std::move(pixels));
    }
}

}  // namespace engine

#include "engine/draw/pictures.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace engine {

int& Pictures::Missing() {
    thread_local int count = 0;
    return count;
}

int& Pictures::LeftBlank() {
    thread_local int count = 0;
    return count;
}

std::atomic<int>& Pictures::BeingRead() {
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
    BeingRead() -= static_cast<int>(_wanted.size());
}

Pictures::Pixels Pictures::Read(const Sprite& sprite, size_t form) const {
    Pixels result{&sprite, form, {}, {}};
    std::vector<uint8_t> rgba;
    try {
        rgba = ReadPixels(sprite);
    } catch (const std::exception& e) {
        result.problem = e.what();
        return result;
    }
    int width = sprite.width, height = sprite.height;
    for (size_t i = 0; i < form / 2; ++i) {
        rgba = Halve(rgba, width, height);
        width = (width + 1) / 2;
        height = (height + 1) / 2;
    }
    for (size_t i = 0; form % 2 && i < rgba.size(); i += 4) {
        uint8_t* const p = rgba.data() + i;
        p[0] = p[1] = p[2] = uint8_t((p[0] * 54 + p[1] * 183 + p[2] * 19) / 256);
    }
    result.shape = FindShape(rgba, width, height);
    result.framed = _sheets.Frame(width, height, rgba.data());
    return result;
}

const Sheets::Picture* Pictures::Add(Pixels pixels) {
    const Sprite& sprite = *pixels.sprite;
    Form& form = _forms[size_t(sprite.number)][pixels.form];
    form.isWanted = false;
    form.isBroken = !pixels.problem.empty();
    if (form.isBroken) return _problems.push_back(std::move(pixels.problem)), nullptr;
    const int width = pixels.framed.width, height = pixels.framed.height;
    Sheets::Picture* const picture = _sheets.Add(std::move(pixels.framed), &form.picture);
    if (!picture) return nullptr;
    const float perPixelU = (picture->u1 - picture->u0) / float(width), perPixelV = (picture->v1 - picture->v0) / float(height);
    picture->shape = std::make_unique<const Shape>(pixels.shape.InTexture({picture->u0, picture->v0, perPixelU, perPixelV}));
    const float full = float(1 << pixels.form / 2);
    picture->u1 = picture->u0 + (picture->u1 - picture->u0) * float(sprite.width) / full / float(width);
    picture->v1 = picture->v0 + (picture->v1 - picture->v0) * float(sprite.height) / full / float(height);
    return picture;
}

const Sheets::Picture* Pictures::Load(const Sprite& sprite, size_t number) {
    std::array<Form, 6>& forms = _forms[size_t(sprite.number)];
    Form& form = forms[number];
    if (form.isBroken) return nullptr;
    if (_patient) return Add(Read(sprite, number));
    if (!std::exchange(form.isWanted, true)) {
        const std::lock_guard lock(_mutex);
        _wanted.emplace_back(&sprite, number);
        ++BeingRead();
        while (_threads.size() < kThreads) _threads.emplace_back([this](std::stop_token stop) { Work(stop); });
        _changed.notify_all();
    }
    ++Missing();
    for (size_t other = number % 2; other < forms.size(); other += 2)  // until this size is read, another one is shown
        if (forms[other].picture) return _sheets.MarkSeen(*forms[other].picture), forms[other].picture;
    ++LeftBlank();
    return nullptr;
}

void Pictures::Work(std::stop_token stop) {
    std::unique_lock lock(_mutex);
    while (_changed.wait(lock, stop, [this] { return !_wanted.empty(); })) {
        if (stop.stop_requested()) return;
        const auto [sprite, form] = _wanted.front();
        _wanted.pop_front();
        lock.unlock();
        Pixels pixels = Read(*sprite, form);
        lock.lock();
        _read.push_back(std::move(pixels));
        --BeingRead();
    }
}

void Pictures::AddLoadedPictures() {
    constexpr size_t most = 4 << 20;  // bytes in a frame
    for (size_t taken = 0; !_threads.empty() && taken < most;) {
        Pixels pixels;
        {
            const std::lock_guard lock(_mutex);
            if (_read.empty()) return;
            pixels = std::move(_read.front());
            _read.pop_front();
        }
        taken += pixels.framed.rgba.size();
        Add(std::move(pixels));
    }
}

}  // namespace engine

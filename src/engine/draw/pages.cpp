#include "engine/draw/pages.h"

#include "engine/draw/glyphs.h"

#include <SDL.h>
#include <fmt/format.h>
#include <png.h>

namespace engine {

PageTextures::~PageTextures() {
    if (_thread.joinable()) {
        _thread.request_stop();
        _thread.join();
    }
    for (Slot& slot : _textures) slot.Free();
}

void PageTextures::Slot::Free() {
    for (SDL_Texture* const texture : {texture, smaller[0], smaller[1]})
        if (texture) SDL_DestroyTexture(texture);
    *this = {};
}

void PageTextures::LetGo(double now) {
    if (std::exchange(_now, now) == now) return;
    size_t bytes = 0;
    for (const Slot& slot : _textures) bytes += slot.bytes;
    for (Slot& slot : _textures) {
        if (!slot.texture || now - slot.seen < (bytes > kFull ? kKeptWhenFull : kKept)) continue;
        bytes -= slot.bytes;
        slot.Free();
    }
}

PageTextures::Pixels PageTextures::Decode(const AtlasPage& page) {
    Pixels result{.page = &page};
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (png_image_begin_read_from_file(&image, page.file.c_str())) {
        image.format = PNG_FORMAT_RGBA;
        if (int(image.width) != page.width || int(image.height) != page.height) {
            result.problem = fmt::format("{}: is {} x {} pixels, its atlas says {} x {}", page.file.string(), image.width, image.height, page.width, page.height);
        } else {
            result.rgba.resize(PNG_IMAGE_SIZE(image));
            if (!png_image_finish_read(&image, nullptr, result.rgba.data(), 0, nullptr)) result.rgba.clear();
        }
    }
    if (result.rgba.empty() && result.problem.empty()) result.problem = fmt::format("{}: {}", page.file.string(), image.message);
    png_image_free(&image);
    return result;
}

SDL_Texture* PageTextures::Upload(Pixels pixels) {
    const AtlasPage& page = *pixels.page;
    if (_textures.size() <= size_t(page.number)) _textures.resize(size_t(page.number) + 1);
    Slot& slot = _textures[size_t(page.number)];
    if (slot.isKnown) return slot.texture;
    slot.isKnown = true;
    slot.seen = _now;
    if (!pixels.problem.empty()) return _problems.push_back(std::move(pixels.problem)), nullptr;
    if (_straight) MakeStraight(pixels.rgba.data(), pixels.rgba.size() / 4);
    slot.texture = SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, page.width, page.height);
    if (!slot.texture) return _problems.push_back(fmt::format("{}: {}", page.file.string(), SDL_GetError())), nullptr;
    slot.bytes = size_t(page.width) * size_t(page.height) * 4;
    SDL_SetTextureScaleMode(slot.texture, SDL_ScaleModeLinear);
    SDL_UpdateTexture(slot.texture, nullptr, pixels.rgba.data(), page.width * 4);
    return slot.texture;
}

SDL_Texture* PageTextures::Load(const AtlasPage& page) {
    if (!_patient) return Prepare(page), nullptr;
    std::unique_lock lock(_mutex);
    std::erase(_wanted, &page);
    _changed.wait(lock, [&] { return _working != &page; });
    if (const auto ready = _decoded.find(page.number); ready != _decoded.end()) {
        Pixels pixels = std::move(ready->second);
        _decoded.erase(ready);
        lock.unlock();
        return Upload(std::move(pixels));
    }
    lock.unlock();
    return Upload(Decode(page));
}

SDL_Texture* PageTextures::GetSmaller(const AtlasPage& page, int halvings, bool& changedTarget) {
    SDL_Texture* const larger = halvings == 1 ? Get(page) : GetSmaller(page, halvings - 1, changedTarget);  // makes its place, too
    if (!larger) return nullptr;
    SDL_Texture*& texture = _textures[size_t(page.number)].smaller[halvings - 1];
    if (texture) return texture;
    texture = SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, std::max(1, page.width >> halvings), std::max(1, page.height >> halvings));
    if (!texture) return larger;
    _textures[size_t(page.number)].bytes += size_t(page.width >> halvings) * size_t(page.height >> halvings) * 4;
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    SDL_SetRenderTarget(_renderer, texture);
    SDL_RenderSetClipRect(_renderer, nullptr);
    SDL_SetTextureBlendMode(larger, SDL_BLENDMODE_NONE);
    SDL_SetTextureColorMod(larger, 255, 255, 255);
    SDL_RenderCopy(_renderer, larger, nullptr, nullptr);
    changedTarget = true;
    return texture;
}

void PageTextures::Prepare(const AtlasPage& page) {
    if (size_t(page.number) < _textures.size() && _textures[size_t(page.number)].isKnown) return;
    {
        const std::lock_guard lock(_mutex);
        if (_working == &page || _decoded.contains(page.number) || std::find(_wanted.begin(), _wanted.end(), &page) != _wanted.end()) return;
        _wanted.push_back(&page);
    }
    if (!_thread.joinable()) _thread = std::jthread([this](std::stop_token stop) { Work(stop); });
    _changed.notify_all();
}

void PageTextures::Work(std::stop_token stop) {
    std::unique_lock lock(_mutex);
    while (_changed.wait(lock, stop, [this] { return !_wanted.empty(); })) {
        if (stop.stop_requested()) return;
        _working = _wanted.front();
        _wanted.pop_front();
        lock.unlock();
        Pixels pixels = Decode(*_working);
        lock.lock();
        _decoded.emplace(_working->number, std::move(pixels));
        _working = nullptr;
        _changed.notify_all();
    }
}

void PageTextures::TakeDecoded() {
    constexpr size_t most = 8 << 20;  // bytes in a frame
    for (size_t taken = 0; _thread.joinable() && taken < most;) {
        Pixels pixels;
        {
            const std::lock_guard lock(_mutex);
            if (_decoded.empty()) return;
            pixels = std::move(_decoded.begin()->second);
            _decoded.erase(_decoded.begin());
        }
        taken += pixels.rgba.size();
        Upload(std::move(pixels));
    }
}

void PageTextures::Forget() { _textures.clear(); }

int PageTextures::Count() const {
    int count = 0;
    for (const Slot& slot : _textures) count += slot.texture != nullptr;
    return count;
}

}  // namespace engine

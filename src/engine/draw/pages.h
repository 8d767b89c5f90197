// Brings atlas pages from their files to the graphics card. Decoding can happen on a thread of its own, ahead of use. What nobody has
// seen for some minutes leaves again; sooner when there is much of it.
#pragma once
#include "engine/draw/atlas.h"

#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

struct SDL_Renderer;
struct SDL_Texture;

namespace engine {

class PageTextures {
public:
    // Patient: Get waits for a page. Otherwise it gives nothing until another thread has decoded it, so that no frame is late.
    PageTextures(SDL_Renderer* renderer, bool straight, bool patient) : _renderer(renderer), _straight(straight), _patient(patient) {}
    ~PageTextures();
    PageTextures(const PageTextures&) = delete;

    // Null also when the file cannot be read; that is told once, in Problems.
    SDL_Texture* Get(const AtlasPage& page) {
        const size_t number = size_t(page.number);
        if (number >= _textures.size() || !_textures[number].isKnown) return Load(page);
        _textures[number].seen = _now;
        return _textures[number].texture;
    }
    // The same page in half its size, or a quarter: what is shown much smaller than it was drawn would flicker otherwise.
    // Made on first use, which leaves the renderer painting on another texture.
    SDL_Texture* GetSmaller(const AtlasPage& page, int halvings, bool& changedTarget);
    void Prepare(const AtlasPage& page);
    // Uploads what is decoded: called once a frame, and leaves the rest for the next when it is much.
    void TakeDecoded();
    // Also once a frame: `now` in seconds.
    static constexpr double kKept = 180, kKeptWhenFull = 10;
    static constexpr size_t kFull = 96 << 20;  // bytes
    void LetGo(double now);
    void Forget();
    int Count() const;
    std::vector<std::string>& Problems() { return _problems; }

private:
    struct Slot {
        SDL_Texture* texture = nullptr;
        bool isKnown = false;
        SDL_Texture* smaller[2] = {};
        double seen = 0;
        size_t bytes = 0;
        void Free();
    };
    struct Pixels { const AtlasPage* page = nullptr; std::vector<uint8_t> rgba; std::string problem; };

    SDL_Texture* Load(const AtlasPage& page);
    SDL_Texture* Upload(Pixels pixels);
    static Pixels Decode(const AtlasPage& page);
    void Work(std::stop_token stop);

    SDL_Renderer* _renderer;
    bool _straight, _patient;
    std::vector<Slot> _textures;
    double _now = 0;
    std::vector<std::string> _problems;

    std::mutex _mutex;
    std::condition_variable_any _changed;
    std::deque<const AtlasPage*> _wanted;
    const AtlasPage* _working = nullptr;
    std::map<int, Pixels> _decoded;
    std::jthread _thread;  // last: it ends before what it uses
};

}  // namespace engine

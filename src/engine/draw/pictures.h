// Brings the sprites that are seen to the shared textures: in full size, and halved or quartered, for what is shown much smaller than it
// was drawn would flicker otherwise; in their colours, and in grey. They are read on threads of their own.
#pragma once
#include "engine/draw/atlas.h"
#include "engine/draw/sheets.h"

#include <array>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace engine {

// Loads the pictures of sprites into shared textures, and keeps track of them.
class Pictures {
public:
    // Either Get waits for a picture, or it returns null until another thread has read the picture, so that no frame is late.
    Pictures(TextureSheets& sheets, bool waitsForPictures) : _sheets(sheets), _waitsForPictures(waitsForPictures) {}
    ~Pictures();
    Pictures(const Pictures&) = delete;

    // Returns the picture of a sprite on a shared texture. While the picture is being read, returns the sprite in another size, or null. Returns
    // null if the file cannot be read, and adds the reason to Problems() once. In every size, the texture coordinates enclose exactly the
    // whole sprite.
    const TextureSheets::Picture* Get(const Sprite& sprite, int halvings, bool grey) {
        const size_t number = size_t(sprite.number), variant = size_t(halvings) * 2 + grey;
        if (number >= _variants.size()) _variants.resize(number + 1);
        TextureSheets::Picture* const picture = _variants[number][variant].picture;
        if (!picture) return Load(sprite, variant);
        _sheets.MarkSeen(*picture);
        return picture;
    }
    // Adds the pictures that other threads have read to the textures. Called once a frame; what exceeds 4 MB waits for the next frame.
    void AddLoadedPictures();
    // Counts what was to be painted and was not there yet, letters included. Compare it before and after painting.
    static int& MissingCount();
    // Counts those of the missing pictures in whose place nothing was painted, not even the same picture in another size.
    static int& BlankPlaceCount();
    // How many pictures are being read at this moment: for tools that let time pass faster than a display does.
    static std::atomic<int>& PendingReads();
    std::vector<std::string>& Problems() { return _problems; }  // why pictures could not be read; the caller may empty the list

private:
    // A sprite's picture in one of three sizes, in colour or in grey.
    struct Variant {
        TextureSheets::Picture* picture = nullptr;
        bool isWanted = false, isBroken = false;  // isWanted: a thread is to read the picture; isBroken: it could not be read
    };
    struct Pixels {
        const Sprite* sprite = nullptr;
        size_t variant = 0;  // place in an item of _variants: twice the number of halvings of its size, plus 1 for grey
        TextureSheets::FramedPixels framedPixels;
        Shape shape;
        std::string problem;
    };

    const TextureSheets::Picture* Load(const Sprite& sprite, size_t variant);
    const TextureSheets::Picture* Add(Pixels pixels);
    Pixels Read(const Sprite& sprite, size_t variant) const;
    void ReadInBackground(std::stop_token stop);

    TextureSheets& _sheets;
    static constexpr size_t kThreads = 3;
    bool _waitsForPictures;  // Get() reads a missing picture itself; otherwise a thread does, and Get() returns at once
    std::deque<std::array<Variant, 6>> _variants;  // by the sprite's number; a deque, because the sheets keep pointers to its items
    std::vector<std::string> _problems;

    std::mutex _mutex;
    std::condition_variable_any _changed;                          // notified when _wantedPictures has got an entry
    std::deque<std::pair<const Sprite*, size_t>> _wantedPictures;  // what the threads are to read: the sprite and its variant
    std::deque<Pixels> _loadedPictures;                            // what the threads have read, until AddLoadedPictures() takes it
    std::vector<std::jthread> _threads;  // the last member, so that the threads end before the members that they use are destroyed
};

}  // namespace engine

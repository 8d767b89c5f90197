// Pictures, as the art build leaves them (docs/art.md). Atlases know sizes only, so layouts work without a window; the canvas reads
// the pixels of what is seen.
#pragma once
#include "engine/draw/geometry.h"

#include <cstdint>
#include <filesystem>
#include <memory>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A picture that can be drawn. `const Sprite*` is the handle everybody keeps: it stays valid as long as its Atlases, null is "none".
struct Sprite {
    std::string name;
    Vec2 size;     // in units, including the empty borders, which the atlas leaves out
    Rect trimmed;  // the part inside the empty borders, in units from the sprite's lower left
    Vec2 pivot;    // the point by which the sprite is placed and about which it turns, in units from its lower left
    float left = 0, top = 0, right = 0, bottom = 0;  // the nine-slice's borders, in units; all 0 for a plain sprite
    int number = 0;                                  // the sprite's index, counted through all atlases

    const std::filesystem::path* file = nullptr;  // the file with the pixels of the whole atlas
    size_t begin = 0, bytes = 0;                  // where the sprite's pixels lie in `file`
    int width = 0, height = 0;                    // of the trimmed part, in pixels
    float pixelsPerUnit = 1;

    bool IsSliced() const { return left + top + right + bottom > 0; }
};

// The trimmed part, from its upper left on, four bytes a pixel, premultiplied with alpha. Throws std::runtime_error. May run on any thread.
std::vector<uint8_t> ReadPixels(const Sprite& sprite);

// All atlases of one art folder. They are read when first asked for and stay.
class Atlases {
public:
    explicit Atlases(std::filesystem::path folder);
    ~Atlases();
    Atlases(const Atlases&) = delete;

    // `atlas` is a name such as "icon_currency", with or without "spriteatlas-" before it. Returns null if the atlas or the sprite is missing;
    // MissingSprites() then lists the sprite.
    const Sprite* Find(std::string_view atlas, std::string_view sprite);
    // As Find, for a sprite that may be missing: MissingSprites() does not list it.
    const Sprite* FindOrNone(std::string_view atlas, std::string_view sprite);
    // Finds a sprite by its path, such as "icon_currency/gold".
    const Sprite* Find(std::string_view path);
    bool Has(std::string_view atlas);
    // The sprites of an atlas, in the order of its file; empty for a missing atlas.
    std::span<const Sprite* const> All(std::string_view atlas);
    // The sprites that were asked for and do not exist, as "atlas/sprite": empty when nothing is wrong with the assets.
    const std::set<std::string>& MissingSprites() const;
    const std::filesystem::path& Folder() const;

private:
    struct Data;
    std::unique_ptr<Data> _data;
};

}  // namespace engine

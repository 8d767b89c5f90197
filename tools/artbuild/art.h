#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

namespace fs = std::filesystem;

// What is wrong with a picture, with file and line.
struct ArtError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct Box {
    double x = 0, y = 0, width = 0, height = 0;
};

// One finished picture: its pixels without the empty border, and how they lie within its full size.
struct Sprite {
    std::string name;
    std::string origin;  // "file:line", for errors
    int width = 0, height = 0;
    std::vector<uint32_t> pixels;  // premultiplied, as cairo keeps them
    double scale = 1;              // pixels for each unit

    // In units from the top left of the full size, y down.
    Box full;  // the size before the empty border was cut off; x and y: where the rest lies in it
    double pivotX = 0, pivotY = 0;
    std::array<double, 4> slice{};  // widths of the borders that are not stretched: left, top, right, bottom
};

// A picture that waits to be drawn. Drawings share nothing that changes, so each may run on its own thread.
using Drawing = std::function<Sprite()>;

// Reads one SVG and lists the sprites it holds.
std::vector<Drawing> ReadDrawings(const fs::path& file);

constexpr int kLargestSide = 2000;  // pixels, the greatest width and height of a sprite: phones have no larger textures

void WriteAtlas(const fs::path& out, const std::string& atlas, std::vector<Sprite> sprites);
std::vector<Sprite> ReadAtlas(const fs::path& out, const std::string& atlas);
void WritePng(const fs::path& file, int width, int height, const uint32_t* pixels);

// One picture with every sprite of the atlases: on cream and on dark with its name; small and as a black shape with its name; or only the
// shapes, shuffled and numbered, for somebody who has not seen them. The answers stand beside the picture in a .key file.
enum class ContactSheet { names, silhouettes, shuffledSilhouettes };
void WriteContactSheet(const fs::path& out, const std::vector<std::string>& atlases, ContactSheet kind, const fs::path& file);

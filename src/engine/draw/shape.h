// What is known of a picture, so that less of it has to be painted: where nothing shines through, where its colours run so evenly that no
// texture is needed, and where there is nothing at all.
#pragma once
#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace engine {

struct Shape {
    // Places are pixels, counted from the picture's upper left, until InTexture() makes them coordinates of a texture. These four are the whole
    // picture if each row of it has one colour, and else the largest rectangle through which nothing shines.
    float u0 = 0, v0 = 0, u1 = 0, v1 = 0;
    bool isSolid = false;  // nothing shines through the part between u0, v0 and u1, v1
    // A row of the picture and its colour, premultiplied, 0 to 1. From one of these rows to the next the colour changes evenly, as in a vertical
    // gradient. There are none if a row of the picture has several colours.
    struct Row {
        float v = 0;
        std::array<float, 4> color{1, 1, 1, 1};
    };
    static constexpr size_t kMaxRows = 9;  // how many items `rows` can hold
    std::array<Row, kMaxRows> rows{};
    size_t rowCount = 0;                          // how many items of `rows` are used
    bool IsEven() const { return rowCount > 0; }  // whether the colours change evenly from top to bottom; then `rows` holds them
    bool IsPlain() const { return rowCount == 2 && rows[0].color == rows[1].color; }  // one colour everywhere

    // The picture is divided into bands of equal height: `from` and `to` are the columns between which a band, counted from the top, shows
    // anything.
    static constexpr size_t kBands = 8;
    float left = 0, top = 0, right = 0, bottom = 0;  // the picture's edges, in its pixels or, after InTexture(), in the texture
    bool hasGaps = false;                            // whether so much of the picture is empty that it is worth leaving out
    std::array<float, kBands> from{}, to{};

    // Where the picture lies in a texture: the coordinates of its upper left corner, and the size of one of its pixels there.
    struct Place {
        float u = 0, v = 0, perPixelU = 0, perPixelV = 0;
    };
    Shape InTexture(const Place& place) const;  // this shape, in coordinates of the texture instead of pixels
};

// Finds the shape of a picture of four bytes a pixel, premultiplied with alpha.
Shape FindShape(const std::vector<uint8_t>& rgba, int width, int height);

}  // namespace engine

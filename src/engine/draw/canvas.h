// What everything visible is painted on. Units of the design space, y up, the origin at its lower left.
// Between Begin and End paint from back to front; the canvas joins what it can into few batches. In a window a sprite shows from the frame
// on in which it has been read; offscreen the canvas waits, so that pictures are whole.
#pragma once
#include "engine/draw/atlas.h"
#include "engine/draw/geometry.h"
#include "engine/draw/text.h"
#include "engine/draw/window.h"

#include <filesystem>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace engine {

class Repaint;

enum class Flip : uint8_t { None, Horizontal, Vertical, Both };
enum class FillMethod : uint8_t { None, Horizontal, Vertical, Radial };

// How an image is painted into its rectangle.
struct ImageStyle {
    Color color;
    Flip flip = Flip::None;
    bool grey = false;      // in shades of grey
    bool sliced = true;     // keep the corners of a sprite that has borders
    float borderScale = 1;  // of the nine-slice's borders
    FillMethod fill = FillMethod::None;
    float amount = 1;       // the share of the image's width, height or circle that `fill` paints, 0 to 1
    bool fromEnd = false;   // fill from the right, from the top, or counterclockwise
    float startAngle = 90;  // where a radial fill begins: 90 is the top
};

// A sprite with a placement of its own: puppets and particles are lists of these. Placed by its pivot.
struct Quad {
    const Sprite* sprite = nullptr;
    Matrix matrix;
    Color color;
    bool glow = false;  // adds its light to what lies below
};

class Canvas {
public:
    Canvas(Window& window, Fonts& fonts);
    ~Canvas();
    Canvas(const Canvas&) = delete;

    void Begin(const Color& background = Color::FromHex(0x352a57));
    // Shows the frame.
    void End();
    Vec2 Size() const;         // the design space: 1080 wide, as high as the window allows
    Rect WholeWindow() const;  // the design space and the bars beside it

    // Save keeps the present transform, tint, clip, glow and grey; Restore brings them back. Transform, Tint and Clip add to what is set.
    void Save();
    void Restore();
    void Transform(const Matrix& matrix);
    void Tint(const Color& color);           // multiplies colour and alpha
    void Clip(const Rect& area);             // a turned area clips to the upright rectangle around it
    void Glow(bool on);                      // add light instead of covering
    void Grey(bool on);                      // everything in shades of grey
    Matrix Current() const;                  // from the present coordinates to the design space
    bool IsVisible(const Rect& area) const;  // whether any of it could show

    void Draw(const Sprite* sprite, const Rect& area, const ImageStyle& style = {});
    void Draw(const Sprite* sprite, Vec2 position, const Color& color = {});  // in its own size, by its pivot
    void Draw(std::span<const Quad> quads);
    void Draw(const TextLayout& text, Vec2 position = {});
    // Repeats the sprite to the right in its own size; `shift` is how far the strip has moved to the left.
    void DrawStrip(const Sprite* sprite, const Rect& area, float shift, const Color& color = {});
    void FillRect(const Rect& area, const Color& color);
    void FillRect(const Rect& area, const Color& lower, const Color& upper);
    void FillRect(const Rect& area, const Color& lowerLeft, const Color& lowerRight, const Color& upperLeft, const Color& upperRight);

    // What is painted until EndLayer becomes one picture first: it fades as a whole, and shows only where the shape is
    // opaque (or is not, when inverted). Without a shape it is not cut. May be nested.
    void BeginLayer(const Rect& area, const Color& color = {}, const Sprite* shape = nullptr, bool inverted = false);
    void BeginFade(const Color& color);  // begins a layer as large as the present clip; EndLayer paints it with this tint and alpha
    void EndLayer();

    // Writes a PNG file of what is painted so far or, offscreen, also of the finished frame. False, with the reason in `error`, when it
    // cannot be written.
    bool SavePicture(const std::filesystem::path& file, std::string* error = nullptr);
    // The colour of one pixel of the picture that SavePicture() would write, at a point in design units.
    Color PixelAt(Vec2 point);

    Repaint& GetRepaint() const;  // to say what need not be painted anew in each frame

    struct Stats {
        int batches = 0, quads = 0, textures = 0, layers = 0;  // textures: all sheets of pictures in memory, also those not drawn
    };
    const Stats& GetStats() const;  // of the last finished frame
    // Pictures that could not be read, told once, for the log.
    std::vector<std::string> TakeProblems();

private:
    struct Data;
    std::unique_ptr<Data> _data;
};

}  // namespace engine

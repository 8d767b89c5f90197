// How a canvas paints less than it is told, for machines without a graphics card, where each painted pixel takes time. What large things
// hide is left out by itself; what changes little can be kept for some frames.
#pragma once
#include <cstdint>

namespace engine {

// Tells a canvas what it need not paint anew in each frame.
class Repaint {
public:
    // Keeps what is painted from here to EndKeptPicture as a picture, which PaintKeptPicture paints again in later frames. The picture has to cover
    // everything that was painted before it. `what` is its id: any number but 0. Only one picture is kept. PaintKeptPicture returns false when the
    // picture is gone, for example because the window has another size now: then the caller has to paint it anew.
    virtual void BeginKeptPicture(int64_t what) = 0;
    virtual void EndKeptPicture() = 0;
    virtual bool PaintKeptPicture(int64_t what) = 0;
    // Says that all that was painted so far within the present clip seldom moves. While only things above it move, it isn't painted again.
    virtual void MarkPaintedAsStatic() = 0;
    // Lets things painted so far that move all the time be repainted in every other frame only, as the player looks at something else. Only
    // matters without a graphics card, where painting takes long, and while little above those things changes.
    virtual void AllowRepaintDelay() = 0;
    virtual bool HasGraphicsCard() const = 0;
    // What the last finished frame cost: 1 is the whole window painted once with a picture that lets something through.
    virtual double Screens() const = 0;

protected:
    ~Repaint() = default;
};

}  // namespace engine

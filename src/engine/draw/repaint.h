// How a canvas paints less than it is told, for machines without a graphics card, where each painted pixel takes time. What large things
// hide is left out by itself; what changes little can be kept for some frames.
#pragma once
#include <cstdint>

namespace engine {

class Repaint {
public:
    // What is painted until EndKept covers all that was painted before, and stays: ShowKept paints the same picture again in later frames.
    // `what` says of what it is, and is never 0. False when there is none of it, as after another one, in a window of another size or when
    // the graphics card has forgotten it: then it has to be painted anew.
    virtual void BeginKept(int64_t what) = 0;
    virtual void EndKept() = 0;
    virtual bool ShowKept(int64_t what) = 0;
    // All that was painted so far rests for some frames more often than not, within the present clip: while only what lies above it moves, it
    // isn't painted again.
    virtual void Rests() = 0;
    // Nobody looks hardest at what was painted so far: where only processors paint and it takes them long, what has moved there for some time
    // comes at half the rate. It doesn't wait where much above it has changed.
    virtual void MayWait() = 0;
    virtual bool HasCard() const = 0;
    // What the last finished frame cost: 1 is the whole window painted once with a picture that lets something through.
    virtual double Screens() const = 0;

protected:
    ~Repaint() = default;
};

}  // namespace engine

#pragma once
#include "engine/tween.h"
#include "engine/widgets.h"

// A line from one widget to another: a rope between two pulleys, a thread between two stars. It finds its way anew for every picture,
// so it holds on to both while they scroll, move and grow, and it is away while one of them is. The sprite is one piece of it, lying
// from left to right; as many as the way is long are put one behind the other. `scale` makes it thinner.
class LineBetween : public engine::Image {
public:
    void Join(engine::Object& from, engine::Object& to) { _from = &from, _to = &to; }
    void SetTight(bool isTight);
    float slack = 0;  // how far it hangs through until somebody tightens it
    float links = 1;  // into how many alike parts its sprite can be cut, so that it can hang
    DESCRIBE(LineBetween, slack, links)

protected:
    void Created() override;
    void Draw(engine::Canvas& canvas) override;

private:
    engine::Ref<engine::Object> _from, _to;
    engine::Tween _tightening;
    float _hangs = 0;
};

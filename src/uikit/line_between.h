#pragma once
#include "engine/tween.h"
#include "engine/widgets.h"

// Draws a line from one widget to another, such as a rope between two pulleys. It follows both while they scroll, move and grow, and is hidden
// while one of them is. The sprite is a piece of the line, from left to right, and is repeated along the way. The object's scale makes the line
// thinner.
class LineBetween : public engine::Image {
public:
    void Join(engine::Object& from, engine::Object& to) { _from = &from, _to = &to; }
    void SetTaut(bool isTight);  // pulls the line straight, or lets it hang again
    float slack = 0;             // how far the middle of the line hangs down until SetTaut(true)
    float links = 1;             // of how many equal parts the sprite consists: a hanging line bends between them
    DESCRIBE(LineBetween, slack, links)

protected:
    void Created() override;
    void Draw(engine::Canvas& canvas) override;

private:
    engine::Ref<engine::Object> _from, _to;
    engine::Tween _tightening;
    float _sag = 0;
};

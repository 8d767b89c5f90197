#include "uikit/placing.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/game.h"
#include "foundation/ui/view.h"

void SitsOnTop::Created() {
    _cardPosition = Owner().Parent()->Position();
    _scale = Owner().Scale();
}

// How far touchable children of the card, such as a pack for sale, reach below its lower edge. They have to stay in the window.
static float OverhangBelowCard(const engine::Object& card) {
    float lowest = card.LocalRect().y;
    for (engine::Object* part : card.Children())
        if (part->ActiveSelf() && part->GetBelow<engine::Touchable>())
            lowest = std::min(lowest, (part->LocalPlace() * engine::Vec2{0, part->LocalRect().y}).y);
    return card.LocalRect().y - lowest;
}

engine::Vec2 SitsOnTop::Room() const { return {GetGame().GetOptions().screen.y, Owner().Parent()->Size().y}; }

void SitsOnTop::LateFrame(float) {
    const View* view = Owner().Parent()->Get<View>();
    if (Room() != _room && !(view && view->IsTransitioning())) Place();  // not during the card's own animation, which moves it, too
}

void SitsOnTop::Place() {
    constexpr float kMargin = 16, kSmallest = 0.6f;
    engine::Object& card = *Owner().Parent();
    _room = Room();
    const float free = (_room.x - _room.y) / 2, above = free - _cardPosition.y,
                below = free + _cardPosition.y - kMargin - OverhangBelowCard(card);
    const float lower = std::clamp(height - above, 0.0f, std::max(below, 0.0f));
    const float hidden = std::max(-Owner().Position().y, 0.0f);  // height of the part of the figure that the card hides
    const float share = std::min((above + lower + hidden) / (height + hidden), 1.0f);
    card.JumpTo(_cardPosition - engine::Vec2{0, lower});
    Owner().SetScale(_scale * share);
    Owner().alpha = share < kSmallest ? 0 : 1;
}

void StaysUpright::LateFrame(float) {
    const engine::Matrix parent = Owner().Parent()->WorldPlace();
    Owner().SetRotation(-std::atan2(parent.b, parent.a) * 180 / std::numbers::pi_v<float>);
}

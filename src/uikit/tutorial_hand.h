#pragma once
#include "engine/widgets.h"

ENUM(TutorialHandDirection, left_down, right_down, left_up, right_up)

// The hand that views put over one of their widgets to point at it. It comes when the widget stands still, goes along with it and
// leaves with it, or when a button has nothing more to do and turns grey; while the widget is scrolled away it is not seen. There is never
// more than one: a new one sends the old one away.
class TutorialHand : public engine::Component {
public:
    void InitData(TutorialHandDirection direction);
    // `among`: the list in which it stands, when any other of its kind serves as well.
    void PointAt(const engine::Object& what, TutorialHandDirection direction, const engine::Object* among = nullptr);
    void Hide() { Owner().SetActive(false); }
    static const engine::Object* Shown();                // what the one hand points at; none: there is no hand
    static bool IsMeant(const engine::Object& touched);  // whether the hand points at this widget, or it is in the list `among`

    std::vector<engine::Ref<engine::Object>> directions;  // a hand for each
    float still = 0.1f;                                   // seconds for which the widget has not moved
    DESCRIBE(TutorialHand, directions, still)

protected:
    void Frame(float seconds) override;
    void Disabled() override { _isPointing = false; }

private:
    engine::Ref<engine::Object> _what, _among;
    engine::Vec2 _at;
    float _stood = 0;
    bool _isPointing = false, _isGrey = false;
};

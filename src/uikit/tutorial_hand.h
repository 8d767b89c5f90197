#pragma once
#include "engine/widgets.h"

ENUM(TutorialHandDirection, left_down, right_down, left_up, right_up)

// The hand that points at a widget. It appears when the widget has stopped moving, and follows it. It disappears together with the widget, or
// when a button turns grey because it has nothing more to do, and is hidden while the widget is scrolled out of its list. Only one hand is shown at
// a time: PointAt hides the one before.
class TutorialHand : public engine::Component {
public:
    void InitData(TutorialHandDirection direction);
    // Lets the hand point at the widget `what`. `among`: the list that contains the widget, if the player may tap any other item of the list
    // instead.
    void PointAt(const engine::Object& what, TutorialHandDirection direction, const engine::Object* among = nullptr);
    void Hide() { Owner().SetActive(false); }
    static const engine::Object* PointedWidget();  // the widget at which the hand points; null while no hand is shown
    // Whether the hand points at this widget, or the widget is in the list that PointAt was given as `among`.
    static bool IsPointedAt(const engine::Object& touched);

    std::vector<engine::Ref<engine::Object>> directions;  // the hand's picture for each TutorialHandDirection
    float still = 0.1f;                                   // seconds without a movement of the widget, after which the hand appears
    DESCRIBE(TutorialHand, directions, still)

protected:
    void Frame(float seconds) override;
    void Disabled() override { _isPointing = false; }

private:
    engine::Ref<engine::Object> _target, _list;  // the widget that the hand points at, and the list that contains it
    engine::Vec2 _targetPosition;
    float _stillSeconds = 0;                    // for how long the target has not moved
    bool _isPointing = false, _isGrey = false;  // _isGrey: whether the target was grey in the last frame
};

#pragma once
#include "engine/widgets.h"

ENUM(TutorialHandDirection, left_down, right_down, left_up, right_up)

// The hand that views put over one of their widgets to point at it.
class TutorialHand : public engine::Component {
public:
    void InitData(TutorialHandDirection direction);
    // Shows it at the middle of a widget.
    void PointAt(const engine::Object& what, TutorialHandDirection direction);
    void Hide() { Owner().SetActive(false); }

    std::vector<engine::Ref<engine::Object>> directions;  // a hand for each
    DESCRIBE(TutorialHand, directions)
};

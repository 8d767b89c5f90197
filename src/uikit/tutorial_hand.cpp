#include "uikit/tutorial_hand.h"

void TutorialHand::InitData(TutorialHandDirection direction) {
    const size_t chosen = static_cast<size_t>(direction) < directions.size() ? static_cast<size_t>(direction) : 0;
    for (size_t i = 0; i < directions.size(); ++i) directions[i]->SetActive(i == chosen);
}

void TutorialHand::PointAt(const engine::Object& what, TutorialHandDirection direction) {
    Owner().SetWorldPosition(what.WorldPlace() * what.LocalRect().Center());
    InitData(direction);
    Owner().SetActive(true);
}

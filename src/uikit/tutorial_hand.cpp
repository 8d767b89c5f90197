#include "uikit/tutorial_hand.h"

#include "foundation/singleton.h"
#include "uikit/buttons.h"

void TutorialHand::InitData(TutorialHandDirection direction) {
    const size_t chosen = static_cast<size_t>(direction) < directions.size() ? static_cast<size_t>(direction) : 0;
    for (size_t i = 0; i < directions.size(); ++i) directions[i]->SetActive(i == chosen);
}

namespace {

// The hand that was the last to point at a widget: only one hand is shown at a time.
struct ShownHand {
    engine::Ref<TutorialHand> shown;
};

// Whether the widget is a button that shows its sprite for "disabled".
bool IsGrey(const engine::Object& what) {
    const auto* image = what.Get<engine::Image>();
    const auto* button = what.Get<BaseButtonUI>();
    const auto* held = what.Get<SpentButtonHoldUI>();
    return image && ((button && image->sprite == button->disableSprite) || (held && image->sprite == held->disableSprite));
}

}  // namespace

void TutorialHand::PointAt(const engine::Object& what, TutorialHandDirection direction, const engine::Object* among) {
    auto& one = Singleton::Of<ShownHand>();
    if (one.shown && one.shown.Get() != this) one.shown->Hide();
    one.shown = this;
    Hide();
    _target = const_cast<engine::Object*>(&what);
    _list = const_cast<engine::Object*>(among);
    _targetPosition = what.WorldPlace() * what.LocalRect().Center();
    _stillSeconds = 0;
    _isGrey = IsGrey(what);
    InitData(direction);
    Owner().SetWorldPosition(_targetPosition);
    Owner().alpha = 0;
    Owner().SetActive(true);
    _isPointing = true;
}

const engine::Object* TutorialHand::PointedWidget() {
    const auto& shown = Singleton::Of<ShownHand>().shown;
    return shown && shown->_isPointing && shown->IsActive() ? shown->_target.Get() : nullptr;
}

bool TutorialHand::IsPointedAt(const engine::Object& touched) {
    const engine::Object* what = PointedWidget();
    if (!what) return false;
    const auto& among = Singleton::Of<ShownHand>().shown->_list;
    return touched.IsPartOf(*what) || what->IsPartOf(touched) || (among && touched.IsPartOf(*among));
}

void TutorialHand::Frame(float seconds) {
    if (!_isPointing) return;  // a view has placed the hand itself
    if (!_target || !_target->IsActive()) return Hide();
    const bool wasGrey = std::exchange(_isGrey, IsGrey(*_target));
    if (_isGrey && !wasGrey) return Hide();
    const engine::Vec2 at = _target->WorldPlace() * _target->LocalRect().Center();
    _stillSeconds = at == _targetPosition ? _stillSeconds + seconds : 0;
    _targetPosition = at;
    Owner().SetWorldPosition(at);
    const auto* list = _target->GetAbove<engine::ScrollView>();
    if (list && !list->Owner().WorldRect().Contains(at)) Owner().alpha = 0;  // the widget is scrolled out of its list
    else if (_stillSeconds >= still) Owner().alpha = 1;
}

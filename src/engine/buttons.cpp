#include <algorithm>
#include <cmath>

#include "engine/game.h"
#include "engine/sound.h"
#include "engine/templates.h"
#include "engine/widgets.h"

namespace engine {

// ---------------------------------------------------------------- button

constexpr float kPressedScale = 0.9f, kOvershootScale = 1.1f;
constexpr Unscaled kSquashTime{0.075};

void Button::Created() {
    _scale = Owner().Scale();
    // Templates set `interactable` on the object: the value moves to the button's own field.
    if (!std::exchange(Owner().interactable, true)) interactable = false;
    if (!interactable && greyWhenDisabled) Owner().greyed = true;
}

void Button::Squash(float share) {
    _tween.Stop();
    _tween = ScaleTo(Owner(), _scale * share, kSquashTime);
}

void Button::Disabled() {
    _tween.Stop();
    if (std::exchange(_pressed, false) || Owner().Scale() != _scale) Owner().SetScale(_scale);
}

void Button::SetInteractable(bool on) {
    interactable = on;
    if (greyWhenDisabled) Owner().greyed = !on;
}

void Button::OnDown(const PointerEvent&) {
    if (!interactable || !squash) return;
    if (!_tween.IsRunning() && !_pressed) _scale = Owner().Scale();
    _pressed = true;
    Squash(kPressedScale);
}

void Button::OnEnter(const PointerEvent& e) { OnDown(e); }

void Button::OnUp(const PointerEvent&) {
    if (!std::exchange(_pressed, false)) return;
    Squash(kOvershootScale);
    _tween.Then([this] { Owner().SetScale(_scale); });
}

void Button::OnCancelled() {
    if (std::exchange(_pressed, false)) Squash(1);
}

void Button::OnClick(const PointerEvent&) { Click(); }

void Button::Click() {
    if (!interactable || !IsInteractable() || !IsActive()) return;
    SoundPlayer& player = GetGame().GetSound();
    const std::string click = sound;
    const auto answer = onClick;  // a copy: the call may close the view and destroy this button
    if (answer) {
        try {
            answer();
        } catch (...) { ReportTaskError(std::current_exception()); }
    }
    if (!click.empty()) player.PlayInterfaceSound(click);
}

// ---------------------------------------------------------------- on and off

static void ShowState(const Toggle& t) {
    if (t._on) t._on->SetActive(t.on);
    if (t._off) t._off->SetActive(!t.on);
}

void Toggle::Created() { ShowState(*this); }

void Toggle::Set(bool value, bool tell) {
    if (on == value) return;
    on = value;
    ShowState(*this);
    if (on)
        if (auto* group = Owner().GetAbove<ToggleGroup>()) {
            std::vector<Toggle*> all;
            group->Owner().GetAllBelow(all);
            for (const Ref<Toggle> other : all)
                if (other && other != this) other->Set(false, tell);
        }
    if (!tell) return;
    if (const auto heard = onChange) heard(value);
    for (size_t i = 0; i < alsoOnChange.size(); ++i) alsoOnChange[i](value);
}

void Toggle::OnClick(const PointerEvent&) {
    if (!interactable) return;
    const auto* group = Owner().GetAbove<ToggleGroup>();
    if (on && group && !group->mayBeEmpty) return;
    Set(!on);
}

// The toggle of the group that is on; null if none is.
Toggle* ToggleGroup::ChosenToggle() {
    std::vector<Toggle*> all;
    Owner().GetAllBelow(all);
    for (Toggle* t : all)
        if (t->IsOn()) return t;
    return nullptr;
}

// ---------------------------------------------------------------- slider

static void ShowValue(Slider& s) {
    const float share = s.high > s.low ? (s.value - s.low) / (s.high - s.low) : 0;
    if (s._fill) s._fill->amount = share;
    if (!s._handle) return;
    s._handle->SetAnchors({share, 0.5f}, {share, 0.5f});
    s._handle->JumpTo({0, s._handle->Position().y});
}

void Slider::Created() {
    if (_fill && _fill->fill == ImageFill::None) _fill->fill = ImageFill::Horizontal;
    ShowValue(*this);
}

void Slider::Set(float wanted, bool tell) {
    wanted = std::clamp(wanted, std::min(low, high), std::max(low, high));
    if (wanted == value) return;
    value = wanted;
    ShowValue(*this);
    if (const auto heard = onChange; heard && tell) heard(value);
}

void Slider::OnDown(const PointerEvent& e) {
    if (!interactable) return;
    const Rect track = Owner().LocalRect();
    const Vec2 at = Owner().WorldPlace().Inverse() * e.position;
    if (track.w > 0) Set(low + (high - low) * std::clamp((at.x - track.x) / track.w, 0.f, 1.f));
}

void Slider::OnDrag(const PointerEvent& e) { OnDown(e); }
bool Slider::Drags(Vec2 way) const { return std::abs(way.x) >= std::abs(way.y); }

// ---------------------------------------------------------------- drop-down list

void DropDown::Created() {
    if (_row) _row->Owner().SetActive(false);
    if (_list) _list->SetActive(false);
}

void DropDown::SetOptions(std::vector<std::string> options) {
    _options = std::move(options);
    for (const Ref<Object>& row : _rows)
        if (row) row->Destroy();
    _rows.clear();
    _chosen = -1;
    _label->Set("");
    for (size_t i = 0; i < _options.size() && _row; ++i) {
        Object* row = GetGame().GetTemplates().Copy(_row->Owner(), _row->Owner().Parent());
        if (!row) return;
        if (auto* text = row->GetBelow<Text>()) text->Set(_options[i]);
        row->Get<Button>()->onClick = [this, i] {
            Open(false);
            Choose(static_cast<int>(i));
        };
        _rows.emplace_back(row);
    }
}

void DropDown::Choose(int index, bool tell) {
    if (index < 0 || index >= static_cast<int>(_options.size()) || index == _chosen) return;
    _chosen = index;
    _label->Set(_options[static_cast<size_t>(index)]);
    if (const auto heard = onChange; heard && tell) heard(index);
}

void DropDown::Open(bool open) {
    if (!_list) return;
    _list->SetActive(open);
    GetGame().GetInput().SetPopup(open ? this : nullptr);
}

void DropDown::OnClick(const PointerEvent&) {
    if (!_list) return;
    Open(!_list->ActiveSelf());
    if (!sound.empty()) GetGame().GetSound().PlayInterfaceSound(sound);
}

void DropDown::OnCancelled() { Open(false); }

}  // namespace engine

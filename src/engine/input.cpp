#include "engine/input.h"

#include <algorithm>
#include <map>

#include "engine/game.h"
#include "engine/widgets.h"

namespace engine {

namespace {

constexpr float kDragDistance = 12;       // units that a finger moves before its touch becomes a drag
constexpr double kDoubleTap = 0.3;        // seconds
constexpr float kDoubleTapDistance = 60;  // units; taps that are farther apart are single ones

// Calls a hook of a widget, if that still exists. An error in it is logged and goes no further.
template <class F>
void CallHook(const Ref<Touchable>& who, F&& call) {
    if (!who) return;
    try {
        call(*who);
    } catch (...) { ReportTaskError(std::current_exception()); }
}

bool ClipsChildren(const Object& o) { return o.Get<Mask>() || o.Get<ScrollView>(); }

// Children from the front to the back.
std::vector<Object*> ChildrenFromFront(const Object& o) {
    std::vector<Object*> children(o.Children().begin(), o.Children().end());
    std::stable_sort(children.begin(), children.end(), [](const Object* a, const Object* b) { return a->order < b->order; });
    std::reverse(children.begin(), children.end());
    return children;
}

// The frontmost widget at `point` that is on this object or below it; null if there is none. above: the place of the object's parent.
Touchable* FindFrontmost(Object& o, const Matrix& above, Vec2 point) {
    if (!o.ActiveSelf() || !o.blocksInput || o.alpha <= 0) return nullptr;
    const Matrix place = above * o.LocalPlace();
    if (place.Determinant() == 0) return nullptr;
    const Vec2 local = place.Inverse() * point;
    if (ClipsChildren(o) && !o.LocalRect().Contains(local)) return nullptr;
    for (Object* child : ChildrenFromFront(o))
        if (Touchable* t = FindFrontmost(*child, place, point)) return t;
    for (const auto& c : o.Components())
        if (auto* t = dynamic_cast<Touchable*>(c.get()); t && t->IsOn() && t->Hits(local)) return t;
    return nullptr;
}

// The first widget for which `wants` is true, searched from `from` upwards through the objects above it.
template <class F>
Touchable* FindUpwards(Touchable* from, F&& wants) {
    for (Object* o = from ? &from->Owner() : nullptr; o; o = o->Parent())
        for (const auto& c : o->Components())
            if (auto* t = dynamic_cast<Touchable*>(c.get()); t && t->IsOn() && wants(*t)) return t;
    return nullptr;
}

// The page that a widget is on: the outermost touchable component around it.
Touchable* Outermost(Touchable* of) {
    Touchable* page = of;
    for (Object* o = of ? &of->Owner() : nullptr; o; o = o->Parent())
        if (auto* t = o->Get<Touchable>()) page = t;
    return page;
}

}  // namespace

bool Touchable::Hits(Vec2 localPoint) const { return Owner().LocalRect().Contains(localPoint); }

bool Touchable::IsInteractable() const {
    for (const Object* o = &Owner(); o; o = o->Parent())
        if (!o->interactable) return false;
    return true;
}

struct Input::Data {
    struct Finger {
        Ref<Touchable> front;  // the frontmost widget under the finger when it came down
        Ref<Touchable> pressed;
        Ref<Touchable> dragged;
        bool isOverPressedWidget = false;
        Vec2 start, last;
        double since = 0;  // Game::UnscaledNow when the finger came down
        Matrix place;      // the WorldPlace() that the pressed widget had when the finger came down

        // Whether the finger is on the pressed widget. A pressed button is drawn smaller, so the place that it had before counts as well.
        bool IsOn(Vec2 at) const {
            return pressed->Hits(pressed->Owner().WorldPlace().Inverse() * at) || pressed->Hits(place.Inverse() * at);
        }
    };
    Game& game;
    std::map<int, std::shared_ptr<Finger>> fingers;  // shared: a handler may end the touch that it is told of
    Ref<TextInput> typing;
    Ref<Touchable> popup;  // an open list: a tap beside it only closes it
    struct Tap {
        Ref<Touchable> front, page;
        Vec2 at;
        double since = -1;
    } last;

    // Whether this is the second tap of a double tap, and the first one has opened or closed a page, or hidden the widget that it hit.
    // Then the second tap is ignored: it would hit a widget that the player has not seen yet.
    bool IsStraySecondTap(Touchable* front, Vec2 at) {
        Touchable* page = Outermost(front);
        const bool isSecond =
            last.since >= 0 && game.UnscaledNow() - last.since < kDoubleTap && (at - last.at).Length() < kDoubleTapDistance;
        if (isSecond && (last.page != page || (page && !(last.front && last.front->IsActive())))) return true;
        last = {front, page, at, game.UnscaledNow()};
        return false;
    }

    PointerEvent Event(int pointerId, const Finger& f, Vec2 at) const {
        return {pointerId, at, f.start, at - f.last, game.UnscaledNow() - f.since};
    }

    void Cancel(Finger& f) {
        const Ref<Touchable> pressed = std::exchange(f.pressed, nullptr), dragged = std::exchange(f.dragged, nullptr);
        const bool isTold = !std::exchange(f.isOverPressedWidget, false);  // the finger slid off before, and OnCancelled was called then
        if (pressed && !isTold) CallHook(pressed, [](Touchable& t) { t.OnCancelled(); });
        if (dragged && (dragged != pressed || isTold)) CallHook(dragged, [](Touchable& t) { t.OnCancelled(); });
    }

    void Down(Input& input, const InputEvent& e) {
        const auto old = fingers.find(e.pointerId);
        if (old != fingers.end()) Cancel(*std::shared_ptr<Finger>(old->second));
        Touchable* front = input.At(e.position);
        if (IsStraySecondTap(front, e.position)) return;
        if (popup && !(front && front->Owner().IsPartOf(popup->Owner()))) {  // a tap beside an open list only closes it
            const Ref<Touchable> closing = std::exchange(popup, nullptr);
            CallHook(closing, [](Touchable& t) { t.OnCancelled(); });
            return;
        }
        if (typing && !(front && front->Owner().Get<TextInput>() == typing.Get())) input.SetFocusedTextInput(nullptr);
        const auto held = std::make_shared<Finger>(Finger{front, nullptr, nullptr, true, e.position, e.position, game.UnscaledNow()});
        fingers[e.pointerId] = held;
        Finger& f = *held;
        Touchable* wants = FindUpwards(front, [](Touchable& t) { return t.WantsPress(); });
        if (!wants || !wants->IsInteractable()) return;
        f.pressed = wants;
        f.place = wants->Owner().WorldPlace();
        CallHook(f.pressed, [&](Touchable& t) { t.OnDown(Event(e.pointerId, f, e.position)); });
    }

    void Move(const InputEvent& e) {
        const auto it = fingers.find(e.pointerId);
        if (it == fingers.end()) return;
        const auto held = it->second;
        Finger& f = *held;
        const PointerEvent p = Event(e.pointerId, f, e.position);
        f.last = e.position;
        if (!f.dragged && (e.position - f.start).Length() >= kDragDistance) {
            const Vec2 way = e.position - f.start;
            Touchable* taker = f.front ? FindUpwards(f.front, [way](Touchable& t) { return t.WantsDrag() && t.Drags(way); }) : nullptr;
            if (taker && taker->IsInteractable()) {
                f.dragged = taker;
                if (f.pressed && f.pressed != f.dragged) {
                    const Ref<Touchable> pressed = std::exchange(f.pressed, nullptr);
                    if (f.isOverPressedWidget) CallHook(pressed, [](Touchable& t) { t.OnCancelled(); });
                }
                CallHook(f.dragged, [&](Touchable& t) { t.OnDragBegin(p); });
            }
        }
        if (f.dragged) return CallHook(f.dragged, [&](Touchable& t) { t.OnDrag(p); });
        if (!f.pressed) return;
        const bool isOverPressedWidget = f.IsOn(e.position);
        if (isOverPressedWidget == f.isOverPressedWidget) return;
        f.isOverPressedWidget = isOverPressedWidget;
        CallHook(f.pressed, [&](Touchable& t) { isOverPressedWidget ? t.OnEnter(p) : t.OnCancelled(); });
    }

    void Up(const InputEvent& e) {
        Move(e);
        const auto it = fingers.find(e.pointerId);
        if (it == fingers.end()) return;
        if (const auto held = it->second; held->pressed && !held->dragged)
            if (Touchable* front = game.GetInput().At(e.position); front && Outermost(front) != Outermost(held->pressed))
                Cancel(*held);  // another finger has opened a page over the pressed widget
        const Finger f = *it->second;
        fingers.erase(it);
        const PointerEvent p = Event(e.pointerId, f, e.position);
        if (f.dragged) CallHook(f.dragged, [&](Touchable& t) { t.OnDragEnd(p); });
        if (!f.pressed || !f.isOverPressedWidget || !f.pressed->IsActive()) return;
        CallHook(f.pressed, [&](Touchable& t) { t.OnUp(p); });
        if (!f.dragged && f.pressed && f.pressed->IsActive()) CallHook(f.pressed, [&](Touchable& t) { t.OnClick(p); });
    }
};

bool Input::IsTouched() const { return !_data->fingers.empty(); }

Input::Input(Game& game) : _data(new Data{game, {}, {}, {}}) {}
Input::~Input() = default;

Touchable* Input::At(Vec2 point) const { return FindFrontmost(_data->game.Interface(), {}, point); }

void Input::SetFocusedTextInput(TextInput* field) {
    if (_data->typing == field) return;
    const Ref<TextInput> old = std::exchange(_data->typing, field);
    if (old) old->EndTyping();
}

TextInput* Input::FocusedTextInput() const { return _data->typing; }
void Input::SetPopup(Touchable* popup) { _data->popup = popup; }

void Input::CancelAll() {
    auto fingers = std::exchange(_data->fingers, {});
    for (auto& [pointerId, finger] : fingers) _data->Cancel(*finger);
}

void Input::Lock() {
    if (_locks++ == 0) CancelAll();
}

void Input::Handle(const InputEvent& e) {
    using Kind = InputEvent::Kind;
    _data->game.MakeCurrent();
    struct AnsweringScope {  // makes IsAnswering() true until Handle returns
        int& depth;
        ~AnsweringScope() { --depth; }
    } answering{++_answeringDepth};
    switch (e.kind) {
        case Kind::Down:
            _lastTouch = _data->game.UnscaledNow();
            if (const auto heard = onTouch) heard({e.pointerId, e.position, e.position, {}, 0});
            if (_locks == 0) _data->Down(*this, e);
            break;
        case Kind::Move: _data->Move(e); break;
        case Kind::Up: _data->Up(e); break;
        case Kind::Cancel:
            if (const auto it = _data->fingers.find(e.pointerId); it != _data->fingers.end()) {
                const auto finger = it->second;
                _data->fingers.erase(it);
                _data->Cancel(*finger);
            }
            break;
        case Kind::Wheel:
            if (_locks == 0)
                if (Touchable* t = FindUpwards(At(e.position), [](Touchable& t) { return t.WantsDrag(); }); t && t->IsInteractable())
                    t->OnWheel(e.wheel);
            break;
        case Kind::Back:
            _lastTouch = _data->game.UnscaledNow();
            if (_data->typing) SetFocusedTextInput(nullptr);
            else if (const auto heard = onBack) heard();
            break;
        case Kind::Pause: CancelAll(); break;
        case Kind::Resume:
        case Kind::Quit: break;
        default:
            _lastTouch = _data->game.UnscaledNow();
            if (const Ref<TextInput> field = _data->typing) field->Type(e);
    }
}

void Input::Update() {
    const auto hidden = [](const Ref<Touchable>& t) { return t && !t->IsActive(); };
    std::vector<std::shared_ptr<Data::Finger>> gone;
    for (const auto& [pointerId, f] : _data->fingers)
        if (hidden(f->pressed) || hidden(f->dragged)) gone.push_back(f);
    for (const auto& f : gone) _data->Cancel(*f);
}

}  // namespace engine

#include <algorithm>
#include <cmath>

#include "engine/game.h"
#include "engine/templates.h"
#include "engine/widgets.h"

namespace engine {

// ---------------------------------------------------------------- the window onto a content

constexpr float kSpeedLeftAfterSecond = 0.12f;  // the share of a flick's speed that is left after a second
constexpr float kReturnTime = 0.08f;            // seconds in which most of the way back from beyond the edge is done
constexpr float kMinSpeed = 8;                  // units a second: a slower flick stops

// The content's rectangle in the view's coordinates.
static Rect ContentIn(const ScrollView& v) { return v._content->LocalPlace().Bounds(v._content->LocalRect()); }

// How far the content must move to lie within its limits: what is smaller than the view stays at its left and top.
static Vec2 WayIntoLimits(const ScrollView& v) {
    const Rect view = v.Owner().LocalRect(), c = ContentIn(v);
    Vec2 way;
    if (v.horizontal) way.x = c.w <= view.w || c.x > view.x ? view.x - c.x : std::max(0.f, view.Right() - c.Right());
    if (v.vertical) way.y = c.h <= view.h || c.Top() < view.Top() ? view.Top() - c.Top() : std::min(0.f, view.y - c.y);
    return way;
}

void ScrollView::Disabled() { OnCancelled(); }

// Moves the content back within its limits. The first time it shows the beginning of the content.
void ScrollView::MoveIntoLimits() {
    if (_hasNoPositionYet) return SetNormalized({0, 1});
    MoveBy(WayIntoLimits(*this));
}

void ScrollView::MoveBy(Vec2 way) {
    if (!_content || way == Vec2()) return;
    _content->JumpTo(_content->Position() + way);
    if (const auto heard = onScroll) heard(Normalized());
}

Vec2 ScrollView::Normalized() const {
    if (!_content) return {0, 1};
    const Rect view = Owner().LocalRect(), c = ContentIn(*this);
    return {c.w > view.w ? (view.x - c.x) / (c.w - view.w) : 0, c.h > view.h ? (view.y - c.y) / (c.h - view.h) : 1};
}

void ScrollView::SetNormalized(Vec2 position) {
    if (!_content) return;
    StopMoving();
    _hasNoPositionYet = false;
    const Rect view = Owner().LocalRect(), c = ContentIn(*this);
    Vec2 way;
    if (horizontal) way.x = c.w > view.w ? view.x - position.x * (c.w - view.w) - c.x : view.x - c.x;
    if (vertical) way.y = c.h > view.h ? view.y - position.y * (c.h - view.h) - c.y : view.Top() - c.Top();
    MoveBy(way);
}

void ScrollView::StopMoving() { _speed = {}; }

bool ScrollView::Drags(Vec2 way) const { return std::abs(way.x) > std::abs(way.y) ? horizontal : vertical; }

void ScrollView::OnDragBegin(const PointerEvent&) {
    _dragging = true;
    _speed = {};
    _draggedThisFrame = {};
}

void ScrollView::OnDrag(const PointerEvent& e) {
    if (!scrolls || !_content) return;
    const float scale = std::max(0.01f, Owner().WorldPlace().MeanScale());
    Vec2 way = e.move / scale;
    const Vec2 back = WayIntoLimits(*this);  // beyond the edge the content follows the finger only partly
    way.x *= horizontal ? (back.x != 0 ? 0.4f : 1) : 0;
    way.y *= vertical ? (back.y != 0 ? 0.4f : 1) : 0;
    _draggedThisFrame += way;
    MoveBy(way);
}

void ScrollView::OnDragEnd(const PointerEvent&) { _dragging = false; }

void ScrollView::OnCancelled() {
    _dragging = false;
    _speed = {};
}

void ScrollView::OnWheel(Vec2 amount) {
    if (!scrolls || !_content) return;
    constexpr float kStep = 120;
    _speed = {};
    MoveBy(vertical ? Vec2{0, -amount.y * kStep} : Vec2{(amount.x != 0 ? amount.x : amount.y) * kStep, 0});
    MoveIntoLimits();
}

void ScrollView::LateFrame(float seconds) {
    if (!_content || seconds <= 0 || !GetGame().IsPainted()) return;
    if (_hasNoPositionYet) return MoveIntoLimits();
    if (_dragging) {
        _speed = Lerp(_speed, _draggedThisFrame / seconds, std::min(1.f, seconds * 15));
        _draggedThisFrame = {};
        return;
    }
    const Rest rest{GetGame().LayoutChanges(Owner().GetRealm()), _content->Position(), _content->Scale()};
    if (_speed == Vec2() && rest == _rest) return;  // nothing has changed since the content came to rest
    const Vec2 back = WayIntoLimits(*this);
    _rest = back == Vec2() ? rest : Rest();
    if (std::abs(back.x) < 0.5f && std::abs(back.y) < 0.5f) {
        if (_speed == Vec2()) return MoveBy(back);
        MoveBy(_speed * seconds);
        _speed = _speed * std::pow(kSpeedLeftAfterSecond, seconds);
        if (_speed.Length() < kMinSpeed) _speed = {};
    } else {
        _speed = _speed * std::pow(0.0001f, seconds);
        MoveBy(back * (1 - std::exp(-seconds / kReturnTime)) + _speed * seconds);
        if (_speed.Length() < kMinSpeed) _speed = {};
    }
}

void ScrollView::Draw(Canvas& canvas) {
    canvas.Save();
    canvas.Clip(Owner().LocalRect());
}

void ScrollView::DrawAfterChildren(Canvas& canvas) { canvas.Restore(); }

// ---------------------------------------------------------------- a list that only keeps the rows in sight

ScrollView* RecycledList::View() const { return Owner().GetAbove<ScrollView>(); }

void RecycledList::Show(int count, std::function<void(Object&, int)> fill) {
    _fill = std::move(fill);
    _count = std::max(0, count);
    _first = -1;
    const int lines = (_count + columns - 1) / std::max(1, columns);
    if (ScrollView* view = View(); view && view->_content) {
        const float height = std::max(0.f, static_cast<float>(lines) * (rowHeight + spacing) - spacing);
        const Vec2 size = view->_content->Size();
        const float top = ContentIn(*view).Top();
        view->_content->SetSize({size.x, height});
        view->_content->JumpTo(view->_content->Position() + Vec2{0, top - ContentIn(*view).Top()});  // keeps the content's top in its place
        view->MoveIntoLimits();
    }
    Update();
}

void RecycledList::Refresh() {
    _first = -1;
    Update();
}

// Moves the list on by some rows. A row keeps its object as long as it stays in sight; returns the places whose row has to be filled anew.
static std::vector<int> ShiftRows(std::vector<Object*>& rows, int shift, int shown, int needed) {
    std::vector<Object*> next(rows.size(), nullptr), idle;
    for (int i = 0; i < static_cast<int>(rows.size()); ++i) {
        const int place = i - shift;
        if (i < shown && place >= 0 && place < needed) next[static_cast<size_t>(place)] = rows[static_cast<size_t>(i)];
        else idle.push_back(rows[static_cast<size_t>(i)]);
    }
    std::vector<int> fresh;
    for (int i = 0; i < static_cast<int>(next.size()); ++i) {
        if (next[static_cast<size_t>(i)]) continue;
        next[static_cast<size_t>(i)] = idle.back();
        idle.pop_back();
        if (i < needed) fresh.push_back(i);
    }
    rows = std::move(next);
    return fresh;
}

void RecycledList::Update() {
    ScrollView* view = View();
    if (!view || !view->_content || !_fill) return;
    Object& content = *view->_content;
    const Rect window = view->Owner().LocalRect(), whole = ContentIn(*view);
    const float step = rowHeight + spacing;
    const int across = std::max(1, columns), perView = static_cast<int>(std::ceil(window.h / step)) + 1;
    const int first = std::max(0, static_cast<int>(std::floor((whole.Top() - window.Top()) / step + 0.01f))) * across;
    const int needed = std::min(_count - std::min(first, _count), perView * across);
    if (first == _first && needed == static_cast<int>(_shownRows)) return;

    while (static_cast<int>(_rows.size()) < needed) {
        Object* made = GetGame().GetTemplates().Make(row, &content);
        if (!made) return;
        _rows.push_back(made);
    }
    const std::vector<int> fresh =
        ShiftRows(_rows, _first < 0 ? static_cast<int>(_rows.size()) : first - _first, static_cast<int>(_shownRows), needed);
    _first = first;
    _shownRows = static_cast<size_t>(needed);

    const Rect inside = content.LocalRect();
    const float width = inside.w / static_cast<float>(across);
    for (int i = 0; i < static_cast<int>(_rows.size()); ++i) {
        Object& o = *_rows[static_cast<size_t>(i)];
        o.SetActive(i < needed);
        if (i >= needed) continue;
        const int index = first + i;
        o.SetAnchors({0, 1}, {0, 1});
        const Vec2 room = o.Size();
        const Vec2 low{inside.x + width * (static_cast<float>(index % across) + 0.5f) - room.x / 2,
            inside.Top() - static_cast<float>(index / across) * step - rowHeight / 2 - room.y / 2};
        o.JumpTo(low + o.Pivot() * room - (Vec2{0, 1} - content.Pivot()) * content.Size());
    }
    const auto fill = _fill;  // a copy, as the function may call Show() and so replace _fill
    for (int i : fresh) {
        if (_first != first || i >= static_cast<int>(_rows.size())) return;
        fill(*_rows[static_cast<size_t>(i)], first + i);
    }
}

void RecycledList::LateFrame(float) { Update(); }

void RecycledList::ScrollTo(int index, bool animated) {
    ScrollView* view = View();
    if (!view || !view->_content) return;
    const float height = view->_content->Size().y, window = view->Owner().Size().y;
    if (height <= window) return;
    const float step = rowHeight + spacing, middle = static_cast<float>(index / std::max(1, columns)) * step + rowHeight / 2;
    const float above = std::round((middle - window / 2) / step) * step;  // the first row in sight is never cut
    const float to = std::clamp(1 - above / (height - window), 0.f, 1.f);
    if (!animated) return view->SetNormalized({0, to}), Update();
    Animate(Owner(), view->Normalized().y, to, Unscaled{0.35}, [this](float y) {
        if (ScrollView* v = View()) v->SetNormalized({0, y});
    });
}

Object* RecycledList::RowAt(int index) const {
    const int place = index - _first;
    return _first >= 0 && place >= 0 && place < static_cast<int>(_shownRows) ? _rows[static_cast<size_t>(place)] : nullptr;
}

}  // namespace engine

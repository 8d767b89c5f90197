#include <algorithm>
#include <bit>
#include <utility>

#include "engine/game.h"
#include "engine/widgets.h"

namespace engine {

namespace {

std::vector<Object*> ShownChildren(const Object& o) {
    std::vector<Object*> shown;
    for (Object* child : o.Children())
        if (child->ActiveSelf()) shown.push_back(child);
    return shown;
}

// Puts the child's lower left corner at `low`, in the parent's coordinates, whatever its anchors.
void Put(Object& child, Vec2 low) {
    const Object& parent = *child.Parent();
    const Vec2 anchor = child.AnchorMin() + (child.AnchorMax() - child.AnchorMin()) * child.Pivot();
    const Vec2 place = low + child.Pivot() * child.Size() - (anchor - parent.Pivot()) * parent.Size();
    if (place != child.Position()) child.JumpTo(place);
}

// Where something small lies in a larger room: 0 left or bottom, 1 right or top.
float HorizontalShare(TextAlign align) { return static_cast<float>(static_cast<int>(align) % 3) / 2; }
float Up(TextAlign align) { return 1 - static_cast<float>(static_cast<int>(align) / 3) / 2; }

// Lays out the children first, as their parent needs their final sizes.
void ArrangeContentsOf(const std::vector<Object*>& children) {
    for (Object* child : children) {
        if (auto* text = child->Get<Text>(); text && text->fit) text->Fit();
        if (auto* layout = child->Get<Layout>()) layout->Arrange();
    }
}

void FitTo(Object& o, bool horizontal, float length) {
    const Vec2 now = o.Size(), wanted = horizontal ? Vec2{length, now.y} : Vec2{now.x, length};
    if (now != wanted) o.SetSize(wanted);
}

}  // namespace

void Layout::LateFrame(float) {
    if (!GetGame().IsPainted()) return;
    if (const int64_t shapes = GetGame().LayoutChanges(Owner().GetRealm()); std::exchange(_layoutChanges, shapes) == shapes && !_changed)
        return;
    // A hash of the children. It changes when one comes, goes or grows, so nobody has to call MarkChanged() for that.
    uint64_t mixedBits = 14695981039346656037u;
    const auto mix = [&mixedBits](float value) { mixedBits = (mixedBits ^ std::bit_cast<uint32_t>(value)) * 1099511628211u; };
    mix(Owner().Size().x);
    mix(Owner().Size().y);
    int place = 0;
    for (const Object* child : Owner().Children()) {
        ++place;
        if (!child->ActiveSelf()) continue;
        mix(static_cast<float>(place));
        mix(child->Size().x);
        mix(child->Size().y);
    }
    const auto hash = static_cast<double>(mixedBits >> 11);
    if (!_changed && hash == _lastHash) return;
    _changed = false;
    Arrange();
    _lastHash = hash;
}

void Row::Arrange() {
    const auto children = ShownChildren(Owner());
    ArrangeContentsOf(children);
    float length = -spacing;
    for (const Object* c : children) length += c->Size().x + spacing;
    length = std::max(0.f, length);
    if (fit) FitTo(Owner(), true, length + low.x + high.x);
    const Rect room = Owner().LocalRect();
    float x = room.x + low.x + (room.w - low.x - high.x - length) * HorizontalShare(align);
    for (Object* c : children) {
        Put(*c, {x, room.y + low.y + (room.h - low.y - high.y - c->Size().y) * Up(align)});
        x += c->Size().x + spacing;
    }
}

void Column::Arrange() {
    const auto children = ShownChildren(Owner());
    ArrangeContentsOf(children);
    float length = -spacing;
    for (const Object* c : children) length += c->Size().y + spacing;
    length = std::max(0.f, length);
    if (fit) FitTo(Owner(), false, length + low.y + high.y);
    const Rect room = Owner().LocalRect();
    float y = room.y + low.y + (room.h - low.y - high.y - length) * Up(align) + length;
    for (Object* c : children) {
        y -= c->Size().y;
        Put(*c, {room.x + low.x + (room.w - low.x - high.x - c->Size().x) * HorizontalShare(align), y});
        y -= spacing;
    }
}

void Grid::Arrange() {
    const auto children = ShownChildren(Owner());
    const float width = Owner().Size().x - low.x - high.x;
    const int fits = std::max(1, static_cast<int>((width + gap.x + 0.5f) / std::max(1.f, cell.x + gap.x)));
    const int across = columns > 0 ? columns : fits, count = static_cast<int>(children.size());
    const int rows = (count + across - 1) / across;
    const float height = std::max(0.f, static_cast<float>(rows) * (cell.y + gap.y) - gap.y);
    for (Object* c : children)
        if (c->Size() != cell) c->SetSize(cell);
    ArrangeContentsOf(children);
    if (fit) FitTo(Owner(), false, height + low.y + high.y);
    const Rect room = Owner().LocalRect();
    const float top = room.y + low.y + (room.h - low.y - high.y - height) * Up(align) + height;
    for (int i = 0; i < count; ++i) {
        const int row = i / across, inRow = std::min(across, count - row * across);
        const float length = static_cast<float>(inRow) * (cell.x + gap.x) - gap.x;
        const float left = room.x + low.x + (width - length) * HorizontalShare(align);
        Put(*children[static_cast<size_t>(i)],
            {left + static_cast<float>(i % across) * (cell.x + gap.x), top - cell.y - static_cast<float>(row) * (cell.y + gap.y)});
    }
}

}  // namespace engine

#include "engine/physics.h"

#include <algorithm>

#include "engine/game.h"

namespace engine {

struct Physics::Data {
    struct Shape {
        ContactArea* area;
        Rect bounds;
        Vec2 center;
        float radius;  // 0 for a box
    };
    // Two areas that touch.
    struct Pair {
        int32_t a, b;  // instance ids, the smaller first
        Ref<ContactArea> first, second;
        bool operator<(const Pair& o) const { return a != o.a ? a < o.a : b < o.b; }
        bool Same(const Pair& o) const { return a == o.a && b == o.b; }
    };
    std::vector<Shape> shapes;
    std::vector<Body*> bodies;
    std::vector<Pair> touchingPairs, before;
    struct ContactChange {
        Contact::Kind kind;
        Ref<ContactArea> first, second;
    };
    std::vector<ContactChange> changes;

    void Move(float seconds);
    void FindTouching();
    void FindChanges();
    void ReportChanges();

    static bool Overlap(const Shape& a, const Shape& b) {
        if (!a.bounds.Overlaps(b.bounds)) return false;
        if (a.radius > 0 && b.radius > 0) return (a.center - b.center).Length() < a.radius + b.radius;
        if (a.radius <= 0 && b.radius <= 0) return true;
        const Shape& circle = a.radius > 0 ? a : b;
        const Rect& box = a.radius > 0 ? b.bounds : a.bounds;
        const Vec2 nearest{std::clamp(circle.center.x, box.x, box.Right()), std::clamp(circle.center.y, box.y, box.Top())};
        return (circle.center - nearest).Length() < circle.radius;
    }

    static Shape Measure(ContactArea* area) {
        const Matrix place = area->Owner().WorldPlace();
        const Vec2 center = place * area->offset;
        const float radius = area->radius * place.MeanScale();
        const Rect bounds =
            radius > 0 ? Rect{center.x - radius, center.y - radius, 2 * radius, 2 * radius}
                       : place.Bounds({area->offset.x - area->size.x / 2, area->offset.y - area->size.y / 2, area->size.x, area->size.y});
        return {area, bounds, center, radius};
    }
};

Rect ContactArea::WorldBounds() const { return Physics::Data::Measure(const_cast<ContactArea*>(this)).bounds; }

void ContactArea::Enabled() { GetGame().GetPhysics()._data->shapes.push_back({this, {}, {}, 0}); }

void ContactArea::Disabled() {
    std::erase_if(GetGame().GetPhysics()._data->shapes, [this](const auto& s) { return s.area == this; });
}

void Body::Enabled() { GetGame().GetPhysics()._data->bodies.push_back(this); }
void Body::Disabled() { std::erase(GetGame().GetPhysics()._data->bodies, this); }

Physics::Physics() : _data(std::make_unique<Data>()) {}
Physics::~Physics() = default;

void Physics::Data::Move(float seconds) {
    for (Body* body : bodies) {
        if (body->still) continue;
        body->velocity.y -= body->gravity * seconds;
        if (body->velocity != Vec2()) body->Owner().SetPosition(body->Owner().Position() + body->velocity * seconds);
    }
}

// Finds all pairs of areas that touch. They are sorted from left to right, so that each is only compared with those that begin before its
// right end.
void Physics::Data::FindTouching() {
    for (Shape& s : shapes) s = Measure(s.area);
    const auto leftOf = [](const Shape& a, const Shape& b) {
        return a.bounds.x != b.bounds.x ? a.bounds.x < b.bounds.x : a.area->InstanceId() < b.area->InstanceId();
    };
    if (!std::is_sorted(shapes.begin(), shapes.end(), leftOf)) std::sort(shapes.begin(), shapes.end(), leftOf);
    touchingPairs.clear();
    for (size_t i = 0; i < shapes.size(); ++i) {
        const Shape& a = shapes[i];
        for (size_t k = i + 1; k < shapes.size() && shapes[k].bounds.x < a.bounds.Right(); ++k) {
            const Shape& b = shapes[k];
            if (!(a.area->layer & b.area->mask) || !(b.area->layer & a.area->mask) || !Overlap(a, b)) continue;
            ContactArea *first = a.area, *second = b.area;
            if (first->InstanceId() > second->InstanceId()) std::swap(first, second);
            touchingPairs.push_back({first->InstanceId(), second->InstanceId(), first, second});
        }
    }
    std::sort(touchingPairs.begin(), touchingPairs.end());
}

// Lists which areas have begun to touch, still touch or have parted since the last step.
void Physics::Data::FindChanges() {
    changes.clear();
    auto was = before.begin();
    for (const Pair& pair : touchingPairs) {
        while (was != before.end() && *was < pair) {
            changes.push_back({Contact::Kind::Exit, was->first, was->second});
            ++was;
        }
        const bool stays = was != before.end() && was->Same(pair);
        if (stays) ++was;
        if (!stays || pair.first->reportsStayContacts || pair.second->reportsStayContacts)
            changes.push_back({stays ? Contact::Kind::Stay : Contact::Kind::Enter, pair.first, pair.second});
    }
    for (; was != before.end(); ++was) changes.push_back({Contact::Kind::Exit, was->first, was->second});
    std::swap(before, touchingPairs);
}

// Calls Touched for all that FindChanges() has found. Runs last, so that what a listener changes counts from the next step on.
void Physics::Data::ReportChanges() {
    for (size_t i = 0; i < changes.size(); ++i) {
        const ContactChange n = changes[i];
        const auto tell = [&](const Ref<ContactArea>& mine, const Ref<ContactArea>& other) {
            if (!mine || !other || (n.kind != Contact::Kind::Exit && (!mine->IsActive() || !other->IsActive()))) return;
            if (n.kind == Contact::Kind::Stay && !mine->reportsStayContacts) return;
            const Contact contact{n.kind, mine.Get(), other.Get()};
            const auto components = mine->Owner().Components();
            for (size_t c = 0; c < components.size(); ++c) {
                if (!components[c]->IsOn()) continue;
                try {
                    components[c]->Touched(contact);
                } catch (...) { ReportTaskError(std::current_exception()); }
            }
        };
        tell(n.first, n.second);
        tell(n.second, n.first);
    }
}

void Physics::Step(float seconds) {
    _data->Move(seconds);
    _data->FindTouching();
    _data->FindChanges();
    _data->ReportChanges();
}

}  // namespace engine

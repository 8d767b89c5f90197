#include "engine/object.h"

#include <algorithm>
#include <deque>

#include "engine/game.h"
#include "engine/log.h"

namespace engine {

// ---------------------------------------------------------------- components

void Component::SwitchOn(bool on) {
    if (_on == on) return;
    _on = on;
    if (!_created || !_owner->IsActive()) return;
    on ? GetGame().EnableComponent(*this) : GetGame().DisableComponent(*this);
}

Life::Life(Component* of) : _component(of) {
    if (of) _next = std::exchange(of->_lives, this);
}

Life::~Life() {
    if (_component) {
        Life** link = &_component->_lives;
        while (*link != this) link = &(*link)->_next;
        *link = _next;
    }
    End();
}

void Component::EndOwnedLifeObjects() {
    while (Life* life = _lives) {
        _lives = life->_next;
        life->_component = nullptr;
        life->_isOwnerGone = true;
        life->End();
    }
}

// ---------------------------------------------------------------- tree

Object* Object::Make(std::string name, Object* parent) {
    auto* o = new Object();
    o->_game = parent ? parent->_game : &Game::Current();
    o->_name = std::move(name);
    o->_instanceId = o->_game->_nextInstanceId++;
    o->_whileShown.End();
    if (parent) o->SetParent(parent);
    return o;
}

Object::~Object() {
    for (const auto& c : _components) c->ClearReferences();
    _components.clear();
}

void Object::Destroy() {
    if (_destroyed) return;
    if (_activeSelf) SetActive(false);
    if (_destroyed) return;  // a hook that ran just now has destroyed it already
    for (size_t i = 0; i < _components.size(); ++i) _components[i]->EndOwnedLifeObjects();
    while (!_children.empty()) _children.back()->Destroy();
    _destroyed = true;
    for (size_t i = 0; i < _components.size(); ++i) {
        Component& c = *_components[i];
        if (c._created) {
            try {
                c.Destroyed();
            } catch (...) { ReportTaskError(std::current_exception()); }
        }
        c.ClearReferences();
    }
    ClearReferences();
    if (_parent) std::erase(_parent->_children, this);
    CountLayoutChange();
    _parent = nullptr;
    _game->_destroyed.push_back(this);
}

Object* Object::Child(std::string_view name) const {
    for (Object* c : _children)
        if (c->_name == name) return c;
    return nullptr;
}

Object* Object::Find(std::string_view name) {
    std::deque<Object*> queue(_children.begin(), _children.end());
    while (!queue.empty()) {
        Object* o = queue.front();
        queue.pop_front();
        if (o->_name == name) return o;
        queue.insert(queue.end(), o->_children.begin(), o->_children.end());
    }
    return nullptr;
}

void Object::SetParent(Object* parent, bool keepPlace) {
    if (parent == _parent || _destroyed) return;
    if (parent && parent->IsPartOf(*this)) return LogError("{} cannot be put below itself", _name);
    const Vec2 place = keepPlace ? WorldPosition() : Vec2();
    CountLayoutChange();  // in the Realm (world or interface) that the object leaves; the last call counts it in the new one
    if (_parent) std::erase(_parent->_children, this);
    _parent = parent;
    if (parent) {
        parent->_children.push_back(this);
        SetRealm(parent->_realm);
        if (keepPlace) SetWorldPosition(place);
    }
    CountLayoutChange();
    UpdateActive(parent && parent->_active);
}

void Object::SetSiblingIndex(int index) {
    if (!_parent) return;
    auto& siblings = _parent->_children;
    std::erase(siblings, this);
    CountLayoutChange();
    siblings.insert(siblings.begin() + std::clamp<int>(index, 0, static_cast<int>(siblings.size())), this);
}

Object& Object::Root() {
    Object* o = this;
    while (o->_parent) o = o->_parent;
    return *o;
}

bool Object::IsPartOf(const Object& other) const {
    for (const Object* o = this; o; o = o->_parent)
        if (o == &other) return true;
    return false;
}

void Object::SetRealm(Realm realm) {
    if (_realm == realm) return;
    _realm = realm;
    for (Object* c : _children) c->SetRealm(realm);
}

// ---------------------------------------------------------------- on and off

void Object::SetActive(bool active) {
    if (_activeSelf == active || _destroyed) return;
    _activeSelf = active;
    CountLayoutChange();
    UpdateActive(_parent ? _parent->_active : this == _game->_world || this == _game->_interface);
}

void Object::UpdateActive(bool aboveActive) {
    const bool active = aboveActive && _activeSelf && !_isBeingBuilt;
    if (active == _active) return;
    _active = active;
    if (active) {
        _whileShown.Begin();
        _lastPlace = _place;
        // Hooks may add components, or switch the object off again: then that inner call has already run the hooks of the others.
        for (size_t i = 0; i < _components.size() && _active; ++i)
            if (_components[i]->_on) _game->EnableComponent(*_components[i]);
        UpdateActiveOfChildren();
    } else {
        UpdateActiveOfChildren();
        for (size_t i = 0; i < _components.size() && !_active; ++i) _game->DisableComponent(*_components[i]);
        if (!_active) _whileShown.End();
    }
}

// Tells the children that the object has been switched on or off. Any of them may leave the tree meanwhile.
void Object::UpdateActiveOfChildren() {
    const bool active = _active;
    for (size_t i = 0; i < _children.size() && _active == active;) {
        Object* child = _children[i];
        child->UpdateActive(active);
        if (i < _children.size() && _children[i] == child) ++i;
    }
}

Component* Object::Add(const ComponentClass& componentClass) {
    Component* c = componentClass.make();
    c->_owner = this;
    c->_class = &componentClass;
    c->_instanceId = _game->_nextInstanceId++;
    _components.emplace_back(c);
    if (_isBeingBuilt) return c;  // the template calls Created later, when all of its components exist
    c->_created = true;
    try {
        c->Created();
    } catch (...) { ReportTaskError(std::current_exception()); }
    if (_active && c->_on) _game->EnableComponent(*c);
    return c;
}

// ---------------------------------------------------------------- place

void Object::KeepLastPlace() {
    if (_movedTick == _game->_tick) return;
    _movedTick = _game->_tick;
    _lastPlace = _place;
}

void Object::SetPosition(Vec2 position) {
    KeepLastPlace();
    _place.position = position;
}
void Object::SetRotation(float degrees) {
    KeepLastPlace();
    _place.rotation = degrees;
}
void Object::SetScale(Vec2 scale) {
    KeepLastPlace();
    _place.scale = scale;
}
void Object::JumpTo(Vec2 position) { _place.position = _lastPlace.position = position; }

Vec2 Object::RelativeToParentPivot(Vec2 position) const {
    if (!_parent) return position;
    const Vec2 size = _parent->Size();
    if (size == Vec2()) return position;
    const Vec2 anchor = _anchorMin + (_anchorMax - _anchorMin) * _pivot;
    return position + (anchor - _parent->_pivot) * size;
}

Matrix Object::PlaceMatrix(const Place& place) const {
    return Matrix::Place(RelativeToParentPivot(place.position), place.rotation, IsPanel() ? place.scale / kUnit : place.scale);
}

bool Object::IsPanel() const {
    if (_realm != Realm::World || _size == Vec2()) return false;
    for (const Object* o = _parent; o; o = o->_parent)
        if (o->_size != Vec2()) return false;
    return true;
}

Matrix Object::LocalPlace() const { return PlaceMatrix(_place); }

Matrix Object::DrawnPlace(float blend) const {
    if (blend >= 1 || _realm != Realm::World || _movedTick != _game->_tick) return PlaceMatrix(_place);
    return PlaceMatrix({Lerp(_lastPlace.position, _place.position, blend), Lerp(_lastPlace.scale, _place.scale, blend),
        Lerp(_lastPlace.rotation, _place.rotation, blend)});
}

Matrix Object::WorldPlace() const {
    Matrix m = LocalPlace();
    for (const Object* o = _parent; o; o = o->_parent) {
        // Most objects of the world have no size: then anchors and pivot count for nothing.
        const bool isPlain = o->_size == Vec2() && (!o->_parent || o->_parent->Size() == Vec2());
        if (!isPlain || o->_realm != Realm::World || o->_place.rotation != 0 || o->_place.scale != Vec2{1, 1}) {
            m = o->LocalPlace() * m;
        } else {
            m.x += o->_place.position.x;
            m.y += o->_place.position.y;
        }
    }
    return m;
}

Matrix Object::DrawnWorldPlace(float blend) const {
    Matrix m = DrawnPlace(blend);
    for (const Object* o = _parent; o; o = o->_parent) m = o->DrawnPlace(blend) * m;
    return m;
}

void Object::SetWorldPosition(Vec2 position, bool jump) {
    if (_parent) {
        position = _parent->WorldPlace().Inverse() * position;
        position -= PlaceMatrix({}).Origin();
    }
    jump ? JumpTo(position) : SetPosition(position);
}

// ---------------------------------------------------------------- layout

Vec2 Object::StretchedSize() const { return _size + (_anchorMax - _anchorMin) * _parent->Size(); }

void Object::CountLayoutChange() { ++_game->_layoutChanges[static_cast<int>(_realm)]; }

void Object::SetAnchors(Vec2 min, Vec2 max) {
    if (min == _anchorMin && max == _anchorMax) return;
    _anchorMin = min;
    _anchorMax = max;
    CountLayoutChange();
}

void Object::SetSizeDelta(Vec2 size) {
    if (size == _size) return;
    _size = size;
    CountLayoutChange();
}

void Object::SetSize(Vec2 size) {
    if (_parent) size -= (_anchorMax - _anchorMin) * _parent->Size();
    SetSizeDelta(size);
}

Rect Object::LocalRect() const {
    const Vec2 size = Size();
    return {-_pivot.x * size.x, -_pivot.y * size.y, size.x, size.y};
}

Rect Object::WorldRect() const { return WorldPlace().Bounds(LocalRect()); }

void Object::Fill() {
    _anchorMin = {0, 0};
    _anchorMax = {1, 1};
    _size = {};
    CountLayoutChange();
    JumpTo({});
}

}  // namespace engine

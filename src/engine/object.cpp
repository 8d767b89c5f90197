#include "engine/object.h"

#include <algorithm>
#include <deque>

#include "engine/game.h"
#include "engine/log.h"

namespace engine {

// ---------------------------------------------------------------- components

Game& Component::GetGame() const { return owner_->GetGame(); }
Life& Component::Showing() const { return owner_->Showing(); }
bool Component::IsActive() const { return on_ && owner_->IsActive(); }

void Component::SwitchOn(bool on) {
    if (on_ == on) return;
    on_ = on;
    if (!created_ || !owner_->IsActive()) return;
    on ? GetGame().Join(*this) : GetGame().Leave(*this);
}

// ---------------------------------------------------------------- tree

Object* Object::Make(std::string name, Object* parent) {
    auto* o = new Object();
    o->game_ = parent ? parent->game_ : &Game::Current();
    o->name_ = std::move(name);
    o->instanceId_ = o->game_->nextInstanceId_++;
    o->showing_.End();
    if (parent) o->SetParent(parent);
    return o;
}

Object::~Object() {
    for (const auto& c : components_) c->Unpin();
    components_.clear();
}

void Object::Destroy() {
    if (destroyed_) return;
    if (activeSelf_) SetActive(false);
    while (!children_.empty()) children_.back()->Destroy();
    destroyed_ = true;
    for (size_t i = 0; i < components_.size(); ++i) {
        Component& c = *components_[i];
        if (c.created_) {
            try { c.Destroyed(); } catch (...) { ReportTaskError(std::current_exception()); }
        }
        c.Unpin();
    }
    Unpin();
    if (parent_) std::erase(parent_->children_, this);
    parent_ = nullptr;
    game_->destroyed_.push_back(this);
}

Object* Object::Child(std::string_view name) const {
    for (Object* c : children_)
        if (c->name_ == name) return c;
    return nullptr;
}

Object* Object::Find(std::string_view name) {
    std::deque<Object*> queue(children_.begin(), children_.end());
    while (!queue.empty()) {
        Object* o = queue.front();
        queue.pop_front();
        if (o->name_ == name) return o;
        queue.insert(queue.end(), o->children_.begin(), o->children_.end());
    }
    return nullptr;
}

void Object::SetParent(Object* parent, bool keepPlace) {
    if (parent == parent_ || destroyed_) return;
    if (parent && parent->IsBelow(*this)) return LogError("{} cannot be put below itself", name_);
    const Vec2 place = keepPlace ? WorldPosition() : Vec2();
    if (parent_) std::erase(parent_->children_, this);
    parent_ = parent;
    if (parent) {
        parent->children_.push_back(this);
        SetRealm(parent->realm_);
        if (keepPlace) SetWorldPosition(place);
    }
    UpdateActive(parent && parent->active_);
}

int Object::SiblingIndex() const {
    if (!parent_) return 0;
    return static_cast<int>(std::find(parent_->children_.begin(), parent_->children_.end(), this) - parent_->children_.begin());
}

void Object::SetSiblingIndex(int index) {
    if (!parent_) return;
    auto& siblings = parent_->children_;
    std::erase(siblings, this);
    siblings.insert(siblings.begin() + std::clamp<int>(index, 0, static_cast<int>(siblings.size())), this);
}

Object& Object::Root() {
    Object* o = this;
    while (o->parent_) o = o->parent_;
    return *o;
}

bool Object::IsBelow(const Object& other) const {
    for (const Object* o = this; o; o = o->parent_)
        if (o == &other) return true;
    return false;
}

void Object::SetRealm(Realm realm) {
    if (realm_ == realm) return;
    realm_ = realm;
    for (Object* c : children_) c->SetRealm(realm);
}

// ---------------------------------------------------------------- on and off

void Object::SetActive(bool active) {
    if (activeSelf_ == active || destroyed_) return;
    activeSelf_ = active;
    UpdateActive(parent_ ? parent_->active_ : this == game_->world_ || this == game_->interface_);
}

void Object::UpdateActive(bool aboveActive) {
    const bool active = aboveActive && activeSelf_ && !linking_;
    if (active == active_) return;
    active_ = active;
    if (active) {
        showing_.Begin();
        last_ = now_;
        // Hooks may add components or switch things off again; then the rest has been told by that call.
        for (size_t i = 0; i < components_.size() && active_; ++i)
            if (components_[i]->on_) game_->Join(*components_[i]);
        for (size_t i = 0; i < children_.size() && active_; ++i) children_[i]->UpdateActive(true);
    } else {
        for (size_t i = 0; i < children_.size() && !active_; ++i) children_[i]->UpdateActive(false);
        for (size_t i = 0; i < components_.size() && !active_; ++i) game_->Leave(*components_[i]);
        if (!active_) showing_.End();
    }
}

Component* Object::Add(const ComponentClass& componentClass) {
    Component* c = componentClass.make();
    c->owner_ = this;
    c->class_ = &componentClass;
    c->instanceId_ = game_->nextInstanceId_++;
    components_.emplace_back(c);
    if (linking_) return c;  // its template finishes it
    c->created_ = true;
    try { c->Created(); } catch (...) { ReportTaskError(std::current_exception()); }
    if (active_ && c->on_) game_->Join(*c);
    return c;
}

// ---------------------------------------------------------------- place

void Object::Touch() {
    if (movedTick_ == game_->tick_) return;
    movedTick_ = game_->tick_;
    last_ = now_;
}

void Object::SetPosition(Vec2 position) { Touch(); now_.position = position; }
void Object::SetRotation(float degrees) { Touch(); now_.rotation = degrees; }
void Object::SetScale(Vec2 scale) { Touch(); now_.scale = scale; }
void Object::JumpTo(Vec2 position) { now_.position = last_.position = position; }

Matrix Object::PlaceMatrix(const Place& place) const {
    Vec2 at = place.position;
    if (parent_) {
        const Vec2 size = parent_->Size();
        if (size.x != 0 || size.y != 0) {
            const Vec2 anchor = anchorMin_ + (anchorMax_ - anchorMin_) * pivot_;
            at += (anchor - parent_->pivot_) * size;
        }
    }
    return Matrix::Place(at, place.rotation, place.scale);
}

Matrix Object::LocalPlace() const { return PlaceMatrix(now_); }

Matrix Object::DrawnPlace(float blend) const {
    if (blend >= 1 || realm_ != Realm::World || movedTick_ != game_->tick_) return PlaceMatrix(now_);
    return PlaceMatrix({Lerp(last_.position, now_.position, blend), Lerp(last_.scale, now_.scale, blend), Lerp(last_.rotation, now_.rotation, blend)});
}

Matrix Object::WorldPlace() const {
    Matrix m = LocalPlace();
    for (const Object* o = parent_; o; o = o->parent_) m = o->LocalPlace() * m;
    return m;
}

void Object::SetWorldPosition(Vec2 position, bool jump) {
    if (parent_) {
        position = parent_->WorldPlace().Inverse() * position;
        position -= PlaceMatrix({}).Origin();
    }
    jump ? JumpTo(position) : SetPosition(position);
}

// ---------------------------------------------------------------- layout

Vec2 Object::Size() const {
    if (!parent_ || anchorMin_ == anchorMax_) return size_;
    return size_ + (anchorMax_ - anchorMin_) * parent_->Size();
}

void Object::SetSize(Vec2 size) {
    size_ = size;
    if (parent_) size_ -= (anchorMax_ - anchorMin_) * parent_->Size();
}

Rect Object::LocalRect() const {
    const Vec2 size = Size();
    return {-pivot_.x * size.x, -pivot_.y * size.y, size.x, size.y};
}

Rect Object::WorldRect() const { return WorldPlace().Bounds(LocalRect()); }

void Object::Fill() {
    anchorMin_ = {0, 0};
    anchorMax_ = {1, 1};
    size_ = {};
    JumpTo({});
}

}  // namespace engine

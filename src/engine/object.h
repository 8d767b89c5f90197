#pragma once
// The tree of things that are there: fighters and scenery under the world, views and widgets under the interface. An Object
// is a place with a name; what it looks like and does are its components. Both trees work alike, so a widget can hang over a
// fighter's head and a puppet can stand in a view.
//
// Places: y up, degrees counterclockwise. Under the interface a unit is 1/1080 of the screen's width, in the world it is 100 times
// as long ("3 units a second"). An object has a size, and its pivot is a point of that size (0 to 1); its anchors are points of
// its parent's. `position` is the way from the anchor to the pivot. Objects of the world have no size, so pivot and
// anchors mean nothing there. One that is given a size is a panel: it and all below it are measured and placed as in the interface.
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/geometry.h"
#include "engine/life.h"
#include "engine/task.h"

namespace engine {

class Canvas;
class Game;
class Object;
struct Contact;

// What a component class is called, how it is made and which hooks it overrides.
struct ComponentClass {
    // kPaused stands for Paused(), which is called when a pause of the game begins and when it ends.
    enum Hook : uint32_t { kFrame = 1, kLateFrame = 2, kPhysics = 4, kDraw = 8, kPaused = 16 };
    std::string_view name;
    Component* (*make)();
    const Record* record;  // the fields that the class lists with DESCRIBE
    uint32_t hooks;        // the hooks that the class overrides, as bits of Hook
};

// Behaviour of an object. The hooks are called in this order: Created once all components of the template exist and their
// references are filled; Enabled and Disabled whenever the object appears or goes; Started before the first frame. In the world
// Frame, LateFrame and PhysicsStep come each tick of 0.02 s of game time; in the interface Frame and LateFrame come each
// drawn frame with real time.
class Component : public RefTarget {
public:
    Component() = default;
    virtual ~Component() = default;

    Object& Owner() const { return *_owner; }
    Game& GetGame() const;     // callers include engine/game.h to use the result
    Life& WhileShown() const;  // lasts as long as the object stays switched on
    // Unique among all live components and objects, and at least 1,000,000. A component keeps it while its object rests in a pool.
    int32_t InstanceId() const { return _instanceId; }
    bool IsActive() const;  // whether the component, its object and all objects above are switched on
    bool IsOn() const { return _on; }
    void SwitchOn(bool on);  // switches this component on or off, and leaves the rest of the object as it is
    const ComponentClass& Class() const { return *_class; }

    // The first component of this type on the same object; null when there is none.
    template <class T>
    T* Get() const;

protected:
    virtual void Created() {}
    virtual void Enabled() {}
    virtual void Started() {}
    virtual void Frame(float seconds) {}
    virtual void LateFrame(float seconds) {}
    virtual void PhysicsStep(float seconds) {}
    virtual void Disabled() {}
    virtual void Destroyed() {}
    virtual void Paused(bool paused) {}
    virtual void Draw(Canvas& canvas) {}               // before the children, in the object's own coordinates
    virtual void DrawAfterChildren(Canvas& canvas) {}  // after all children: ends what Draw began
    virtual void Touched(const Contact& contact) {}    // a contact area of the object touches or leaves another: see physics.h

private:
    friend class Object;
    friend class Game;
    friend class Painter;
    friend class Templates;
    friend class Physics;
    friend class Life;
    void EndOwnedLifeObjects();  // calls End() on all Life members of the component
    Object* _owner = nullptr;
    const ComponentClass* _class = nullptr;
    Life* _lives = nullptr;  // the first in the list of the component's Life members
    int32_t _instanceId = 0;
    // _on: the component's own switch. _enabled: whether the component runs now, because its object is active, too.
    bool _on = true, _enabled = false, _started = false, _created = false;
};

// Finds out which hooks a class overrides, so that the others are never called. It cannot see private ones: declare hooks protected.
template <class T>
struct HookFinder : T {
    static constexpr uint32_t Hooks() {  // one bit for each hook that T overrides, such as ComponentClass::kFrame
        return (std::is_same_v<decltype(&HookFinder::Frame), void (Component::*)(float)> ? 0 : ComponentClass::kFrame) |
               (std::is_same_v<decltype(&HookFinder::LateFrame), void (Component::*)(float)> ? 0 : ComponentClass::kLateFrame) |
               (std::is_same_v<decltype(&HookFinder::PhysicsStep), void (Component::*)(float)> ? 0 : ComponentClass::kPhysics) |
               (std::is_same_v<decltype(&HookFinder::Paused), void (Component::*)(bool)> ? 0 : ComponentClass::kPaused) |
               (std::is_same_v<decltype(&HookFinder::Draw), void (Component::*)(Canvas&)> ? 0 : ComponentClass::kDraw);
    }
};

template <class T>
const ComponentClass& ClassOf();

enum class Realm : uint8_t { World, Interface };  // World: the stage that the camera shows; Interface: pages and widgets over it

class Object final : public RefTarget {
public:
    // A new empty object, switched on, at its parent's origin.
    static Object* Make(std::string name, Object* parent);
    // Switches the object off at once and frees it when the present step is over. References read as empty from now on.
    void Destroy();

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    Game& GetGame() const { return *_game; }
    Realm GetRealm() const { return _realm; }  // whether the object belongs to the stage or to the interface
    int32_t InstanceId() const { return _instanceId; }
    const std::string& TemplateKey() const { return _templateKey; }

    // ---- tree
    Object* Parent() const { return _parent; }
    std::span<Object* const> Children() const { return _children; }
    Object* Child(std::string_view name) const;              // a direct child
    Object* Find(std::string_view name);                     // the nearest below, breadth first
    void SetParent(Object* parent, bool keepPlace = false);  // keepPlace: the object stays where it is in the world
    void SetSiblingIndex(int index);
    void SetAsLast() { SetSiblingIndex(INT32_MAX); }
    Object& Root();
    bool IsPartOf(const Object& other) const;  // true for the object itself, too

    // ---- on and off
    void SetActive(bool active);
    bool ActiveSelf() const { return _activeSelf; }  // whether the object itself is switched on, whatever is above
    bool IsActive() const { return _active; }        // whether the object and all above it are switched on
    Life& WhileShown() { return _whileShown; }

    // ---- components
    std::span<const std::unique_ptr<Component>> Components() const { return _components; }
    template <class T>
    T* Add() {
        return static_cast<T*>(Add(ClassOf<T>()));
    }
    Component* Add(const ComponentClass& componentClass);
    template <class T>
    T* Get() const {
        for (const auto& c : _components)
            if (T* t = dynamic_cast<T*>(c.get())) return t;
        return nullptr;
    }
    // The first T on this object or below it, in the order of the tree.
    template <class T>
    T* GetBelow(bool hiddenToo = true) {
        if (!hiddenToo && !_active) return nullptr;
        if (T* t = Get<T>()) return t;
        for (Object* child : _children)
            if (T* t = child->GetBelow<T>(hiddenToo)) return t;
        return nullptr;
    }
    // Adds every T on this object and below it to `found`, in the order of the tree. hiddenToo: also those on objects that are switched off.
    template <class T>
    void GetAllBelow(std::vector<T*>& found, bool hiddenToo = true) {
        if (!hiddenToo && !_active) return;
        for (const auto& c : _components)
            if (T* t = dynamic_cast<T*>(c.get())) found.push_back(t);
        for (Object* child : _children) child->GetAllBelow<T>(found, hiddenToo);
    }
    template <class T>
    T* GetAbove() const {  // the nearest component T on this object or one of its parents
        for (const Object* o = this; o; o = o->_parent)
            if (T* t = o->Get<T>()) return t;
        return nullptr;
    }

    // ---- place
    Vec2 Position() const { return _place.position; }
    float Rotation() const { return _place.rotation; }
    Vec2 Scale() const { return _place.scale; }
    void SetPosition(Vec2 position);  // moves there: drawing blends from the last tick to this one
    void SetRotation(float degrees);
    void SetScale(Vec2 scale);
    void SetScale(float scale) { SetScale({scale, scale}); }
    void JumpTo(Vec2 position);                 // at once: drawing does not blend from the old position
    Matrix LocalPlace() const;                  // in the parent's coordinates
    Matrix DrawnPlace(float blend) const;       // where it is drawn: `blend` of the way from the last tick's place to this one's
    Matrix WorldPlace() const;                  // in the root's coordinates
    Matrix DrawnWorldPlace(float blend) const;  // where it is drawn in the root's coordinates, with `blend` as in DrawnPlace
    Vec2 WorldPosition() const { return WorldPlace().Origin(); }
    void SetWorldPosition(Vec2 position, bool jump = true);  // jump: as JumpTo, so drawing doesn't blend from the old position

    // ---- layout
    Vec2 AnchorMin() const { return _anchorMin; }
    Vec2 AnchorMax() const { return _anchorMax; }
    Vec2 Pivot() const { return _pivot; }
    Vec2 SizeDelta() const { return _size; }  // added to the room between the anchors
    void SetAnchors(Vec2 min, Vec2 max);
    void SetPivot(Vec2 pivot) { _pivot = pivot; }
    void SetSizeDelta(Vec2 size);  // see SizeDelta()
    Vec2 Size() const { return !_parent || _anchorMin == _anchorMax ? _size : StretchedSize(); }
    void SetSize(Vec2 size);             // makes the object this large, whatever its anchors are
    Rect LocalRect() const;              // the object's rectangle, with its pivot at 0, 0
    Rect WorldRect() const;              // the upright rectangle around the object, in the root's coordinates
    void Fill();                         // stretches the object over its parent
    static constexpr float kUnit = 100;  // design units in a unit of the world
    bool IsPanel() const;                // whether the object is in the world and has a size, and no object above it has one

    // ---- how it and all below are drawn and touched
    float alpha = 1;
    Color tint;
    int order = 0;  // drawn above siblings with a lower order; siblings with the same order as they stand in the tree
    bool greyed = false;
    bool interactable = true;  // false: touches do nothing to the buttons in the object and below it
    bool blocksInput = true;   // false: touches pass through the object and its children
    bool survives = false;     // true: Game::LoadScene does not destroy the object

private:
    friend class Game;
    friend class Component;
    friend class Templates;
    Object() = default;
    ~Object();
    void UpdateActive(bool aboveActive);  // sets _active here and below; aboveActive: whether the parent is active
    void UpdateActiveOfChildren();
    void CountLayoutChange();    // adds one to Game::LayoutChanges, which tells others to arrange their widgets again
    void SetRealm(Realm realm);  // makes this object and all below it part of the stage or of the interface
    struct Place {
        Vec2 position, scale{1, 1};
        float rotation = 0;
    };
    void KeepLastPlace();        // copies _place to _lastPlace before the first change in a tick
    Vec2 StretchedSize() const;  // the size that the anchors give the object: it grows with the parent where they lie apart
    Vec2 RelativeToParentPivot(Vec2 position) const;  // converts a position relative to the anchor into one relative to the parent's pivot
    Matrix PlaceMatrix(const Place& place) const;     // leads from the object's own space to its parent's, as if the object lay at `place`

    Game* _game = nullptr;
    const void* _blueprint = nullptr;  // the part of a template that the object was made from
    Object* _parent = nullptr;
    std::vector<Object*> _children;
    std::vector<std::unique_ptr<Component>> _components;
    std::string _name, _templateKey;  // _templateKey: the template that the object was made from; empty if it is only a part of one
    Place _place, _lastPlace;         // now, and before the object moved in tick _movedTick
    int64_t _movedTick = -1;
    Vec2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f}, _size;
    Life _whileShown{nullptr};  // ends when the object is switched off, and begins anew when it is switched on
    int32_t _instanceId = 0;
    Realm _realm = Realm::World;
    // _activeSelf: whether the object itself is switched on; _active: whether it and all objects above it are.
    bool _activeSelf = true, _active = false, _destroyed = false, _isBeingBuilt = false;
};

inline Life& Component::WhileShown() const { return _owner->WhileShown(); }
inline bool Component::IsActive() const { return _on && _owner->IsActive(); }

template <class T>
T* Component::Get() const {
    return _owner->Get<T>();
}

template <class T>
const ComponentClass& ClassOf() {
    static const std::string name = [] {
        const std::string_view full = TypeName<T>();
        return std::string(full.substr(full.rfind('.') + 1));
    }();
    static const ComponentClass c{name, []() -> Component* { return new T(); },
        [] {
            if constexpr (detail::Described<T>) return &T::Describe();
            else return static_cast<const Record*>(nullptr);
        }(),
        HookFinder<T>::Hooks()};
    return c;
}

template <class T>
const ReferenceOps Ref<T>::kReference = [] {
    ReferenceOps ops{nullptr, nullptr, &TypeName<T>};
    if constexpr (std::is_same_v<T, Object>) {
        ops.assignObject = [](void* field, Object& candidate) {
            *static_cast<Ref<T>*>(field) = &candidate;
            return true;
        };
    } else {
        ops.assign = [](void* field, Component* candidate) {
            T* target = dynamic_cast<T*>(candidate);
            if (target) *static_cast<Ref<T>*>(field) = target;
            return target != nullptr;
        };
    }
    return ops;
}();

}  // namespace engine

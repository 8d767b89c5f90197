#pragma once
// Contact areas: boxes and circles of the world that report what enters, stays and leaves, always in the same order, and only after
// everything has moved. An area that is switched on reports what is already inside.
#include "engine/object.h"

namespace engine {

class ContactArea;

struct Contact {
    enum class Kind : uint8_t { Enter, Stay, Exit };
    Kind kind;
    ContactArea* mine;   // the area of the object that is told of the contact
    ContactArea* other;  // still there, but maybe already switched off
};

// An area that reports contacts with other areas, in units of the world. Two areas meet when each one's layer is in the other's mask.
// Touched is then called for all components of both objects.
class ContactArea : public Component {
public:
    Vec2 offset;
    Vec2 size{1, 1};                   // width and height; only used while `radius` is 0
    float radius = 0;                  // above 0: a circle
    int32_t layer = 1;                 // a bit mask in which only the bit of the area's own layer is set
    int32_t mask = -1;                 // the layers whose areas this one can meet; -1: all
    bool reportsStayContacts = false;  // Touched is called with Kind::Stay, too: in each step while a contact lasts
    Rect WorldBounds() const;
    DESCRIBE(ContactArea, offset, size, radius, layer, mask, reportsStayContacts)

protected:
    void Enabled() override;
    void Disabled() override;
};

// Moves its object each physics step.
class Body : public Component {
public:
    Vec2 velocity;       // units a second
    float gravity = 0;   // pulls down, units a second squared
    bool still = false;  // does not move
    DESCRIBE(Body, velocity, gravity, still)

protected:
    void Enabled() override;
    void Disabled() override;
};

// Moves all Bodies, then reports the contacts of all ContactAreas.
class Physics {
public:
    Physics();
    ~Physics();
    void Step(float seconds);

private:
    friend class ContactArea;
    friend class Body;
    struct Data;
    std::unique_ptr<Data> _data;
};

}  // namespace engine

#pragma once
#include "engine/widgets.h"

// Makes a card as large as the list in it: the only thing there is stands large in the middle, few stand in one row, and what the
// screen has no room for scrolls from the top. Once it is open it grows, but never shrinks: buttons don't move away from a finger.
class FitsList : public engine::Component {
public:
    engine::Ref<engine::ScrollView> list;  // sets the card's size; its content needs a Layout, and it must resize with the card
    std::vector<float> larger;             // scale of the list's content with one thing in it, with two, with three…; 1 with more
    float leastWidth = 0;  // the card shrinks to the width of a grid with few things, but not below this; 0: it never shrinks
    float least = 0;       // how high the list stays when little is in it
    float most = 0;        // how high the card may become; 0: as high as the screen allows
    float around = 300;    // height of the screen that stays free above and below the card, together
    DESCRIBE(FitsList, list, (larger, Optional), leastWidth, least, most, around)

protected:
    void Created() override;
    void LateFrame(float seconds) override;

private:
    // What the card's size depends on: when one of these changes, it is fitted again.
    struct Sizes {
        size_t count = 0;               // of things in the list
        float height = -1, screen = 0;  // height of the list's content, and of the screen
        bool operator==(const Sizes&) const = default;
    };
    Sizes Measure() const;               // the present sizes of the list and of the screen
    void Fit(const Sizes& now);          // sets the size of the card so that the list fits
    engine::Vec2 _templateSize, _edges;  // size of the card in its template, and how much larger that is than the list
    Sizes _lastSizes;                    // those to which the card was last fitted
    float _age = 0;                      // seconds since the card opened: at first its list is still being filled
};

// Enlarges a row of things, such as rewards, while it contains only one. May also show one object behind a single thing, and another behind
// several.
class ShinesAlone : public engine::Component {
public:
    engine::Ref<engine::Object> line;             // the row of things that is scaled: each visible child is one thing
    float larger = 1;                             // by how much `line`, a row of things, is scaled up while only one is in it
    engine::Ref<engine::Object> alone, together;  // shown behind the row of things: `alone` while only one is in it, otherwise `together`
    DESCRIBE(ShinesAlone, line, larger, (alone, Optional), (together, Optional))

protected:
    void LateFrame(float seconds) override;

private:
    float _usualScale = 0;  // the scale of `line` while it contains several things
};

// Shows `what` only while its own object is at least `height` high, which depends on the window.
class OnlyWithRoom : public engine::Component {
public:
    float height = 0;
    engine::Ref<engine::Object> what;  // shown only while there is room for it
    DESCRIBE(OnlyWithRoom, height, what)

protected:
    void Enabled() override { LateFrame(0); }
    void LateFrame(float) override { what->SetActive(Owner().Size().y >= height); }
};

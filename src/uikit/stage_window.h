#pragma once
#include "foundation/ui/navigator.h"

class PageRoom;

// Divides the screen between the stage and what lies below it: half and half, or a third for the stage while a page is open. The camera
// then zooms out, so that all fighters stay in sight. Only this class knows where the line between the two runs; widgets on the stage
// follow it as OnStage or StageSign. They do so in LateFrame, so that a page opened in the same frame gets its room at once.
class StageWindow : public engine::Component {
public:
    float fullHeight = 1920, shortHeight = 1440;  // heights of a full and of a short screen
    float zoom = 1, shortZoom = 0.8f;             // the camera's zoom on a full and on a short screen
    float hero = 0.28f;                           // how far from the left the hero stands, as a share of the width
    float ground = 185, shortGround = 140;        // how far above the middle of a full and of a short screen the fighters stand
    float signs = 350, shortSigns = 300;          // how far down from the upper edge signs hang, on a full and on a short screen
    float sides = 110;                            // the width that buttons and counters take at each side edge, in units
    Ref<SheetContainer> pages;                    // the container of the pages; none on a screen without pages
    // The sizes from backHeightShare to skills apply while a page is open.
    float backHeightShare = 0.3334f, backMinHeight = 540;  // the stage's least height: as a share of the screen's, and in units
    float backCurtainAndSigns = 236;                       // how much of the stage's height the curtain and the signs take
    float backSigns = 270;                                 // how far down from the upper edge the StageSigns reach
    float backFighterHeight = 440;  // height of the tallest fighter and the ground before him; with less room the camera zooms out
    float backFoeDistance = 8,      // how far ahead of the hero foes appear
        curtain = 60;               // the width of the curtain from behind which the foes come
    float backGround = 100;         // how far above the row of skill sockets the fighters stand, in units of the stage
    float skills = 92;              // height of the skills' sockets; a page that shows the sockets itself gets this height from the stage
    float moveSeconds = 0.25f;      // in which the camera moves when a page opens or closes
    DESCRIBE(StageWindow, fullHeight, shortHeight, zoom, shortZoom, hero, ground, shortGround, signs, shortSigns, sides, (pages, Optional),
        backHeightShare, backMinHeight, backCurtainAndSigns, backSigns, backFighterHeight, backFoeDistance, curtain, backGround, skills,
        moveSeconds)

    static StageWindow* Of(engine::Game& game);  // the StageWindow of the fight on the screen; null before the first fight
    float HeightShare() const;                   // 0 on a screen that is shortHeight high or less, 1 from fullHeight on
    bool HasOpenPage() const;                    // whether a page is open
    bool ShowsSkillSockets() const;              // whether the skills' sockets are below the fighters, and not on the page
    float LowerEdge() const;                     // the stage's lower edge, as a share of the screen's height
    engine::Rect FreeArea() const;               // the part of the screen in which nothing stands but the fight

protected:
    void Enabled() override;
    void Disabled() override;
    void LateFrame(float seconds) override;

private:
    const PageRoom* Page() const;  // the PageRoom of the open page; none when it has none
    float HeightWithPage() const;  // of the stage with the skills' sockets, while a page is open
    struct View {
        float zoom = 1;
        engine::Vec2 anchor;
        bool operator==(const View&) const = default;
    };
    View WantedView() const;  // the camera's zoom and anchor for the present screen and page
    View _from, _to, _current;
    float _moveProgress = 1;  // how far the view has moved from _from (0) to _to (1)
};

// Put on a page of the bottom bar that needs more or less room than usual.
class PageRoom : public engine::Component {
public:
    float most = 0;        // the page's greatest height: on a tall screen the stage keeps the rest. 0: no limit
    bool sockets = false;  // the page shows the skills' sockets itself: those below the fighters are hidden, and go on casting
    DESCRIBE(PageRoom, most, sockets)
};

// Keeps the lower edge of its object at that of the stage. While a page is open, the stage ends where the page begins.
class OnStage : public engine::Component {
public:
    Ref<Object> skills;  // the skills' sockets below the fighters: hidden while the open page shows sockets itself
    DESCRIBE(OnStage, (skills, Optional))

protected:
    void Enabled() override { LateFrame(0); }
    void LateFrame(float seconds) override;
};

// A sign or counter on the stage. Its template gives its place on a full screen with no page open, the fields below give the others.
class StageSign : public engine::Component {
public:
    engine::Vec2 shortMove;  // how far the sign moves on a short screen, from its place on a full one
    float shortScale = 1;    // the sign's scale on a short screen
    engine::Vec2 back;       // the sign's place while a page is open
    float backScale = 1;     // the sign's scale while a page is open
    bool backAtTop = false;  // whether the sign's place while a page is open counts from the stage's upper edge
    DESCRIBE(StageSign, shortMove, shortScale, back, backScale, backAtTop)

protected:
    void Created() override { _place = Owner().Position(), _anchor = Owner().AnchorMin(); }
    void Enabled() override { LateFrame(0); }
    void LateFrame(float seconds) override;

private:
    engine::Vec2 _place, _anchor;             // the sign's position and anchor in its template
    std::pair<float, bool> _seen{-1, false};  // StageWindow's HeightShare() and HasOpenPage() when the sign was last put into its place
};

#pragma once
#include "engine/particles.h"
#include "engine/tween.h"
#include "engine/widgets.h"

class CharacterBridge;

// The hat of a foe, and what tells a boss from others of his kind: he wears a crown, his steps shake the stage, and his health bar is at his
// feet, unless the screen shows a large one. The others wear the hat of the campaign's difficulty, if it has one.
class BossMark : public engine::Component {
public:
    std::string bone = "head";      // the crown moves with this bone; without such a bone, with the whole figure
    engine::Vec2 crownAt{0, 1.3f};  // the crown's place on the figure as it stands at rest
    float larger = 1.2f;            // how many times as large a boss is as others of his kind
    float hatSize = 0.8f;           // how large other hats are, compared with the crown
    float step = 0.8f;              // length of a boss's step, in units of the world
    float shake = 9;                // how far a boss's step shakes the stage, in design units
    int32_t puffs = 7;              // particles of dust at each step
    engine::Vec2 barAt{0, -0.22f};  // where a boss's health bar is, relative to his feet
    engine::Ref<engine::Image> crown;
    engine::Ref<engine::Object> healthBar;
    engine::Ref<engine::Particles> dust;
    engine::Ref<engine::PuppetView> spine;
    DESCRIBE(BossMark, bone, crownAt, larger, hatSize, step, shake, puffs, barAt, crown, healthBar, dust, spine)
    void PutOnHat(bool isBoss);  // gives a boss the crown, and other foes the hat of the stage's difficulty if it has one

protected:
    void Created() override;
    void Frame(float seconds) override;

private:
    void StompGround();                             // shows and sounds a heavy step: dust, a thud and a shaking camera; hurts nobody
    void DropHat();                                 // lets the crown or hat roll off the head of a dying foe
    const engine::Sprite* HatOfDifficulty() const;  // the hat of ordinary foes on this stage; null: they wear none
    const CharacterBridge* _character = nullptr;
    std::string _crownSprite;
    bool _isBoss = false, _hasCrown = false;  // _hasCrown: whether a crown or hat is on the head
    // The hat, relative to the bone that carries it; the health bar of a foe without a hat.
    engine::Vec2 _hatPositionOnBone, _usualBarPosition;
    float _lastX = 0, _walked = 0;  // _walked: the distance since the boss last stomped
    engine::Tween _hatFall;
};

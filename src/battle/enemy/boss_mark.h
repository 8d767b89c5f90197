#pragma once
// What tells a boss from others of his kind: a crown that goes along with his head, and steps under which the boards shake. His health
// stands at his feet, unless the view around the stage shows it.
#include "engine/particles.h"
#include "engine/tween.h"
#include "engine/widgets.h"

class CharacterBridge;

class BossMark : public engine::Component {
public:
    std::string bone = "head";      // wears the crown. Who has no such bone wears it on the whole figure
    engine::Vec2 crownAt{0, 1.3f};  // on the figure as it stands at rest
    float larger = 1.45f;           // than others of his kind
    float step = 0.8f;              // how far one goes, in units of the world
    float shake = 9;                // of the stage, in design units
    int32_t puffs = 7;
    engine::Vec2 barAt{0, -0.22f};  // on the ground
    engine::Ref<engine::Object> crown, healthBar;
    engine::Ref<engine::Particles> dust;
    engine::Ref<engine::PuppetView> spine;
    DESCRIBE(BossMark, bone, crownAt, larger, step, shake, puffs, barAt, crown, healthBar, dust, spine)
    void Wear(bool isBoss);

protected:
    void Created() override;
    void Frame(float seconds) override;

private:
    void Step();
    void LoseCrown();
    const CharacterBridge* _character = nullptr;
    bool _isBoss = false, _hasCrown = false, _isFresh = false;
    engine::Vec2 _boneAt, _usualBarAt;
    float _x = 0, _walked = 0;
    engine::Tween _fall;
};

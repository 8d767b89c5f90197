#pragma once
// What the stage shows beside the fighters: scenery, health bars, numbers that jump out.
#include "battle/character/character_bridge.h"
#include "economy/big_number.h"
#include "engine/camera.h"
#include "engine/random.h"
#include "engine/widgets.h"

// The mode's scenery, endless to both sides.
class BackgroundLoop : public engine::Backdrop {
public:
    void LoadBackground(std::string_view key) { Show(key); }
    void LoadBackgroundRepeat() { Show(std::string(background)); }  // shows the present scenery anew
    DESCRIBE(BackgroundLoop)
};

// Keeps its object at the camera's x. Its y does not change.
class BackgroundStatic : public engine::Component {
public:
    DESCRIBE(BackgroundStatic)

protected:
    void LateFrame(float seconds) override;
};

// Sent with character_health_change.
struct HealthBarChangeMessage {
    int32_t InstanceId = 0;
    float CurrentHealthPercent = 0;       // 0 to 1
    std::string CurrentHealthValueValue;  // the health as a text for players
};

// The health bar over a fighter's head. Health that was just lost stays visible for a moment. Over a fighter who is so tall that the HUD
// above the stage would hide the bar, it is drawn lower.
class UiHealthBar : public engine::Component {
public:
    bool alwaysShow = false;  // false: the bar appears with the first loss of health
    Ref<Object> container;
    Ref<Object> health, fakeHealth;  // the bars of the present health and of what was just lost; their width is scaled
    DESCRIBE(UiHealthBar, alwaysShow, container, health, fakeHealth)

protected:
    void Created() override;
    void Enabled() override;
    void Draw(engine::Canvas& canvas) override;

private:
    void OnHealthChange(const HealthBarChangeMessage& message);
    Vec2 _defaultScale;
    int32_t _characterInstanceId = 0;
    float _currentPercent = 1;
    engine::Tween _sequence;  // shrinks fakeHealth to the new health after a hit
};

// The number that shows the damage of a hit. Most are light: small, fanned out behind the foe and soon gone. A critical hit of the hero's is
// large and stands above the foe; the next one makes it as small as the others. Damage to the hero drifts away below him. No number covers
// the hero's health bar or the HUD above the stage.
class TextHpInGame : public engine::Component {
public:
    Ref<engine::Text> healthTxt;                              // the damage
    Ref<Object> criticalObj;                                  // shown with a critical hit on a foe
    Vec2 targetScale{0.75f, 0.75f};                           // the scale of a full-grown number, before the factors below
    float lightScale = 1, criticalScale = 1, takenScale = 1;  // factors on targetScale: for small numbers, critical hits, hits on the hero
    // The colours of usual and of critical hits on foes, and of damage to the hero.
    engine::Color normalColor, criticalColor, takenColor;
    Vec2 field{1, 0.5f};  // width and height that each small number keeps free of other numbers, in units of the world
    Vec2 fan{1, 0};       // the point around which small numbers fan out, relative to where the hit landed
    Vec2 above{0, 0.5f};  // the place of a large number (a critical hit's), relative to where the hit landed
    float heroKeeps = 1;  // numbers stay this far ahead of the hero, so that they don't hide his health
    Vec2 drift{-1, -1};   // how far the number for damage to the hero moves while it fades, in units of the world
    Vec2 seconds{1, 1};   // how long a small number is shown (x), and one of a critical hit or of damage to the hero (y)
    DESCRIBE(TextHpInGame, healthTxt, criticalObj, targetScale, lightScale, criticalScale, takenScale, normalColor, criticalColor,
        takenColor, field, fan, above, heroKeeps, drift, seconds)
    // isAside: the damage was done by a pet or a skill. isTaken: the hero was hit.
    void InitData(const BigNumber& amount, bool isCritical, bool isAside = false, bool isTaken = false);

protected:
    void Disabled() override;

private:
    engine::Rect FreeArea() const;
    void FanOut(Vec2 blow);           // shows a small number where it covers no other one
    void ShowLargeNumber(Vec2 blow);  // blow: the place of the hit
    void FadeOut(float lasts);
    engine::Random _random{1};  // only for animations, so that they don't change the random numbers of the fight
};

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
    void LoadBackgroundRepeat() { Show(std::string(background)); }  // from the beginning
    DESCRIBE(BackgroundLoop)
};

// Goes along with the camera, sideways only.
class BackgroundStatic : public engine::Component {
public:
    DESCRIBE(BackgroundStatic)

protected:
    void LateFrame(float seconds) override;
};

// Sent with character_health_change.
struct HealthBarChangeMessage {
    int32_t InstanceId = 0;
    float CurrentHealthPercent = 0;  // 0 to 1
    std::string CurrentHealthValueValue;
};

// The bar over a fighter's head. What was lost shows for a moment.
class UiHealthBar : public engine::Component {
public:
    bool alwaysShow = false;
    Ref<Object> container;
    Ref<Object> health, fakeHealth;  // scaled sideways
    DESCRIBE(UiHealthBar, alwaysShow, container, health, fakeHealth)

protected:
    void Created() override;
    void Enabled() override;

private:
    void OnHealthChange(const HealthBarChangeMessage& message);
    Vec2 _defaultScale;
    int32_t _characterInstanceId = 0;
    float _currentPercent = 1;
    engine::Tween _sequence;
};

// A number that jumps off whoever was hit. What the hero deals spreads over free fields of the stage, so that each can be read however
// fast he strikes; what he takes is smaller and drifts away below him.
class TextHpInGame : public engine::Component {
public:
    Ref<engine::Text> healthTxt;
    Ref<Object> criticalObj;
    Vec2 targetScale{0.75f, 0.75f};
    float criticalScale = 1, takenScale = 1, asideScale = 1;  // how much larger or smaller those are; aside: of pets and skills
    engine::Color normalColor, criticalColor, takenColor;
    Vec2 field{1, 0.5f};  // the room of one number, in units of the world
    float edges = 0;      // how far from both sides of the picture its middle stays: there are buttons
    Vec2 drift{-1, -1};   // of what the hero takes
    Vec2 seconds{1, 1};   // how long one is seen: with few others, and in a hail of blows
    int32_t hail = 20;    // so many others
    DESCRIBE(TextHpInGame, healthTxt, criticalObj, targetScale, criticalScale, takenScale, asideScale, normalColor, criticalColor,
        takenColor, field, edges, drift, seconds, hail)
    void InitData(const BigNumber& amount, bool isCritical, bool isAside = false, bool isTaken = false);
    static bool IsRoomForAside();  // of many small ones at once nobody reads any, and they would hide the fight

protected:
    void Disabled() override;

private:
    bool _isAside = false;
    engine::Random _chance{1};  // its own: a fight is the same however its numbers fly
};

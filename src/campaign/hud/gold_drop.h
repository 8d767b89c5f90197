#pragma once
#include "campaign/campaign_messages.h"
#include "economy/big_number.h"
#include "foundation/ui/ui_service.h"

// A coin on its way from a fallen foe to the player's purse. It is worth something once it lands.
class GoldDropFly : public engine::Component {
public:
    void InitData(const BigNumber& goldEarn, engine::Vec2 firstTarget, engine::Vec2 targetPosition);  // both relative to its parent
    void OnFinish();                  // lands at once; nothing when it is not flying
    std::function<void()> onArrival;  // only runs when it has flown all the way
    Ref<Object> look;
    DESCRIBE(GoldDropFly, look)

protected:
    void Created() override;

private:
    void Toss(float seconds);
    BigNumber goldContain;
    bool _flying = false;
    engine::Tween _flight;
};

// The gold of the fallen: a few coins that jump out and fly to the counter. Each is worth its share once it lands. When the game
// is paused or closed, those in the air land at once.
class UIActivityGoldDrop : public Activity {
public:
    Task<> Initialize(Args args) override;
    void HandleOnGoldDrop(const GoldDropMessage& message) { InitData(message.goldEarn, message.startPos); }
    void InitData(const BigNumber& goldEarn, engine::Vec2 startPos);  // in the world
    void LandAll();

    Ref<GoldDropFly> goldDrop;  // the coin that others are copies of
    DESCRIBE(UIActivityGoldDrop, goldDrop)

protected:
    void Paused(bool paused) override;
    void Disabled() override { LandAll(); }

private:
    GoldDropFly* GetElement();
    std::vector<Ref<GoldDropFly>> _allDrops;
};

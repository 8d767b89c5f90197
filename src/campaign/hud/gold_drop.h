#pragma once
#include "campaign/campaign_messages.h"
#include "economy/big_number.h"
#include "foundation/ui/ui_service.h"

// A coin that flies from a defeated foe to the gold counter. When it lands, its gold is credited to the player.
class GoldDropFly : public engine::Component {
public:
    // Lets the coin fly to `firstTarget`, then to `targetPosition`. Both are relative to the parent of the coin's object.
    void InitData(const BigNumber& goldEarn, engine::Vec2 firstTarget, engine::Vec2 targetPosition);
    void OnFinish();                  // lets the coin land at once; does nothing if it is not flying
    std::function<void()> onArrival;  // called when the coin has flown all the way; not when OnFinish lets it land early
    Ref<Object> look;                 // the coin's picture, which turns over in the air
    DESCRIBE(GoldDropFly, look)

protected:
    void Created() override;

private:
    void Toss(float seconds);  // lets the picture rise, turn over and fall within this time
    BigNumber goldContain;
    bool _flying = false;
    engine::Tween _flight;
};

// Shows the gold of a defeated foe as a few coins that jump out and fly to the gold counter. Each coin credits its share when it lands. When
// the game is paused or closed, all coins in the air land at once.
class UIActivityGoldDrop : public Activity {
public:
    Task<> Initialize(Args args) override;
    void HandleOnGoldDrop(const GoldDropMessage& message) { InitData(message.goldEarn, message.startPos); }
    void InitData(const BigNumber& goldEarn, engine::Vec2 startPos);  // startPos: a point in the world, not on the screen
    void LandAllCoins();  // gives the player the gold of all coins that still fly, and hides them

    Ref<GoldDropFly> goldDrop;  // the coin that others are copies of
    DESCRIBE(UIActivityGoldDrop, goldDrop)

protected:
    void Paused(bool paused) override;
    void Disabled() override { LandAllCoins(); }

private:
    GoldDropFly* GetElement();  // returns a coin that is not flying, or a new one
    std::vector<Ref<GoldDropFly>> _allDrops;
};

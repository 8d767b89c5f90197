#pragma once
#include "battle/character/battle_widgets.h"
#include "campaign/campaign_messages.h"
#include "foundation/ui/ui_service.h"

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

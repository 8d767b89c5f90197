#pragma once
// Announcements over the fight: the boss appears, the stage is won, the hero is defeated.
#include "foundation/ui/ui_service.h"

// Hero and boss face each other while the boss gets ready. Arguments: the hero's id and the boss's kind.
class ActivityBossFight : public Activity {
public:
    Task<> Initialize(Args args) override;

    Ref<engine::PuppetView> playerSpine, bossSpine;
    Ref<Text> bossName;
    float lasts = 1.9f, bossAttackAfter = 0.5f, heroAttackAfter = 0.95f;  // in seconds
    DESCRIBE(ActivityBossFight, playerSpine, bossSpine, bossName, lasts, bossAttackAfter, heroAttackAfter)

private:
    Task<> HideSoon();
};

// Base of the announcements of a victory and of a defeat. They close by themselves.
class ActivityCampaignResult : public Activity {
public:
    void Created() override;
    void DidShow(Args args) override;
    float lasts = 1;  // in seconds
    DESCRIBE(ActivityCampaignResult, lasts)

private:
    Task<> HideSoon();
};
class ActivityCampaignWin : public ActivityCampaignResult {
public:
    DESCRIBE(ActivityCampaignWin)
};
// Announces that the hero was defeated. ActivityCampaignLose may open after it.
class ActivityCampaignDefeated : public ActivityCampaignResult {
public:
    DESCRIBE(ActivityCampaignDefeated)
};

// A card that opens now and then after a defeat and leads to what would make the hero stronger. It doesn't interrupt a player who is tapping
// to raise his hero: taps go through the card until his finger has rested for a moment. If he taps on, the card closes by itself.
class ActivityCampaignLose : public Activity {
public:
    Task<> Initialize(Args args) override;

    Ref<Button> redirectEnhanceBtn, redirectHealthBtn, redirectRecoveryBtn, redirectShopSummonBtn, redirectRelicBtn, redirectDungeonBtn,
        closeBtn;
    DESCRIBE(ActivityCampaignLose, redirectEnhanceBtn, redirectHealthBtn, redirectRecoveryBtn, redirectShopSummonBtn, redirectRelicBtn,
        redirectDungeonBtn, closeBtn)

protected:
    void Created() override;

private:
    Task<> AcceptTapsOnceTappingStops();
    Task<> CloseOnceRead();
    void Close();
    double _shownAt = 0;  // Game::UnscaledNow when the card was opened
};

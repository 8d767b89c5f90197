#pragma once
#include "campaign/campaign_service.h"
#include "social/leaderboard/leaderboard_service.h"
#include "uikit/buttons.h"
#include "uikit/reused_items.h"
#include "uikit/rewards.h"

// A row of the ranking. Players have typed their names themselves: the templates show them without markup.
class LeaderboardItemUI : public engine::Component {
public:
    void SetData(int index, const LeaderboardPlayerData& row);  // index -1: the player is not on the ranking
    Ref<Image> holder, difficulty;                              // holder: the badge that shows the place
    Ref<Text> rankTxt, levelTxt, nameTxt, powerTxt, stageTxt;
    DESCRIBE(LeaderboardItemUI, holder, difficulty, rankTxt, levelTxt, nameTxt, powerTxt, stageTxt)
};

class LeaderboardTopPlayerUI : public engine::Component {
public:
    void SetData(int index, const LeaderboardPlayerData* row);  // null: nobody has this place
    Ref<Object> activeObjects;                                  // shown if somebody has this place
    Ref<Image> holder;
    Ref<Text> levelTxt, nameTxt, powerTxt;
    Ref<engine::PuppetView> hero;
    DESCRIBE(LeaderboardTopPlayerUI, activeObjects, holder, levelTxt, nameTxt, powerTxt, hero)
};

// The button that pays the reward for a difficulty of the campaign once the player has reached its first stage.
class LeaderboardRewardUI : public engine::Component {
public:
    void Initialize(int difficulty, CampaignRewardState state, std::function<void(int, CampaignRewardState)> callback);
    Ref<BaseButtonUI> button;
    Ref<Object> lockObj;
    DESCRIBE(LeaderboardRewardUI, button, lockObj)
};

class ModalLeaderboard : public Modal {
public:
    Task<> Initialize(Args args) override;
    void DidPushEnter(Args args) override;

    Ref<engine::RecycledList> list;
    std::vector<Ref<LeaderboardTopPlayerUI>> podium;
    Ref<LeaderboardItemUI> ownRow;
    Ref<Text> emptyObj;                         // says why the page is empty
    Ref<Object> loadingObj, descriptionBiding;  // descriptionBiding: asks a guest to connect an account
    Ref<LeaderboardRewardUI> reward;
    Ref<BaseButtonUI> cheatBtn;
    DESCRIBE(ModalLeaderboard, list, podium, ownRow, emptyObj, loadingObj, descriptionBiding, reward, cheatBtn)

protected:
    void Created() override;

private:
    void LoadPlayers(bool ignoreBinding);  // ignoreBinding: lists the player even without an account or a purchase
    void ShowData(const LeaderboardCollection& collection);
    void SetRewardState();  // shows on the reward's button whether the reward is locked, can be claimed or has been claimed
    void OnClickedReward(int difficulty, CampaignRewardState state);  // claims the reward or, while it is locked, shows what it holds
    std::vector<LeaderboardPlayerData> _topPlayers;
};

// What ModalLeaderboardPreviewRewards shows: a difficulty of the campaign, and the rewards for reaching it.
struct LeaderboardPreviewRewardsData {
    int difficulty = 0;
    std::vector<ResourceItem> rewards;
};

// Shows the reward for a difficulty that the player has not reached yet.
class ModalLeaderboardPreviewRewards : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<ModuleShowItemRewards> rewards;
    Ref<Text> description;
    Ref<BaseButtonUI> okBtn;
    DESCRIBE(ModalLeaderboardPreviewRewards, rewards, description, okBtn)
};

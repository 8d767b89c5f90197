#pragma once
#include "events/giant/event_angry_giant_service.h"
#include "uikit/buttons.h"
#include "uikit/countdown.h"
#include "uikit/reused_items.h"
#include "uikit/rewards.h"
#include "uikit/tutorial_hand.h"

// Shows a place of the league: a picture of its own for the first three, a plate with the number for all others.
struct LeaguePlaceSign {
    static void Show(Image& picture, Text& number, int place);
};

// A line of the league's table: the player or a rival, his trophies, and whether his place leads to another rank.
class UIEventAngryGiantRankElement : public engine::Component {
public:
    Ref<Object> isPlayerIcon, promoteIcon, demoteIcon, maintainIcon;
    Ref<Image> face, rankIcon, rankTypeIcon, rewardChestIcon;  // rankIcon: the place; rankTypeIcon: the rank to which it leads
    Ref<Text> rankTxt, nameTxt, trophyTxt;
    Ref<Button> rewardChestBtn;
    std::vector<std::string> rewardChestSprites;  // pictures of the chests for the first places, the best first
    std::vector<std::string> faces;               // portraits of the rivals
    DESCRIBE(UIEventAngryGiantRankElement, isPlayerIcon, promoteIcon, demoteIcon, maintainIcon, face, rankIcon, rankTypeIcon,
        rewardChestIcon, rankTxt, nameTxt, trophyTxt, rewardChestBtn, rewardChestSprites, faces)
    void InitData(const EventAngryGiant::PlayerEventAngryGiantBot& entry, EventAngryGiantService::Rank rank, size_t faceIndex);
};

// The page of the league: the table of the season, and the buttons that start a fight.
class ModalEventAngryGiantMain : public Modal {
public:
    Ref<Text> titleLevelTxt, rankTxt;  // titleLevelTxt: the event's name and the level of its fights
    Ref<Image> rankIcon;
    Ref<TimeRemainUI> timeToEndSeason, timeRefreshDay;
    Ref<SpentButtonUI> enterBattleBtn;
    Ref<AdsButtonUI> enterBattleByAdBtn;
    Ref<Button> shopBtn, closeBtn, infoBtn;
    Ref<Object> shopIcon;
    Ref<UIEventAngryGiantRankElement> rankElementSample;  // copied for each line of the table
    Ref<ScrollView> rankParent;
    Ref<TutorialHand> handTutorial;
    DESCRIBE(ModalEventAngryGiantMain, titleLevelTxt, rankTxt, rankIcon, timeToEndSeason, timeRefreshDay, enterBattleBtn,
        enterBattleByAdBtn, shopBtn, closeBtn, infoBtn, shopIcon, rankElementSample, rankParent, handTutorial)

    Task<> Initialize(Args args) override;
    void ShowTutorialHandBattle();
    void ShowTutorialHandShop() { handTutorial->PointAt(*shopIcon, TutorialHandDirection::right_up); }
    void HideTutorialHand() { handTutorial->Hide(); }

private:
    void Load();
    void LoadRanking();  // fills the list of the league's players
    void LoadButtons();
    void ShowRemainingTimes();
    void EnterBattle();
    void EnterBattleByAd();
    ReusedItems<UIEventAngryGiantRankElement> _rankElements;
    Ref<UIEventAngryGiantRankElement> _playerRow;  // the player's row
};

// Shows the result of a season. Closing it opens the league's page with the new one.
class ModalEventAngryGiantEndSeason : public Modal {
public:
    Ref<Text> rankNumberTxt, oldRankTxt, newRankTxt;  // rankNumberTxt: the player's place in the season's table
    Ref<Image> rankIcon, oldRankIcon, newRankIcon;
    Ref<ModuleShowItemRewards> moduleShowRewards;
    Ref<Object> _emptyObj;  // shown when the player gets no reward for the season
    Ref<Button> closeBtn;
    DESCRIBE(ModalEventAngryGiantEndSeason, rankNumberTxt, oldRankTxt, newRankTxt, rankIcon, oldRankIcon, newRankIcon, moduleShowRewards,
        _emptyObj, closeBtn)
    Task<> Initialize(Args args) override;
};

// Shows the trophies and rewards of a fight.
class ModalEventAngryGiantReward : public Modal {
public:
    Ref<Text> trophyRewardValueTxt;
    Ref<ModuleShowItemRewards> showRewards;
    Ref<Button> closeBtn;
    DESCRIBE(ModalEventAngryGiantReward, trophyRewardValueTxt, showRewards, closeBtn)
    Task<> Initialize(Args args) override;
};

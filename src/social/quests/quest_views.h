#pragma once
// The views of the quests: the page of the daily quests, and the slip over the stage that shows the current main quest.
#include "social/quests/quest_service.h"
#include "uikit/bonus_bar.h"
#include "uikit/buttons.h"
#include "uikit/countdown.h"
#include "uikit/progress.h"
#include "uikit/reused_items.h"
#include "uikit/rewards.h"
#include "uikit/tutorial_hand.h"

// One quest of a list. It redraws itself when the quest makes progress.
class QuestItemViewUI : public engine::Component {
public:
    struct Data {
        int questId = 0;
        std::function<const PlayerQuestBase*()> quest;  // returns null once the quest's day is over
        bool isQuestAd = false;                         // whether the reward is claimed by watching an ad
        std::vector<ResourceItem> rewards;
        std::function<void(int questId)> claim, go;  // `go` opens the view in which the quest is done; none: there is no button for it
    };
    std::vector<std::string> _holderSprites;  // for a quest that is open, can be claimed, or has been claimed
    Ref<Image> _holderImage;                  // the row's background, which shows whether the quest is open, done or claimed
    Ref<Text> _description;
    Ref<QuestProcessUI> _processUI;
    std::vector<Ref<ModuleUiItemReward>> _rewardUIs;
    Ref<BaseButtonUI> _questButton, _adBtn, _directBtn;  // claim the reward, claim it after an ad, open the quest's view
    Ref<Object> _completedObj, noti;                     // _completedObj: shown once the reward has been claimed
    DESCRIBE(QuestItemViewUI, _holderSprites, _holderImage, _description, _processUI, _rewardUIs, _questButton, _adBtn,
        (_directBtn, Optional), _completedObj, (noti, Optional))
    void SetData(Data data, MessageId questUpdateMessage);
    void ShowData();

private:
    Data _data;
    ISubscription _subscription;
};

class ModalDailyQuestUI : public Modal {
public:
    Ref<TimeRemainUI> _timeRemainUI;
    Ref<ScrollView> _scrollRect;
    Ref<QuestItemViewUI> item;
    Ref<BonusBar> dailyBar, weeklyBar;
    Ref<TutorialHand> tutorialHand;
    DESCRIBE(ModalDailyQuestUI, _timeRemainUI, _scrollRect, item, dailyBar, weeklyBar, tutorialHand)
    Task<> Initialize(Args args) override;
    void DidPushEnter(Args args) override;
    void ReloadData();
    void ShowTutorialClaimQuest();  // points at the first quest that can be claimed
    void HideTutorialClaimQuest() { tutorialHand->Hide(); }

protected:
    void Created() override;

private:
    void OnNewDay();
    void Claim(int questId);
    void GoToQuest(int questId);  // closes this page and opens the one where the quest can be done
    void ShowBar(BonusBar& bar, DailyQuestNewService::Bar which);
    ReusedItems<QuestItemViewUI> _items;
};

// Shows the current main quest. A tap claims its reward or leads to the place where it is done; a hand shows this to players who hesitate.
class MainQuestUIManager : public engine::Component, public IUpdateInGameTime {
public:
    std::string _imageDone, _imageNotDone;  // sprites of _claimBg while the quest's reward can be claimed, and while not
    float bossSeconds = 2.2f;               // how long the strip with the quest is hidden when a boss appears
    Ref<Text> _questId, _questDescription;
    Ref<ModuleUiItemReward> itemReward;
    Ref<engine::Button> _claimBtn;
    Ref<Image> _claimBg;
    Ref<Object> _noti, stamp;             // the red dot, and the rubber stamp that marks a claimed quest
    Ref<engine::ClipPlayer> slip, prize;  // the strip of paper with the quest, and its reward, which moves once it can be taken
    Ref<TutorialHand> tutorialHand;
    DESCRIBE(MainQuestUIManager, _imageDone, _imageNotDone, bossSeconds, _questId, _questDescription, itemReward, _claimBtn, _claimBg,
        _noti, slip, prize, stamp, tutorialHand)
    void ShowTutorialClaimMainQuest();
    void HideTutorialClaimMainQuest() { tutorialHand->Hide(); }
    void UpdateInGameTime(float dt) override;

protected:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

private:
    // Seconds until the hand appears, for which it stays, and for which the stamp on a claimed quest stays.
    static constexpr float TIME_DIRECTION_WAIT = 20, kHandTime = 3, kStampTime = 0.8f;
    void ShowData();
    void CheckShowHand();  // points at a quest that can be claimed, or decides whether the hand may come later
    Task<> ShowHandBriefly();
    Task<> ShowStamp();    // shows for a moment the rubber stamp that marks a claimed quest
    Task<> HideForBoss();  // hides the quest slip for `bossSeconds` when the boss appears
    void OnClick();
    float _directionTimer = 0;    // seconds until the hand points at the current quest
    bool _needDirection = false;  // whether the hand may point at the current quest
    int _shownQuest = 0;
    engine::Life _handLife{this}, _stampLife{this}, _hideLife{this};  // each ends a task that shows the hand or stamp, or hides the slip
};

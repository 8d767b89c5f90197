#pragma once
// The page of the diary, shown as a scrapbook: a tab for each day, the day's quests, and a bar that fills with each claimed quest.
#include "social/diary/diary_service.h"
#include "social/quests/quest_views.h"

class DiaryDayTabbarBtn : public engine::Component {
public:
    Ref<Text> _buttonName;
    Ref<Object> _lockObj, _notiObj, _doneObj;
    Ref<Image> _image;
    Ref<engine::Button> _button;
    std::string _activeSprite, _inactiveSprite, _lockedSprite;
    DESCRIBE(DiaryDayTabbarBtn, _buttonName, _lockObj, _notiObj, _doneObj, _image, _button, _activeSprite, _inactiveSprite, _lockedSprite)
    void SetData(int day, bool isOn, Action onClick);
    int DayIndex = 0;
};

class ModalDiary : public Modal {
public:
    Task<> Initialize(Args args) override;
    Task<> WillPushEnter(Args args) override;
    void ShowDay(int day);
    void ShowTutorialClaimQuest();  // points at the first quest that can be claimed

    Ref<TimeRemainUI> _timeRemainUI;
    Ref<Text> _questCompletedTxt, dayTitle;
    Ref<Image> clipping, sketch;              // the picture of a day whose quests are all claimed, and its sketch before that
    Ref<Object> clippingMissing;              // contains `sketch` and a hint to finish the day's quests; hidden once all are claimed
    Ref<BonusBar> _fillProcess;               // how many quests have been claimed, and the chests for them
    Ref<ScrollView> daysScroll, _scrollRect;  // the days' tabs, and the quests of the chosen day
    Ref<DiaryDayTabbarBtn> daySample;         // copied for each day
    Ref<QuestItemViewUI> item;                // copied for each quest
    Ref<BaseButtonUI> completeAllBtn;         // for developers
    Ref<TutorialHand> tutorialHand;
    DESCRIBE(ModalDiary, _timeRemainUI, _questCompletedTxt, dayTitle, clipping, sketch, clippingMissing, _fillProcess, daysScroll,
        _scrollRect, daySample, item, completeAllBtn, tutorialHand)

protected:
    void Created() override;

private:
    void ReloadData();
    void ShowTabs();
    void ShowQuests();
    void ShowQuestProgress();
    void Claim(int questId);
    Task<> AnimateScrapbookPicture();
    ReusedItems<DiaryDayTabbarBtn> _tabs;
    ReusedItems<QuestItemViewUI> _items;
    int _day = 0;  // the index of the day that the page shows
};

#include "social/diary/diary_views.h"

#include <algorithm>

#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"

static DiaryService& Diaries() { return PlayerService::Of<DiaryService>(); }

void DiaryDayTabbarBtn::SetData(int day, bool isOn, Action onClick) {
    DayIndex = day;
    const bool isLocked = Diaries().IsLockQuest(day);
    _buttonName->Set(LocalizeService::GetLocalizedString("day_x", {int64_t{day} + 1}));
    _lockObj->SetActive(isLocked);
    _notiObj->SetActive(Diaries().IsQuestsInDayClaimable(day));
    _doneObj->SetActive(Diaries().IsDayDone(day));
    _image->SetSprite(isLocked ? _lockedSprite : isOn ? _activeSprite : _inactiveSprite);
    _button->interactable = !isLocked;
    _button->onClick = std::move(onClick);
}

void ModalDiary::Created() {
    _tabs.SetTemplate(*daySample);
    _items.SetTemplate(*item);
    completeAllBtn->onClick = [this] {
        Diaries().CheatCompletedAllQuests();
        ReloadData();
    };
    for (const MessageId id : {MessageId::on_claim_diary_quest, MessageId::new_day})
        Sub(this, id, [this](const Message&) { ReloadData(); });
}

Task<> ModalDiary::Initialize(Args) {
    if (!Diaries().IsOpenEvent()) {
        Pub(this, MessageId::on_update_diary, false);
        return {};
    }
    ShowDay(Diaries().GetDayIndex());
    const Ref<ModalDiary> self = this;
    _timeRemainUI->SetData(
        Diaries().GetTimeRemain(),
        [self] {
            Pub(self.Get(), MessageId::on_update_diary, false);
            if (self) UIService::CloseModal(self->Owner());
        },
        true, {}, LocalizeService::GetLocalizedString("time_remaining"));
    return {};
}

// Scrolls the tab of the chosen day into the middle before the page is seen.
Task<> ModalDiary::WillPushEnter(Args) {
    if (auto* row = daysScroll->_content->Get<engine::Row>()) row->Arrange();
    daysScroll->SetNormalized({0, 1});
    for (const auto& tab : _tabs)
        if (tab->DayIndex == _day) {
            daysScroll->MoveBy({daysScroll->Owner().WorldRect().Center().x - tab->Owner().WorldRect().Center().x, 0});
            daysScroll->MoveIntoLimits();
        }
    return {};
}

void ModalDiary::ShowDay(int day) {
    _day = day;
    ReloadData();
    _scrollRect->SetNormalized({0, 1});
}

void ModalDiary::ReloadData() {
    tutorialHand->Hide();
    ShowTabs();
    ShowQuests();
    ShowQuestProgress();
}

void ModalDiary::ShowTabs() {
    _tabs.Clear();
    for (const int day : Diaries().GetDayIndexs()) _tabs.Next().SetData(day, day == _day, [this, day] { ShowDay(day); });
}

void ModalDiary::ShowQuests() {
    const bool isDone = Diaries().IsDayDone(_day);
    dayTitle->Set(LocalizeService::GetLocalizedString("diary_page_" + std::to_string(_day + 1)));
    for (Image* paper : {clipping.Get(), sketch.Get()}) paper->SetSprite(fmt::format("scrapbook/clip_{}", _day + 1));
    clipping->Owner().SetActive(isDone);
    clippingMissing->SetActive(!isDone);
    _items.Clear();
    std::vector<PlayerQuestBase*> quests = Diaries().GetQuestInDay(_day);
    QuestHelper::GetSortedQuests(quests);
    for (const PlayerQuestBase* quest : quests) {
        const QuestDataConfig* row = Diaries().Table().TryGetQuestDataConfig(_day, quest->QuestId);
        _items.Next().SetData({.questId = quest->QuestId,
                                  .quest = [day = _day, id = quest->QuestId] { return Diaries().GetQuest(day, id); },
                                  .isQuestAd = row && row->IsQuestAd(),
                                  .rewards = row ? row->GetResourceItemRewards() : std::vector<ResourceItem>(),
                                  .claim = [this](int id) { Claim(id); },
                                  .go = nullptr},
            MessageId::on_diary_quest_update);
    }
}

void ModalDiary::ShowQuestProgress() {
    _questCompletedTxt->Set(
        LocalizeService::GetLocalizedString("quest_claimed_x_y", {Diaries().GetQuestCompleted(), DiaryConstant::MAX_QUEST_COMPLETED}));
    std::vector<BonusBar::Mark> marks;
    for (const auto& chest : Diaries().Table().bonusRewards)
        marks.push_back({chest.questRequire, Diaries().CanClaimBonusReward(chest.questRequire),
            Diaries().IsClaimBonusReward(chest.questRequire), chest.GetResourceItemRewards()});
    _fillProcess->SetData(Diaries().GetQuestCompleted(), DiaryConstant::MAX_QUEST_COMPLETED, marks, [this](int require) {
        const auto rewards = Diaries().ClaimBonusReward(require);
        Sound::PlayUISound(AudioClipName::prize_chest);
        ReloadData();
        if (!rewards.empty()) UIService::ShowRewards(rewards);
    });
}

void ModalDiary::Claim(int questId) {
    const int day = _day;
    const ResultCode result = Diaries().ClaimOneQuest(day, questId);
    if (!result.IsSuccess()) return UIService::ShowLogicCodePopup(result.LogicCode);
    if (Diaries().IsDayDone(day)) AnimateScrapbookPicture().Forget();
}

// Glues in the clipping of a finished day: it falls onto the page, a little askew, and is pressed on.
Task<> ModalDiary::AnimateScrapbookPicture() {
    Object& paper = clipping->Owner();
    engine::StopTweens(paper);
    paper.alpha = 0;
    co_await engine::Delay(engine::Unscaled{1.5}, *this);  // the list of the quest's rewards covers the page first
    Sound::PlayUISound(AudioClipName::glue);
    paper.SetScale(1.7f);
    paper.SetRotation(14);
    const engine::Unscaled fall{0.28};
    engine::FadeTo(paper, 1, engine::Unscaled{0.12});
    engine::RotateTo(paper, 0, fall, {.ease = engine::EaseType::CubicEaseIn});
    engine::ScaleTo(paper, {1, 1}, fall, {.ease = engine::EaseType::CubicEaseIn}).Then([&paper] {
        engine::Punch(paper, {0.06f, -0.06f}, engine::Unscaled{0.25});
    });
}

void ModalDiary::ShowTutorialClaimQuest() {
    for (const auto& row : _items)
        if (row->_questButton->Owner().IsActive() && row->_questButton->IsInteractable())
            return tutorialHand->PointAt(row->_questButton->Owner(), TutorialHandDirection::left_up);
}

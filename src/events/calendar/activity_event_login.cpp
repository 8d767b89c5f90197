#include "events/calendar/activity_event_login.h"

#include "engine/format.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "uikit/feature_gate.h"
#include "uikit/turns.h"

extern const ModalType modal_show_rewards;

// Shows rewards over the open page at once, past the queue of Turns: a calendar that opened by itself holds that queue until it closes.
static void ShowNow(const std::vector<ResourceItem>& rewards) {
    if (rewards.size() == 1) UIService::ShowReward(rewards.front());
    else if (!rewards.empty())
        UIService::OpenModal(modal_show_rewards, {rewards},
            {.closeWhenClickOnBackDrop = true,
                .backDropAlpha = 0.85f,
                .isOverlap = true,
                .sendEvent = false,
                .modalLayer = UiConstant::ModalPreview});
}

void ActivityEventLogin::Created() {
    _daily.SetTemplate(*dailySample);
    _cumulative.SetTemplate(*cumulativeSample);
    nextBtn->onClick = [this] { TurnPages(1); };
    previousBtn->onClick = [this] { TurnPages(-1); };
    okBtn->onClick = [this] { OnClickOK(); };
    cheatBtn->onClick = [this] {
        Service().CheatLoginDay();
        Initialize({}).Forget();
    };
    for (const MessageId id : {MessageId::new_day, MessageId::select_snapshot_finish})
        Sub(this, id, [this](const Message&) { Initialize({}).Forget(); });
}

Task<> ActivityEventLogin::Initialize(Args) {
    timeRemainUI->SetData(
        Service().GetTimeRemain(), [this] { ClosePopup(); }, true);
    _currentDailyRewardPage = Service().GetCurrentDailyRewardNeedShow();
    LoadData();
    return {};
}

void ActivityEventLogin::LoadData() {
    const auto show = [this](ReusedItems<EventLoginRewardUI>& cells, const std::vector<EventLoginRewardMessage>& rows) {
        cells.Clear();
        for (const EventLoginRewardMessage& row : rows) cells.Next().InitData(row, [this] { Claim(); });
    };
    show(_daily, Service().GetLoginDailyRewardByPage(_currentDailyRewardPage));
    show(_cumulative, Service().GetLoginCumulativeReward());
    weeklyTabTxt->Set(engine::Format(
        "{0} ({1}/{2})", {LocalizeService::GetLocalizedString("weekly"), _currentDailyRewardPage + 1, Service().CountPages()}));
    okBtn->SetButtonName(LocalizeService::GetLocalizedString(Service().IsHaveAnyRewardCanClaim() ? "claim" : "ok"));
}

void ActivityEventLogin::TurnPages(int pages) {
    const int all = Service().CountPages();
    _currentDailyRewardPage = (_currentDailyRewardPage + pages + all) % all;
    LoadData();
}

void ActivityEventLogin::Claim() {
    const auto rewards = Service().OnClaimReward();
    if (!rewards.empty()) Sound::PlayUISound(AudioClipName::stamp);
    ShowNow(rewards);
    LoadData();
}

void ActivityEventLogin::OnClickOK() {
    Claim();
    ClosePopup();
}

void ActivityEventLogin::ClosePopup() {
    UIService::CloseActivityAsync(Key(), false);
    Pub(this, MessageId::close_activity);
}

Task<> ActivityEventLogin::OpenIfClaimable(EventType type) {
    const EventService::Event& event = *EventService::Find(type);
    if (!FeatureGate::IsOpen(event.feature) || !LoginEventService::Of(type).CanCheckInLogin()) co_return;
    co_await Turns::Open(std::get<ActivityType>(event.page));
    do co_await engine::NextFrame(engine::Game::Current().Forever());
    while (UIService::GetModalCountActive(UiConstant::ModalPreview) > 0);
}

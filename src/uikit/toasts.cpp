#include "uikit/toasts.h"

#include <algorithm>

#include "economy/player_stats_service.h"
#include "economy/resource_service.h"
#include "engine/sound.h"
#include "foundation/load_sprite_service.h"
#include "foundation/pool_service.h"
#include "foundation/questions.h"
#include "playerdata/player_service.h"
#include "uikit/rewards.h"
#include "uikit/rewards_together.h"
#include "uikit/turns.h"

extern const ModalType modal_show_rewards, modal_preview_rewards, modal_mini_game_reward;

using engine::Scaled;

// ---------------------------------------------------------------- a line of text

void ToastNotificationItem::InitData(const std::string& content) {
    Owner().alpha = 1;
    Owner().JumpTo({0, 0});
    _content->Set(content);
    Run().Forget();
}

Task<> ToastNotificationItem::Run() {
    engine::Tween rise = engine::MoveTo(Owner(), {0, endValueY}, Scaled{timeFadeIn}, {.ease = engine::EaseType::BackEaseOut});
    co_await rise.Wait(WhileShown());
    co_await engine::Delay(Scaled{timeShow}, *this);
    engine::Tween fade = engine::FadeTo(Owner(), 0, Scaled{timeFadeOut});
    co_await fade.Wait(WhileShown());
    SingleBehaviour::Of<PoolService>().DeSpawn(this);
}

Task<> ActivityToastNotification::Initialize(Args) {
    _sample->Owner().SetActive(false);
    _canShow = true;
    return {};
}

void ActivityToastNotification::ShowToastNotification(const std::string& content) {
    if (!std::exchange(_canShow, false)) return;
    StartCountDown().Forget();
    GetGame().GetSound().PlayInterfaceSound("notice");
    Object* item = SingleBehaviour::Of<PoolService>().Spawn(_sample->Owner(), &Owner());
    if (!item) return;
    auto* toast = item->Get<ToastNotificationItem>();
    // timeShow is game time: it grows with the speed, so that the player has as long to read the text.
    toast->timeShow = _sample->timeShow * std::max(1.f, static_cast<float>(GetGame().Speed()));
    toast->InitData(content);
}

Task<> ActivityToastNotification::StartCountDown() {
    co_await engine::Delay(Scaled{DELAY_TIME}, *this);
    _canShow = true;
}

// ---------------------------------------------------------------- the power

void ToastPowerItemUI::UpdatePower(const std::string& currentPower, const std::string& deltaPower, bool isUp) {
    Owner().alpha = 1;
    _iconPower->Owner().SetScale(1);
    if (_powerTxt) _powerTxt->Set(currentPower);
    _deltaPowerTxt->color = isUp ? engine::Color{1, 0.92156863f, 0.015686275f, 1} : engine::Color{1, 0, 0, 1};
    _deltaPowerTxt->Set((isUp ? "+" : "-") + deltaPower);
    _iconPower->SetSprite(LoadSpriteService::LoadPowerUpIcon(isUp));
    for (const auto& arrow : _arrowImages) arrow->SetSprite(LoadSpriteService::LoadPowerArrowIcon(isUp));
    _container->Arrange();
}

engine::Tween ToastPowerItemUI::DoLocalPunch() {
    engine::Tween punch = engine::Punch(_iconPower->Owner(), _punchScale, Scaled{0.2});
    punch.Then([icon = _iconPower] {
        if (icon) icon->Owner().SetScale(1);
    });
    return punch;
}

Task<> ActivityToastPower::Initialize(Args) {
    _lastPower = PlayerService::Of<PlayerStatsService>().Power;
    _powerChangeUI->Owner().alpha = 0;
    return {};
}

void ActivityToastPower::ShowPower(const BigNumber& power) {
    if (power == _lastPower) return;
    Pub(this, MessageId::on_update_power, power);
    const bool isUp = power > _lastPower;
    if (!_isShow || isUp != _wasGain) _powerBeforeShownChange = _lastPower;
    _wasGain = isUp;
    _lastPower = power;
    const std::string delta = (isUp ? power - _powerBeforeShownChange : _powerBeforeShownChange - power).GetValueTextInNormal(false);
    if (delta == "0") return;  // the change is too small to be seen in the short number
    _tweener.Stop();
    _powerChangeUI->UpdatePower(power.GetValueTextInNormal(false), delta, isUp);
    _tweener = _powerChangeUI->DoLocalPunch();
    _fade.Stop();  // an old fade must not take the new numbers away
    engine::Life& life = _currentShow.Restart();
    Show(!std::exchange(_isShow, true), life).Forget();
}

Task<> ActivityToastPower::Show(bool fadesIn, engine::Life& life) {
    Object& toast = _powerChangeUI->Owner();
    if (fadesIn) {
        toast.alpha = 0;
        _fade = engine::FadeTo(toast, 1, Scaled{_durationFade});
        co_await engine::Delay(Scaled{_durationFade}, life);
    }
    co_await engine::Delay(Scaled{_durationShown}, life);
    _fade = engine::FadeTo(toast, 0, Scaled{_durationFade});
    co_await engine::Delay(Scaled{_durationFade}, life);
    _isShow = false;
}

// ---------------------------------------------------------------- how the rest of the game says it

template <class T>
static T* FindShownToast(ActivityType type) {
    auto* container = ActivityContainer::TryFind(UiConstant::ActivitiesNotification);
    return container ? container->GetShown<T>(EnumName(type)) : nullptr;
}

static void ShowToast(const std::vector<ResourceItem>& rewards) {
    if (auto* toast = FindShownToast<ActivityToastShortReward>(ActivityType::activity_toast_short_reward)) toast->ShowReward(rewards);
}
static void ShowToastRewards(const std::vector<ResourceItem>& rewards) {
    // A new hero is first shown on a page of his own: the toast waits until that has been closed.
    if (!rewards.empty() && rewards[0].ResourceType == ResourceType::hero && ActivityContainer::TryFind(UiConstant::Activities))
        return Turns::Wait(ViewQueueTurn::Reward, [rewards]() -> Task<> {
            ShowToast(rewards);
            return {};
        });
    ShowToast(rewards);
}

namespace {
// Where rewards are put while a RewardsTogether exists, which shows them all at once in the end.
struct GatheredRewards {
    std::vector<ResourceItem>* list = nullptr;
};
}  // namespace

RewardsTogether::RewardsTogether() { Singleton::Of<GatheredRewards>().list = &_rewards; }

RewardsTogether::~RewardsTogether() {
    Singleton::Of<GatheredRewards>().list = nullptr;
    UIService::ShowRewards(ResourceService::CombineResources(_rewards), true, true, false);
}

// Lists the rewards on a page of their own. useActivity: the page opens over whatever view is open.
static void ShowList(const std::vector<ResourceItem>& rewards, bool useActivity) {
    if (!useActivity)
        return Turns::Wait(
            ViewQueueTurn::Reward, modal_show_rewards, {rewards}, {.closeWhenClickOnBackDrop = true, .backDropAlpha = 0.85f});
    // Opens the list over whatever view is open.
    Turns::Wait(ViewQueueTurn::Reward, modal_show_rewards, {rewards},
        {.closeWhenClickOnBackDrop = true,
            .backDropAlpha = 0.85f,
            .isOverlap = true,
            .sendEvent = false,
            .modalLayer = UiConstant::ModalPreview});
}

static void ShowRewards(const std::vector<ResourceItem>& rewards, bool checkCondition, bool useActivity, bool useToast) {
    if (auto* list = Singleton::Of<GatheredRewards>().list) return void(list->insert(list->end(), rewards.begin(), rewards.end()));
    if (!checkCondition) return ShowList(rewards, useActivity);
    if (rewards.empty()) return;
    if (useToast || rewards.size() == 1) return ShowToastRewards(rewards);
    ShowList(rewards, useActivity);
}

void ConnectToasts() {
    Questions& asked = Asked();
    asked.showToastPower = [](const BigNumber& power) {
        if (auto* toast = FindShownToast<ActivityToastPower>(ActivityType::activity_toast_power)) toast->ShowPower(power);
    };
    asked.showToastRewards = ShowToastRewards;
    asked.showReward = [](const ResourceItem& reward) { ShowToastRewards({reward}); };
    asked.showRewards = ShowRewards;
    asked.showPreviewReward = [](const std::vector<ResourceItem>& rewards) { UIService::OpenModal(modal_preview_rewards, {rewards}); };
    asked.showMiniGameRewards = [](const std::vector<ResourceItem>& rewards) {
        if (!rewards.empty()) Turns::Wait(ViewQueueTurn::Reward, modal_mini_game_reward, {rewards}, {.closeWhenClickOnBackDrop = false});
    };
}

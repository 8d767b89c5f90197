#include "events/fruit/modal_event_summon.h"

#include "engine/format.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "uikit/close_pages_and_go.h"

// ---------------------------------------------------------------- a fruit

void EventSummonFruit::Initialize(int id, bool isClaimed, std::function<void(EventSummonFruit&)> onClick) {
    _id = id;
    SetClaimed(isClaimed);
    if (icon) icon->SetSprite(engine::Format(picture, {id}));
    if (figure && !isClaimed) {
        if (!skins.empty()) figure->Player().SetSkin(skins[static_cast<size_t>(id) % skins.size()]);
        figure->Player().Play(0, idleAnim, true);
    }
    button->onClick = [this, onClick] { onClick(*this); };
}

void EventSummonFruit::SetClaimed(bool isClaimed) {
    button->Owner().SetActive(!isClaimed);
    if (stem) stem->SetActive(isClaimed);
}

void EventSummonFruit::Open() {
    _hasStartedOpeningClip = figure && figure->Player().Play(0, actionAnim, false);
    if (!_hasStartedOpeningClip) _punch = engine::Punch(Owner(), {0.15f, 0.15f}, engine::Unscaled{0.25}, 1);
}

// ---------------------------------------------------------------- the page

void ModalEventSummon::Created() {
    _fruits.SetTemplate(*fruitSample);
    summonBtn->onClick = [] { ClosePagesAndGo(DirectionType::summon); };
    cheatBtn->onClick = [this] {
        Service().CheatSummon(35);
        Initialize({}).Forget();
    };
    pickFruitBtn->onClick = [this] { OnClickedPickRandomFruit(); };
    for (const MessageId id : {MessageId::new_day, MessageId::select_snapshot_finish})
        Sub(this, id, [this](const Message&) { Initialize({}).Forget(); });
}

Task<> ModalEventSummon::Initialize(Args) {
    Service().FirstShowEvent();
    LoadFruits();
    LoadButtons();
    LoadChestBar();
    blockClick->SetActive(false);
    timeRemainUI->SetData(
        Service().GetTimeRemain(), [] { UIService::CloseAllModals(); }, true);
    return {};
}

void ModalEventSummon::LoadFruits() {
    _fruits.Clear();
    for (const SummonLevelRequired& slot : Service().Slots())
        _fruits.Next().Initialize(
            slot.level, Service().IsClaimedSlotFruit(slot.level), [this](EventSummonFruit& fruit) { OnClickedPickFruit(fruit); });
}

void ModalEventSummon::LoadButtons() {
    const PickFruitStage stage = Service().CanGetFruit();
    pickFruitBtn->Owner().SetActive(stage == PickFruitStage::CanPick);
    summonBtn->Owner().SetActive(stage != PickFruitStage::CanPick);
    pickAllFruitObj->SetActive(stage == PickFruitStage::PickAll);
    letSummonObj->SetActive(stage != PickFruitStage::PickAll);
    summonExchangeTxt->Owner().SetActive(stage != PickFruitStage::PickAll);
    const std::string count = engine::Format("<color={0}>{1}</color>/<color={2}>{3}</color>",
        {stage == PickFruitStage::CanPick ? pickColor : notEnoughColor, Service().NumberSummonInDay(), colorWhiteHex,
            Service().NumberSummonRequired()});
    summonExchangeTxt->Set(LocalizeService::GetLocalizedString("event_new_year_summon_x", {count}));
}

void ModalEventSummon::LoadChestBar() {
    std::vector<BonusBar::Mark> marks;
    for (const WealthyBarDataCsv& row : Service().GetBonusRewardConfig())
        marks.push_back({row.summonRequired, Service().CanClaimBonusReward(row.summonRequired),
            Service().IsClaimedBonusReward(row.summonRequired), row.GetRewards()});
    wealthyBar->SetData(
        Service().TotalSummon(), static_cast<float>(Service().MaxSummonRequiredBonusReward()), marks, [this](int summonRequired) {
            const auto rewards = Service().ClaimBonusReward(summonRequired);
            Sound::PlayUISound(AudioClipName::prize_chest);
            LoadChestBar();
            UIService::ShowRewards(rewards);
        });
}

void ModalEventSummon::OnClickedPickRandomFruit() {
    std::vector<EventSummonFruit*> left;
    for (const auto& fruit : _fruits)
        if (!Service().IsClaimedSlotFruit(fruit->Id())) left.push_back(fruit.Get());
    if (!left.empty()) OnClickedPickFruit(*GetGame().GetRandom().Pick(left));
}

void ModalEventSummon::OnClickedPickFruit(EventSummonFruit& fruit) {
    const PickFruitStage stage = Service().CanGetFruit();
    if (stage == PickFruitStage::NotEnoughSummon) return UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::NOT_ENOUGH_RESOURCES));
    const auto rewards = Service().ExchangeSummonToFruit(fruit.Id());
    if (!rewards.empty()) ShowFruit(this, &fruit, rewards).Forget();
}

// Plays the opening of a fruit, then lists its rewards, also if the player has closed the page meanwhile.
Task<> ModalEventSummon::ShowFruit(Ref<ModalEventSummon> page, Ref<EventSummonFruit> fruit, std::vector<ResourceItem> rewards) {
    page->blockClick->SetActive(true);
    page->LoadButtons();
    Sound::PlayUISound(AudioClipName::fruit_picked);
    fruit->Open();
    while (fruit && fruit->IsOpening()) co_await engine::NextFrame(engine::Game::Current().Forever());
    UIService::ShowRewards(rewards);
    if (!page) co_return;
    fruit->SetClaimed(page->Service().IsClaimedSlotFruit(fruit->Id()));  // it may be another day by now
    page->blockClick->SetActive(false);
}

#include "uikit/rewards.h"

#include <cmath>

#include "engine/format.h"
#include "engine/input.h"
#include "engine/sound.h"
#include "engine/templates.h"
#include "foundation/load_sprite_service.h"
#include "foundation/path_service.h"
#include "foundation/pool_service.h"
#include "uikit/preview_service.h"

using engine::Scaled;

// ---------------------------------------------------------------- a cell

// Whether a reward is a lasting advantage, which has no amount. The type pet_random has the same number as one of these types, but its id is a
// rarity, not 0.
static bool IsBonusWithoutAmount(const ResourceItem& item) {
    return item.ResourceType >= ResourceType::world_pack_increase_idle_reward &&
           item.ResourceType <= ResourceType::membership_ring_dungeon_bonus && item.ResourceId == 0;
}

std::string RewardAmountText(const ResourceItem& item, bool showAllValues) {
    const BigNumber& amount = item.ResourceBigNumber;
    if (IsBonusWithoutAmount(item) && amount.GetValueInInteger() == 1) return {};
    if (amount.GetValueInInteger() == -1) return "∞";
    const bool isGem = item.ResourceType == ResourceType::money && item.ResourceId == static_cast<int>(MoneyType::gem);
    if (!showAllValues && !isGem) return amount.GetValueTextInNormal();
    return engine::Format("{0:0.##}", {amount.GetValueInDouble()});
}

void ModuleUiItemReward::Created() {
    if (holderImage) _usualHolderSprite = holderImage->sprite;
    if (onClickPreviewBtn && !onClickPreviewBtn->Owner().ActiveSelf()) onClickPreviewBtn = nullptr;  // switched off in the template
    if (onClickPreviewBtn) onClickPreviewBtn->onClick = [this] { OnClickedPreviewBtn(); };
}

void ModuleUiItemReward::InitData(
    const ::ResourceItem& resourceItem, bool isShowPreview, bool previewHeroBp, bool previewHeroFlameBornPass, bool showAllValues) {
    _item = resourceItem;
    _isShowPreview = isShowPreview;
    _previewHeroBp = previewHeroBp;
    _previewHeroFlameBornPass = previewHeroFlameBornPass;
    _showAllValues = showAllValues;
    // Nothing of what this cell showed before may stay.
    for (RewardCard* card : {skillElement.Get(), heroItem.Get()})
        if (card) dynamic_cast<engine::Component*>(card)->Owner().SetActive(false);
    if (holderImage) {
        holderImage->Owner().SetActive(true);
        holderImage->SetSprite(_usualHolderSprite);
    }
    LoadValue();
    icon->SetSprite(LoadSpriteService::LoadIcon(_item.ResourceType, _item.ResourceId));
    LoadHolderImage();
    LoadIconType();
    // Where a tap would show nothing there is no button.
    if (onClickPreviewBtn && isShowPreview)
        onClickPreviewBtn->Owner().SetActive(PreviewService::MakePreviewAction(_item, previewHeroBp, previewHeroFlameBornPass) != nullptr);
}

void ModuleUiItemReward::LoadValue() {
    if (valueTxt) valueTxt->Set(RewardAmountText(_item, _showAllValues));
}

static void ShowCard(const Ref<RewardCard>& card, int id) {
    if (!card) return;
    dynamic_cast<engine::Component*>(card.Get())->Owner().SetActive(true);
    card->ShowReward(id);
}

void ModuleUiItemReward::LoadHolderImage() {
    switch (_item.ResourceType) {
        case ResourceType::money:
        case ResourceType::mini_game_chest:
        case ResourceType::gacha_chest:
        case ResourceType::item_random:
        case ResourceType::thanksgiving_letter:
        case ResourceType::thanksgiving_ticket:
            if (holderImage) holderImage->SetSprite(LoadSpriteService::LoadItemFrame(ResourceType::money));
            break;
        case ResourceType::remove_ads:
        case ResourceType::auto_booster:
            if (holderImage) holderImage->SetSprite(LoadSpriteService::LoadItemFrame("special"));
            break;
        case ResourceType::pet:
        case ResourceType::gear_weapon:
        case ResourceType::gear_armor: LoadHolderRarity(RarityService::GetRarity(_item.ResourceType, _item.ResourceId)); break;
        case ResourceType::skill: ShowCard(skillElement, _item.ResourceId); break;
        case ResourceType::hero: ShowCard(heroItem, _item.ResourceId); break;
        default: break;
    }
}

void ModuleUiItemReward::LoadHolderRarity(RarityEnum rarity) {
    if (!holderImage) return;
    holderImage->Owner().SetActive(rarity != RarityEnum::none);
    if (rarity != RarityEnum::none) holderImage->SetSprite(LoadSpriteService::LoadHolderRaritySprite(rarity));
}

void ModuleUiItemReward::LoadIconType() {
    if (!iconType) return;
    const std::string name = PathService::GetItemIconType(_item.ResourceType);
    iconType->Owner().SetActive(!name.empty());
    if (!name.empty()) iconType->SetSprite(LoadSpriteService::LoadIconType(name));
}

void ModuleUiItemReward::OnClickedPreviewBtn() {
    const Ref<ModuleUiItemReward> self = this;
    if (const Action answer = _onClickItem) answer();
    if (!self || !_isShowPreview) return;
    if (const Action show = PreviewService::MakePreviewAction(_item, _previewHeroBp, _previewHeroFlameBornPass)) show();
}

// ---------------------------------------------------------------- lists

void ModuleShowItemRewards::ClearItems() {
    itemRewardSample->Owner().SetActive(false);
    for (const auto& cell : items) cell->Owner().SetActive(false);
}

void ModuleShowItemRewards::InitData(const std::vector<ResourceItem>& rewards, bool isShowPreview, bool showAllValues) {
    ClearItems();
    for (size_t i = 0; i < rewards.size(); ++i) {
        if (i == items.size()) {
            Object* made = GetGame().GetTemplates().Copy(itemRewardSample->Owner(), contentRect, false);
            if (!made) return;
            items.emplace_back(made->Get<ModuleUiItemReward>());
        }
        items[i]->InitData(rewards[i], isShowPreview, false, false, showAllValues);
        items[i]->Owner().SetActive(true);
    }
}

// Shows the cells one after the other. The last one begins within half a second, however many there are.
static void ShowOneByOne(const std::vector<Ref<ModuleUiItemReward>>& cells, size_t count) {
    constexpr float kFirst = 0.1f, kEach = 0.045f, kLast = 0.5f;
    for (size_t i = 0; i < std::min(count, cells.size()); ++i) {
        Object& cell = cells[i]->Owner();
        engine::StopTweens(cell);
        cell.SetScale(0);
        const float each = std::min(kEach, (kLast - kFirst) / static_cast<float>(count));
        engine::ScaleTo(
            cell, {1, 1}, engine::Unscaled{0.2}, {.ease = engine::EaseType::BackEaseOut, .delay = kFirst + each * static_cast<float>(i)})
            .Then([&cell] { cell.GetGame().GetSound().PlayInterfaceSound("card_turn"); });
    }
}

static std::vector<ResourceItem> RewardsOf(const Args& args) { return args.Or(0, std::vector<ResourceItem>()); }

Task<> ModalShowRewardUI::Initialize(Args args) {
    const auto rewards = RewardsOf(args);
    moduleShowItemRewards->InitData(rewards, true);  // with `true` a tap on a cell explains its reward
    if (!isPreview) {
        _moneyHiddenFromCounters = std::make_unique<MoneyHiddenFromCounters>(rewards);
        ShowOneByOne(moduleShowItemRewards->Items(), rewards.size());
    }
    if (why) why->Set(args.Or(1, std::string()));
    scrollRect->scrolls = isPreview || static_cast<int>(rewards.size()) > rewardThreshold;
    _since = GetGame().UnscaledNow();
    return {};
}

// Closes the list as soon as it has opened if the player has tapped meanwhile: he has seen enough. A tap in the first 0.2 s does not count,
// as it may only be the second one of a double tap.
void ModalShowRewardUI::DidPushEnter(Args) {
    constexpr double kDoubleTap = 0.2;
    scrollRect->SetNormalized({0, 1});
    if (!isPreview && GetGame().GetInput().LastTouch() > _since + kDoubleTap) UIService::CloseModal(Owner());
}

Task<> ModalShowRewardUI::WillPopExit(Args args) {
    if (!isPreview) MoneyFlight::FlyFrom(moduleShowItemRewards->Items());
    _moneyHiddenFromCounters.reset();
    return Modal::WillPopExit(std::move(args));
}

void ModalShowRewardUI::DidPopExit(Args) { Pub(this, MessageId::on_close_pop_up_show_reward); }

Task<> ActivityShowRewardUI::Initialize(Args args) {
    const auto rewards = RewardsOf(args);
    moduleShowItemRewards->InitData(rewards);
    _moneyHiddenFromCounters = std::make_unique<MoneyHiddenFromCounters>(rewards);
    ShowOneByOne(moduleShowItemRewards->Items(), rewards.size());
    scrollRect->scrolls = rewards.size() > 20;
    return {};
}

Task<> ActivityShowRewardUI::WillHide(Args args) {
    MoneyFlight::FlyFrom(moduleShowItemRewards->Items());
    _moneyHiddenFromCounters.reset();
    return Activity::WillHide(std::move(args));
}

void ActivityShowRewardUI::DidHide(Args) { Pub(this, MessageId::on_close_pop_up_show_reward); }

void ActivityShowRewardUI::OnClick(const engine::PointerEvent&) {
    if (auto* container = ActivityContainer::Of(Owner())) container->Hide(Key(), true);
}

Task<> ModalShowRewardRouletteUI::Initialize(Args args) {
    if (const auto* reward = args.Get<ResourceItem>(0)) _rewardUi->InitData(*reward, true);
    return {};
}

// ---------------------------------------------------------------- beside a quest

void QuestRewardUI::Created() {
    if (!_onClickPreviewBtn) return;
    _onClickPreviewBtn->onClick = [this] {
        if (const Action show = PreviewService::MakePreviewAction(_resourceItem)) show();
    };
}

void QuestRewardUI::SetData(const ResourceItem& reward, bool canReceive) {
    _resourceItem = reward;
    _icon->SetSprite(LoadSpriteService::LoadIcon(reward.ResourceType, reward.ResourceId));
    _quantity->Set(RewardAmountText(reward, false));
    if (_onClickPreviewBtn) _onClickPreviewBtn->Owner().SetActive(PreviewService::MakePreviewAction(reward) != nullptr);
    UpdateData(canReceive);
}

void QuestRewardUI::UpdateData(bool canReceive) {
    _holder->SetSprite(canReceive ? _spriteCanClaim : _spriteNormal);
    _quantity->color = canReceive ? _canReceiveColor : _nomalColor;
}

// ---------------------------------------------------------------- the short one

void ShortItemReward::InitData(const std::vector<ResourceItem>& resourceItem) {
    showItemRewards->InitData(resourceItem, true);
    Owner().alpha = 1;
    Owner().SetScale(0);
    _moneyHiddenFromCounters = std::make_unique<MoneyHiddenFromCounters>(resourceItem);
    engine::ScaleTo(Owner(), {1, 1}, Scaled{timeFadeIn}, {.ease = engine::EaseType::BackEaseOut}).Then([self = Ref<ShortItemReward>(this)] {
        if (!self || !self->IsActive()) return;
        MoneyFlight::FlyFrom(self->showItemRewards->Items());
        self->_moneyHiddenFromCounters.reset();
        self->FadeOut().Forget();
    });
}

Task<> ShortItemReward::FadeOut() {
    Pub(this, MessageId::on_close_pop_up_show_reward);
    co_await engine::Delay(Scaled{timeShow}, *this);
    engine::MoveTo(Owner(), {Owner().Position().x, endValueY}, Scaled{timeFadeOut});
    engine::Tween fade = engine::FadeTo(Owner(), 0, Scaled{timeFadeOut});
    co_await fade.Wait(WhileShown());
    SingleBehaviour::Of<PoolService>().DeSpawn(this);
}

Task<> ActivityToastShortReward::Initialize(Args) {
    _sample->Owner().SetActive(false);
    return {};
}

void ActivityToastShortReward::ShowReward(const std::vector<ResourceItem>& resourceItem) {
    Object* toast = SingleBehaviour::Of<PoolService>().Spawn(_sample->Owner(), &Owner());
    if (!toast) return;
    toast->JumpTo({0, 0});
    toast->Get<ShortItemReward>()->InitData(resourceItem);
}

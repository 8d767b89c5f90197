#include "heroes/roster/sheet_hero_change_ui.h"

#include "analytics/trackers.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "foundation/sound/audio_utility.h"
#include "uikit/unlock_feature_service.h"

extern const ModalType modal_ascension, modal_preview_hero, modal_not_enough_exp_shard, modal_not_enough_elder_stone;

namespace {

HeroService& Heroes() { return PlayerService::Of<HeroService>(); }
MoneyService& Money() { return PlayerService::Of<MoneyService>(); }
void ShowFailure(const ResultCode& result) { UIService::ShowLogicCodePopup(result.LogicCode); }

}  // namespace

void SheetHeroChangeUI::Created() {
    _heroItems.SetTemplate(*heroItem);
    _enhanceBtn->onClick = [this] { OnClickEnhance(); };
    enhanceByElderStoneBtn->onClick = [this] { OnClickEnhanceByElderStone(); };
    _equipBtn->onClick = [this] { OnClickEquip(); };
    _buyBtn->onClick = [this] { OnClickBuy(); };
    _obtainHeroBtn->onClick = [this] { Singleton::Of<DirectionService>().GotoFeature(_directionType, _targetDirectionId); };
    ascensionBtn->onClick = [this] { UIService::OpenModal(modal_ascension, {_heroChoosing}); };
    previewBtn->onClick = [this] {
        const Ref<SheetHeroChangeUI> self = this;
        UIService::OpenModal(modal_preview_hero, {_heroChoosing, Action([self, heroId = _heroChoosing] {
                                                      if (self) self->OnPreviewClose(heroId);
                                                  })});
    };
    const auto reload = [this](const Message&) {
        if (_heroChoosing == 0) return;  // the page has not been shown yet
        ReloadButtons();
        LoadHeroes();
    };
    Sub(this, MessageId::on_reload_sheet_charater, reload);
    Sub(this, MessageId::on_earn_hero, reload);
    Sub(this, MessageId::new_day, [this](const Message&) {
        if (IsActive()) Heroes().CheckNewDay();
    });
    Sub(this, MessageId::money_change, [this](const Message& m) {
        if (_heroChoosing == 0 || !IsActive() || m.As<MoneyType>() == MoneyType::gold) return;  // no hero is bought with gold
        const bool isOwned = Heroes().IsHeroOwned(_heroChoosing);
        LoadLevelUpButtons(isOwned);
        if (!isOwned) LoadBuyBtn();
    });
    Sub(this, MessageId::hero_enhance_level_success, [this](const Message&) { ReloadHeroData(); });
    Sub(this, MessageId::campaign_stage_change, [this](const Message&) {
        if (_obtainTxt->Owner().ActiveSelf()) LoadObtainBtn();
    });
}

Task<> SheetHeroChangeUI::WillEnter(Args args) {
    Heroes().CheckNewDay();
    LoadHeroes();
    LoadHeroUsing();
    if (args.Get<int>(0)) PointHandAtTrainingButton().Forget();
    return {};
}

Task<> SheetHeroChangeUI::PointHandAtTrainingButton() {
    constexpr double kSeconds = 3;
    engine::Life& life = _trainingHandLife.Restart();
    co_await engine::Frames(2, life);
    for (const auto* button : {_enhanceBtn.Get(), enhanceByElderStoneBtn.Get()})
        if (button->Owner().IsActive()) tutorialHand->PointAt(button->Owner(), TutorialHandDirection::left_up);
    co_await engine::Delay(engine::Scaled{kSeconds}, life);
    tutorialHand->Hide();
}

// ---------------------------------------------------------------- the cards

void SheetHeroChangeUI::LoadHeroes() {
    _heroItems.Clear();
    for (const auto& row : Heroes().GetAllHeroesDetails()) {
        HeroChangeHeroItem& item = _heroItems.Next();
        item.InitData(row, Heroes().GetPlayerHero(row.id), Heroes().IsHeroEquipped(row.id), [this](int heroId) { OnSelectHero(heroId); });
        item.SelectItem(_heroChoosing);
    }
}

void SheetHeroChangeUI::LoadHeroUsing() {
    const int heroId = Heroes().GetHeroUsing();
    for (const auto& item : _heroItems) item->SelectItem(heroId);
    LoadHeroSelected(heroId);
}

void SheetHeroChangeUI::OnSelectHero(int heroId) {
    for (const auto& item : _heroItems) item->SelectItem(heroId);
    LoadHeroSelected(heroId);
    FirebaseButtonClickTracker::LogButtonClick("hero", std::to_string(heroId));
}

void SheetHeroChangeUI::LoadHeroSelected(int heroId) {
    if (!Heroes().HeroConfigData().heroDetailConfigMap.Contains(heroId)) return engine::LogError("Not have data for hero: {}", heroId);
    _heroChoosing = heroId;
    detail->InitData(Heroes().GetPlayerHero(heroId));
    ReloadButtons();
}

void SheetHeroChangeUI::ReloadHeroData() {
    if (_heroChoosing == 0) return;
    detail->ReloadData(Heroes().GetPlayerHero(_heroChoosing));
    ReloadButtons();
    for (const auto& item : _heroItems) item->ReloadData();
}

// ---------------------------------------------------------------- the buttons for the chosen hero

void SheetHeroChangeUI::ReloadButtons() { LoadButtons(Heroes().IsHeroOwned(_heroChoosing), Heroes().IsHeroEquipped(_heroChoosing)); }

void SheetHeroChangeUI::ShowOrHidePreviewReward() { previewReward->SetActive(!Heroes().IsGetPreviewHeroGift(_heroChoosing)); }

void SheetHeroChangeUI::LoadButtons(bool isOwned, bool isEquipped) {
    ShowOrHidePreviewReward();
    _equipBtn->Owner().SetActive(isOwned);
    previewBtn->Owner().SetActive(!isOwned);
    LoadLevelUpButtons(isOwned);
    for (Object* o : {&_obtainHeroBtn->Owner(), &_buyBtn->Owner(), &_obtainTxt->Owner()}) o->SetActive(false);
    if (isOwned)
        return _equipBtn->SetData(LocalizeService::GetLocalizedString(isEquipped ? "hero_is_equipped" : "equip_hero"), !isEquipped);
    LoadObtainBtn();
    LoadBuyBtn();
}

// Shows the button for the hero's next level, or a sign at the last level, or nothing for a hero who is not owned. A button that is shown already
// is not switched off in between, because the player may be holding it.
void SheetHeroChangeUI::LoadLevelUpButtons(bool isOwned) {
    const BigNumber stones = Money().GetMoney(MoneyType::elder_stone), shards = Money().GetMoney(MoneyType::exp_shard);
    int stonesNeeded = 0;
    const Object* shown;
    if (!isOwned) {
        shown = nullptr;
    } else if (Heroes().GetHeroLevel(_heroChoosing) >= HeroConstant::HERO_LEVEL_MAX) {
        shown = _maxLevelObj;
    } else if (Heroes().IsHeroInAscensionStatus(_heroChoosing)) {
        shown = &ascensionBtn->Owner();
    } else if (Heroes().IsNeedElderStone(_heroChoosing, stonesNeeded)) {
        shown = &enhanceByElderStoneBtn->Owner();
        enhanceByElderStoneBtn->SetData(
            fmt::format("{}/{}", stones.GetValueTextInNormal(), stonesNeeded), stones >= BigNumber(UnitType::normal, stonesNeeded));
    } else {
        shown = &_enhanceBtn->Owner();
        _enhanceBtn->SetData(shards.GetValueTextInNormal() + "/1", shards >= BigNumber::One());
    }
    for (Object* o : {_maxLevelObj.Get(), &ascensionBtn->Owner(), &enhanceByElderStoneBtn->Owner(), &_enhanceBtn->Owner()})
        o->SetActive(o == shown);
}

void SheetHeroChangeUI::LoadBuyBtn() {
    Player::HeroUnlockConditionCsv condition;
    if (!Heroes().GetHeroUnlockCondition(_heroChoosing, condition) || condition.canBuy <= 0) return;
    const bool isEnough = Money().IsHaveEnoughMoney(condition.spentMoneyType, condition.spentQuantity);
    _buyBtn->Owner().SetActive(true);
    _buyBtn->SetMoneyIcon(condition.spentMoneyType);
    _buyBtn->SetData(condition.spentQuantity, isEnough, !isEnough);
}

void SheetHeroChangeUI::LoadObtainBtn() {
    _targetDirectionId = -1;
    Player::HeroUnlockConditionCsv condition;
    if (!Heroes().GetHeroUnlockCondition(_heroChoosing, condition) || condition.canBuy > 0) return;
    const auto isOpen = [](FeatureType feature) { return Singleton::Of<UnlockFeatureService>().IsUnlocked(feature); };
    const auto lead = [this](DirectionType direction, bool canGo, const char* otherwise) {
        _directionType = direction;
        _obtainHeroBtn->Owner().SetActive(canGo);
        _obtainTxt->Owner().SetActive(!canGo && otherwise);
        if (otherwise) _obtainTxt->Set(LocalizeService::GetLocalizedString(otherwise));
    };
    switch (condition.unlockCondition) {
        case HeroUnlockConditionType::none:
        case HeroUnlockConditionType::gem: return;
        case HeroUnlockConditionType::seven_day_login: return lead(_directionType, false, "obtain_hero_in_seven_day_login");
        case HeroUnlockConditionType::shop_bundle:
            _targetDirectionId = 1;
            return lead(DirectionType::shop_bundle, Asked().isHeroInShopBundle(_heroChoosing) && isOpen(FeatureType::shop),
                "obtain_hero_in_shop_bundle");
        case HeroUnlockConditionType::battle_pass:
            return lead(DirectionType::battle_pass, Asked().isHeroInBattlePass(_heroChoosing) && isOpen(FeatureType::battle_pass),
                "obtain_hero_in_battle_pass");
        case HeroUnlockConditionType::first_purchase:
            return lead(DirectionType::first_purchase, !Asked().hasClaimedFirstPurchase(), nullptr);
        case HeroUnlockConditionType::mine_market: return lead(DirectionType::mine_market, true, nullptr);
        case HeroUnlockConditionType::guardian_domain:
            return lead(DirectionType::guardian_shop, isOpen(FeatureType::events), "obtain_hero_in_guardian_shop");
        case HeroUnlockConditionType::first_ad_bonus: return lead(DirectionType::first_ad_bonus, true, nullptr);
        case HeroUnlockConditionType::flame_born_pass:
            return lead(DirectionType::flame_born_pass,
                isOpen(FeatureType::flame_born_pass) && Asked().isHeroInFlameBornPass(_heroChoosing), "obtain_hero_in_flame_born_pass");
    }
}

// ---------------------------------------------------------------- taps

void SheetHeroChangeUI::OnClickEnhance() {
    const int before = Heroes().GetHeroLevel(_heroChoosing);
    const ResultCode result = Heroes().OnEnhanceHero(_heroChoosing);  // if this succeeds, a message reloads the page
    if (Heroes().GetHeroLevel(_heroChoosing) > before) detail->CelebrateLevel();
    else if (result.IsSuccess()) Sound::PlayUISound(AudioClipName::enhance_stat);
    else _enhanceBtn->StopHolding();  // otherwise the held button would show the refusal again and again
    if (result == LogicCode::NOT_ENOUGH_RESOURCES) UIService::OpenModal(modal_not_enough_exp_shard);
    else if (!result.IsSuccess()) ShowFailure(result);
}

void SheetHeroChangeUI::OnClickEnhanceByElderStone() {
    const int before = Heroes().GetHeroLevel(_heroChoosing);
    const ResultCode result = Heroes().OnEnhanceHeroByElderStone(_heroChoosing);
    if (Heroes().GetHeroLevel(_heroChoosing) > before) detail->CelebrateLevel();
    else if (result.IsSuccess()) Sound::PlayUISound(AudioClipName::enhance_stat);
    else enhanceByElderStoneBtn->StopHolding();
    const Ref<SheetHeroChangeUI> self = this;
    if (result == LogicCode::NOT_ENOUGH_RESOURCES)
        UIService::OpenModal(modal_not_enough_elder_stone, {Action([self] {
            if (self) self->ReloadButtons();
        })});
    else if (!result.IsSuccess()) ShowFailure(result);
}

void SheetHeroChangeUI::OnClickEquip() {
    if (const ResultCode result = Heroes().OnEquipHero(_heroChoosing); !result.IsSuccess()) return ShowFailure(result);
    Sound::PlayUISound(AudioClipName::equip);
    LoadHeroSelected(_heroChoosing);
}

void SheetHeroChangeUI::OnClickBuy() {
    if (const ResultCode result = Heroes().CanBuyHero(_heroChoosing); !result.IsSuccess()) return ShowFailure(result);
    const Ref<SheetHeroChangeUI> self = this;
    UIService::OpenModalPopupConfirm(
        [self, heroId = _heroChoosing] {
            if (const ResultCode result = Heroes().BuyHero(heroId); !result.IsSuccess()) return ShowFailure(result);
            if (!self) return;
            self->LoadHeroes();
            self->LoadHeroSelected(heroId);
        },
        LocalizeService::GetLocalizedString("require_unlock_hero"))
        .Forget();
}

void SheetHeroChangeUI::OnPreviewClose(int heroId) {
    if (!Heroes().IsGetPreviewHeroGift(heroId)) Heroes().GetPreviewHeroGift(heroId);
    LoadHeroes();
    ShowOrHidePreviewReward();
}

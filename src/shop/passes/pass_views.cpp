#include "shop/passes/pass_views.h"

#include "analytics/trackers.h"
#include "engine/templates.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "heroes/roster/hero_looks.h"
#include "heroes/roster/hero_modals.h"
#include "shop/purchases/iap_service.h"
#include "uikit/feature_gate.h"
#include "uikit/close_pages_and_go.h"
#include "uikit/tutorial_service.h"

extern const ModalType modal_preview_hero_battle_pass, modal_swap_hero, modal_daily_quest, modal_battle_pass_purchase,
    modal_flame_born_pass_purchase, modal_pass;

static BattlePassService& Season() { return PlayerService::Of<BattlePassService>(); }
static FlameBornPassService& Flame() { return PlayerService::Of<FlameBornPassService>(); }
static std::string PriceOf(const Pass& pass) {
    return pass.GetPacks().empty() ? "" : IAPHelper::GetPrice(pass.GetPacks().front().gameProductId);
}

// ---------------------------------------------------------------- a level

void PassReward::InitData(Pass& pass, PassTrack track, int level) {
    const PassRewardState state = pass.GetRewardState(track, level);
    const bool isSeason = pass.GetInfo().feature == FeatureType::battle_pass;
    itemReward->InitData(pass.GetResourceItem(track, level), true, isSeason, !isSeason);
    field->SetSprite(state == PassRewardState::claimed ? taken : state == PassRewardState::claimable ? reached : ahead);
    itemReward->Owner().alpha = level > pass.GetLevel() || state == PassRewardState::claimed ? aheadAlpha : 1;
    iconLock->SetActive(state == PassRewardState::locked);
    iconClaimed->SetActive(state == PassRewardState::claimed);
    claimableBtn->Owner().SetActive(state == PassRewardState::claimable);
    claimableBtn->onClick = [&pass, isSeason] {
        Sound::PlayUISound(isSeason ? Sound::AudioClipName::ticket_punched : Sound::AudioClipName::candle_lit);
        pass.OnClaimAllRewards();
    };
}

void PassRewardElement::Created() {
    _usualSprite = levelHolder->sprite;
    if (swapBtn) swapBtn->onClick = &PassRewardElement::OnClickSwap;
}

void PassRewardElement::InitData(Pass& pass, int level) {
    const bool isReached = level <= pass.GetLevel();
    levelTxt->Set(std::to_string(level));
    levelHolder->SetSprite(isReached ? reachedSprite : _usualSprite);
    lineActive->SetActive(isReached);
    for (size_t track = 0; track < rewards.size(); ++track) rewards[track]->InitData(pass, static_cast<PassTrack>(track), level);
    if (swapBtn) swapBtn->Owner().SetActive(level == 1 && Season().CanShowSwapHero());
}

void PassRewardElement::OnClickSwap() {
    constexpr int kHeroWithShowcase = 106;
    const auto choose = [](int heroId) {
        const ResultCode code = Season().OnChangeHero(heroId);
        if (!code.IsSuccess()) return UIService::ShowLogicCodePopup(code.LogicCode);
        if (heroId == kHeroWithShowcase) UIService::OpenModal(modal_preview_hero_battle_pass, {heroId});
    };
    UIService::OpenModal(modal_swap_hero, {ModalSwapHeroData{Season().GetHero(), Season().GetHeroListToSwap(), choose}});
}

// ---------------------------------------------------------------- the page of a pass

void ModalPassMain::Created() {
    goToDailyQuestBtn->onClick = [] { ClosePagesAndGo([] { UIService::OpenModal(modal_daily_quest); }); };
    cheatLevelBtn->onClick = [this] { GetPass().CheatLevel(GetPass().GetLevel() + 1); };
    cheatExpBtn->onClick = [this] { GetPass().AddExp(GetPass().GetExpPerLevel() / 2); };
    const Pass::Info& words = GetPass().GetInfo();
    for (const MessageId id : {words.risen, words.claimed, words.purchased}) Sub(this, id, [this](const Message&) { ShowAll(); });
}

Task<> ModalPassMain::Initialize(Args) {
    GetPass().PrepareToEnter();
    ShowAll();
    // The list opens near the first reward to claim. DidPushEnter scrolls the rest of the way, so that the player sees that there is more.
    const int level = GetPass().GetFirstRewardClaimableAtLevel();
    rewardContent->ScrollTo(level + 2 < Pass::MAX_LEVEL ? level + 2 : level - 2);
    return {};
}

void ModalPassMain::ShowAll() {
    Pass& shown = GetPass();
    levelTxt->Set(std::to_string(shown.GetLevel()));
    expProgress->SetData(shown.GetExp(), shown.GetExpPerLevel(), shown.IsMaxLevel());
    if (shown.IsMaxLevel()) expProgress->_process->Set(Localized("max_level_reach"));
    rewardContent->Show(Pass::MAX_LEVEL, [&shown](Object& row, int index) { row.Get<PassRewardElement>()->InitData(shown, index + 1); });
    ShowData();
}

// Notes that the player has seen the pass, and scrolls the list to the first level with a reward to claim.
void ModalPassMain::DidPushEnter(Args args) {
    Modal::DidPushEnter(args);
    PlayerService::Of<TutorialService>().RemoveNewFeature(GetPass().GetInfo().feature);
    rewardContent->ScrollTo(GetPass().GetFirstRewardClaimableAtLevel() - 1, true);
    ShowHeroOnce().Forget();
}

Task<> ModalPassMain::ShowHeroOnce() {
    Pass& shown = GetPass();
    if (shown.IsShowPreviewHero()) co_return;
    co_await UIService::OpenModalAsync(shown.GetInfo().heroPreview, {shown.GetHero()});
    shown.OnShowPreviewHero();
}

void ModalBattlePassMain::Created() {
    ModalPassMain::Created();
    purchaseBtn->onClick = [] { UIService::OpenModal(modal_battle_pass_purchase); };
    Sub(this, MessageId::battle_pass_swap_hero, [this](const Message&) { ShowAll(); });
    Sub(this, MessageId::battle_pass_new_season, [](const Message&) { UIService::CloseAllModals(); });
}

void ModalBattlePassMain::ShowData() {
    heroBanner->SetSprite(LoadSpriteService::LoadHeroBannerBattlePass(Season().GetHero()));
    heroName->Set(HeroLooks::Name(Season().GetHero()));
    timeEndSeason->SetData(Season().GetRemainTimeToEndSeason(), {}, true);
    purchaseBtn->Owner().SetActive(!Season().IsUnlockPremium());
    purchasedObj->SetActive(Season().IsUnlockPremium());
    purchaseBtn->SetButtonName(PriceOf(Season()));
    offerTxt->Set(Localized(Season().BringsHero() ? "pass_golden_offer" : "pass_golden_offer_gems"));
}

void ModalFlameBornPassMain::Created() {
    ModalPassMain::Created();
    for (const auto& button : {purchasePremiumBtn, purchasePremiumPlusBtn, purchasePremiumPlusDiscountBtn})
        button->onClick = [] { UIService::OpenModal(modal_flame_born_pass_purchase); };
}

void ModalFlameBornPassMain::ShowData() {
    const bool hasPremium = Flame().IsUnlockPremium(), hasPlus = Flame().IsUnlockPremiumPlus();
    iconLockPremium->SetActive(!hasPremium);
    iconLockPremiumPlus->SetActive(!hasPlus);
    purchasePremiumBtn->Owner().SetActive(!hasPremium);
    purchasePremiumPlusBtn->Owner().SetActive(!hasPremium);
    purchasePremiumPlusDiscountBtn->Owner().SetActive(hasPremium && !hasPlus);
    const auto offer = [](const char* track, const char* product) { return Localized(track) + "  " + IAPHelper::GetPrice(product); };
    purchasePremiumBtn->SetButtonName(offer("pass_premium", FlameBornPassService::PREMIUM_PRODUCT_ID));
    purchasePremiumPlusBtn->SetButtonName(offer("pass_premium_plus", FlameBornPassService::PREMIUM_PLUS_PRODUCT_ID));
    purchasePremiumPlusDiscountBtn->SetButtonName(offer("pass_premium_plus", FlameBornPassService::PREMIUM_PLUS_DISCOUNT_PRODUCT_ID));
    const float left = 1 - static_cast<float>(Flame().GetLevel() - 1) / (Pass::MAX_LEVEL - 1);
    candle->SetAnchors(candle->AnchorMin(), {candle->AnchorMax().x, left});
}

// ---------------------------------------------------------------- the packs that open the tracks

void PassPackUI::SetData(Pass& pass, const PassPackCsv& pack) {
    titleTxt->Set(Localized(pack.packDes + "_0"));
    const std::string words = pack.packDes + "_1", withoutHero = words + "_gems", withoutLevels = words + "_last_level";
    descriptionTxt->Set(Localized(LocalizeService::Has(withoutHero) && !pass.BringsHero()    ? withoutHero
                                  : LocalizeService::Has(withoutLevels) && pass.IsMaxLevel() ? withoutLevels
                                                                                             : words));
    moduleShowItemRewards->InitData(ToResourceItems(pack.rewards), true);
    const bool isSold = pass.IsSold(pack.gameProductId), isOnItsWay = pass.IsPurchaseOnItsWay();
    purchaseBtn->SetData(isSold       ? Localized("sold_out")
                         : isOnItsWay ? Localized("pack_on_its_way")
                                      : IAPHelper::GetPrice(pack.gameProductId),
        !isSold && !isOnItsWay);
}

void ModalPassPacks::Created() {
    _packs.SetTemplate(*pack);
    for (const MessageId id : {Pass::Of(pass).GetInfo().purchased, MessageId::battle_pass_new_season})
        Sub(this, id, [this](const Message&) { Initialize({}).Forget(); });
}

Task<> ModalPassPacks::Initialize(Args) {
    Pass::Of(pass).PrepareToEnter();  // begins a new season if it is due: a hero's page leads here directly
    ShowPacks();
    if (until) until->Set(LocalizeService::GetLocalizedString("pass_until", {Season().GetSeasonEnd()}));
    return {};
}

void ModalPassPacks::ShowPacks() {
    Pass& shown = Pass::Of(pass);
    _packs.Clear();
    for (const PassPackCsv& one : shown.GetPacks()) {
        if (!shown.IsOffered(one.gameProductId)) continue;
        PassPackUI& card = _packs.Next();
        card.SetData(shown, one);
        card.purchaseBtn->onClick = [this, product = one.gameProductId, name = card.titleTxt->Get()] { Purchase(product, name).Forget(); };
    }
}

// Buys a pack, then shows all packs anew: none of them can be bought while a payment is still on its way.
Task<> ModalPassPacks::Purchase(std::string gameProductId, std::string name) {
    const Ref<ModalPassPacks> self = this;
    co_await Singleton::Of<IAPService>().PurchasePack(std::move(gameProductId), std::move(name));
    if (self) self->ShowPacks();
}

void PassPrice::Enabled() { Get<Text>()->Set(PriceOf(Pass::Of(pass))); }

// ---------------------------------------------------------------- the list of passes, and its button

// Whether the pass can be opened now. The check itself may begin a new season.
static bool CanOpenPassPage(Pass& pass) {
    const Pass::Info& words = pass.GetInfo();
    const bool isOver = !pass.PrepareToEnter().IsSuccess();  // called first, and always: it may begin a season
    return !isOver && FeatureGate::IsOpen(words.feature) && FeatureGate::HasView(EnumName(words.page));
}

void UIPassElement::Created() {
    Pass& shown = Pass::Of(pass);
    enterBtn->onClick = [&shown] {
        const Pass::Info& words = shown.GetInfo();
        if (!FeatureGate::CheckOpen(words.feature)) return;
        const ResultCode code = shown.PrepareToEnter();
        if (!code.IsSuccess()) return UIService::ShowLogicCodePopup(code.LogicCode);
        UIService::OpenModal(words.page);
        FirebaseButtonClickTracker::LogMainBtn(EnumName(words.feature));
    };
    for (const MessageId id : {shown.GetInfo().purchased, shown.GetInfo().risen, MessageId::battle_pass_swap_hero})
        Sub(this, id, [this](const Message&) { InitData(); });
}

void UIPassElement::InitData() {
    Pass& shown = Pass::Of(pass);
    Owner().SetActive(CanOpenPassPage(shown));
    if (!Owner().ActiveSelf()) return;
    activeObj->SetActive(shown.IsUnlockPremium());
    statusTxt->Set(Localized(shown.IsUnlockPremium() ? "active" : "pass_not_active"));
    levelTxt->Set(std::to_string(shown.GetLevel()));
    expProgress->SetData(shown.GetExp(), shown.GetExpPerLevel(), shown.IsMaxLevel());
    if (shown.IsMaxLevel()) expProgress->_process->Set(Localized("max_level_reach"));
    if (figure) HeroLooks::ShowFigure(*figure, shown.GetHero());
    if (eventSeasonTime)
        eventSeasonTime->SetData(
            Season().GetRemainTimeToEndSeason(),
            [self = Ref<UIPassElement>(this)] {
                if (self) self->Owner().SetActive(false);
            },
            true);
}

Task<> ModalPass::Initialize(Args) {
    float away = 0;
    for (const auto& element : passElements) {
        element->InitData();
        if (!element->Owner().ActiveSelf()) away += cardStep;
    }
    Owner().SetSizeDelta({Owner().SizeDelta().x, height - away});
    return {};
}

void PassButtonUI::Created() {
    BaseButtonUI::Created();
    for (const MessageId id : {MessageId::unlock_feature_has_new_unlocked, MessageId::campaign_stage_change, MessageId::on_earn_hero,
             MessageId::battle_pass_new_season, MessageId::flame_born_pass_claimed_all_rewards,
             MessageId::battle_pass_premium_pack_purchase_success, MessageId::select_snapshot_finish})
        Sub(this, id, [this](const Message&) { BattlePassCheck(); });
    BattlePassCheck();
}

// Shows the button if a pass can be entered, and hides it otherwise.
void PassButtonUI::BattlePassCheck() {
    const bool season = CanOpenPassPage(Season()), flame = CanOpenPassPage(Flame());
    Owner().SetActive(season || flame);
}

void PassButtonUI::OnClickBtn() {
    BaseButtonUI::OnClickBtn();
    if (CanBeClicked()) UIService::OpenModal(modal_pass);
}

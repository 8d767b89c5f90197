#include "sidemodes/mine/modal_mine.h"

#include "economy/money_service.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "foundation/sound/audio_utility.h"

extern const ModalType modal_mine_market_instruction;

static MinerService& Mine() { return PlayerService::Of<MinerService>(); }
static MoneyService& Money() { return PlayerService::Of<MoneyService>(); }

void MineClaimButton::SetStageButton(PlayMineType playMineType) {
    if (playMineType == PlayMineType::None) return SetSprite(false);
    SetInteractable(true, false, false);
    if (Image* image = TargetImage()) image->SetSprite(playMineType == PlayMineType::Ad ? adSprite : normalSprite);
}

Task<> ModalMine::Initialize(Args args) {
    infoBtn->onClick = [] { UIService::OpenModal(modal_mine_market_instruction); };
    closeBtn->onClick = [this] { UIService::CloseModal(Owner()); };
    claimBtn->onClick = [this] { OnClickClaim(); };
    cheatCrystals->onClick = [] { Money().AddMoney(MoneyType::crystal, 500); };
    cheatRun->onClick = [this] {
        Mine().CompleteMineCartRun();
        ReloadData();
    };
    for (const MessageId id : {MessageId::new_day, MessageId::on_mine_purchase_special_pack, MessageId::on_mine_sweep,
             MessageId::shop_limited_purchase_success, MessageId::select_snapshot_finish})
        Sub(this, id, [this](const Message&) { ReloadData(); });
    _cartPlace = cart->Owner().Position();
    Mine().CheckNewDay();
    UpdateLevelAndClaimButton();
    modalMinerMarket->Initialize(static_cast<MineSheetType>(args.Or(0, static_cast<int>(MineSheetType::HERO_RECRUIT))));
    return {};
}

void ModalMine::ReloadData() {
    UpdateLevelAndClaimButton();
    modalMinerMarket->ReloadData();
}

void ModalMine::UpdateLevelAndClaimButton() {
    const PlayMineType type = Mine().GetPlayMineType();
    const int level = Mine().MineLevel(), free = Mine().MaxTimePlayFree(), byAd = Mine().ClaimsByAd().MaxPerDay(),
              claimed = Mine().GetUsedFreeClaims() + Mine().ClaimsByAd().WatchedToday();
    const auto next = Mine().Config().GetExpRequireNextLevel(level);
    processLevelDetailUI->SetData(
        level, static_cast<float>(Mine().MineLevelExp()), static_cast<float>(next.value_or(0)), Mine().IsMineMaxLevel());
    claimBtn->SetQuantity(Mine().GetMineIdleReward(level));
    claimBtn->SetStageButton(type);
    adSign->SetActive(type == PlayMineType::Ad && !Asked().hasRemovedAds());
    claimsTxt->Set(type == PlayMineType::Free ? Localized("mine_claims_free", {free - Mine().GetUsedFreeClaims()})
                   : type == PlayMineType::Ad
                       ? Localized("mine_claims_by_ad", {Mine().ClaimsByAd().Left()})
                       : Localized(Mine().IsPurchasesSpecialPack() ? "mine_claims_tomorrow" : "mine_claims_with_pack"));
    constexpr int kFull = 5;  // number of the picture with the fullest cart; 0 is the empty one
    cart->SetSprite(fmt::format("mine/cart_{}", (claimed * kFull + free + byAd - 1) / std::max(1, free + byAd)));
}

void ModalMine::OnClickClaim() {
    if (!Mine().CanEnterMine()) return Mine().ShowNoPlayLeft();
    Mine().ClaimIdleReward([self = Ref<ModalMine>(this)](bool isClaimed) {
        if (!isClaimed || !self) return;
        self->ReloadData();
        self->RollCartIn();
    });
}

void ModalMine::RollCartIn() {
    Sound::PlayUISound(Sound::AudioClipName::cart);
    Object& shown = cart->Owner();
    shown.JumpTo({_cartPlace.x - rollsFrom, _cartPlace.y});
    shown.alpha = 0;
    engine::FadeTo(shown, 1, engine::Unscaled{0.2f});
    engine::MoveTo(shown, _cartPlace, engine::Unscaled{0.6f}, {.ease = engine::EaseType::BackEaseOut});
}

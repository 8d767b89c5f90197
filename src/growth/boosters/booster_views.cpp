#include "growth/boosters/booster_views.h"

#include "battle/manager_mode_base.h"
#include "engine/format.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "uikit/direction_service.h"

extern const ModalType modal_booster_vip;

static BoosterService& Boosters() { return PlayerService::Of<BoosterService>(); }
static BoosterVipService& Vip() { return PlayerService::Of<BoosterVipService>(); }
static std::string VipText() { return LocalizeService::GetLocalizedString("vip_x", {Vip().Level()}); }
static std::string VipBonuses() {
    return Vip().Level() > 0 ? Vip().GetEffectsByStats().GetStatDetailInTextWithColor() : LocalizeService::GetLocalizedString("vip_none");
}

// ---------------------------------------------------------------- a booster

void BoosterElement::Created() {
    receiveFreeBtn->onClick = [this] {
        const ResultCode result = Boosters().GetBoosterFree(_boosterId);
        result.IsSuccess() ? PlayPuppetClip(true) : UIService::ShowLogicCodePopup(result.LogicCode);
    };
    receiveBtn->onClick = [this] {
        Boosters().HandleOnWatchAds(_boosterId, [self = Ref<BoosterElement>(this)](bool isTaken) {
            if (self && isTaken) self->PlayPuppetClip(true);
        });
    };
    for (const MessageId id : {MessageId::booster_trigger_change, MessageId::select_snapshot_finish})
        Sub(this, id, [this](const Message&) {
            if (_boosterId) Load(), PlayPuppetClip(false);
        });
}

void BoosterElement::InitData(const BoosterBuffConfigCsv& data, int64_t duration) {
    _boosterId = data.id;
    _data = data;
    iconImg->SetPuppet(engine::Format(puppetOf, {data.id}));
    titleTxt->Set(Localized(data.name));
    durationGetTxt->Set(engine::Format("{0} {1}", {Duration::FromSeconds(static_cast<double>(duration)).Minutes(), Localized("minutes")}));
    Load();
    PlayPuppetClip(false);
}

void BoosterElement::Load() {
    const PlayerBooster booster = Boosters().GetPlayerBooster(_boosterId);
    const bool isFree = Boosters().CanGetFree(_boosterId);
    effectTxt->Set(_data.ToEffectData(booster.Level).GetDescription());
    levelTxt->Set(std::to_string(booster.Level));
    numberUse->SetData(booster.NumberUseBuff, BoosterConstant::NUMBER_REQUIRE_PER_LEVEL, false);
    progressMax->SetActive(Boosters().IsBoosterInMaxLevel(_boosterId));
    activeBoard->SetActive(booster.IsRunning());
    receiveFreeBtn->Owner().SetActive(!booster.IsRunning() && isFree);
    receiveBtn->Owner().SetActive(!booster.IsRunning() && !isFree);
    countingObj->SetActive(booster.IsRunning());
    ShowTime();
}

void BoosterElement::ShowTime() {
    countTimeTxt->Set(
        TimeExtension::ToStringForDisplay(Duration::FromSeconds(Boosters().GetPlayerBooster(_boosterId).RemainTimeUse), false));
}

void BoosterElement::PlayPuppetClip(bool isNew) {
    const std::string& clip = Boosters().GetPlayerBooster(_boosterId).IsRunning() ? activeClip : disableClip;
    auto& player = iconImg->Player();
    if (isNew && player.Play(0, onStartClip, false)) {
        player.Queue(0, clip, true);
        Sound::PlayUISound(AudioClipName::bouquet);
    } else if (!player.IsPlaying(0, clip)) {
        player.Play(0, clip, true);
    }
}

// ---------------------------------------------------------------- the VIP level

void BoosterVipController::Created() {
    _openModalBoosterVipBtn->onClick = [] { UIService::OpenModal(modal_booster_vip); };
    for (const MessageId id : {MessageId::booster_vip_level_up, MessageId::select_snapshot_finish})
        Sub(this, id, [this](const Message&) { Show(); });
}

void BoosterVipController::Show() {
    _vipTxt->Set(VipText());
    _effectTxt->Set(VipBonuses());
}

Task<> ModalBoosterVip::Initialize(Args) {
    const int watched = Vip().GetNumberWatchAds(), needed = Vip().GetNumberAdsRequired(Vip().Level() + 1);
    vipTxt->Set(VipText());
    vipBuffTxt->Set(VipBonuses());
    vipProcess->SetData(watched, needed, false);
    nextTxt->Set(LocalizeService::GetLocalizedString("vip_next", {std::max(0, needed - watched)}));
    return {};
}

// ---------------------------------------------------------------- the page

Task<> ModalBooster::Initialize(Args) {
    directionToShop->onClick = &ModalBooster::OnClickShop;
    cheatWiltBtn->onClick = [] { Boosters().ShortenRunningBoosters(static_cast<float>(Boosters().BoosterConfig().duration)); };
    const Booster::BoosterConfigData& config = Boosters().BoosterConfig();
    for (size_t i = 0; i < boosters.size(); ++i) {
        boosters[i]->Owner().SetActive(i < config.buffs.size());
        if (i < config.buffs.size()) boosters[i]->InitData(config.buffs[i], config.duration);
    }
    autoBoosterObj->SetActive(Boosters().GetAutoBoosterRemainTime() >= 0);
    return {};
}

bool ModalBooster::PointAtFreeBooster() {
    const auto free = std::ranges::find_if(boosters, [](const auto& card) { return card->FreeButton().IsActive(); });
    return free != boosters.end() && (handTutorial->PointAt((*free)->FreeButton(), TutorialHandDirection::left_up), true);
}

void ModalBooster::OnClickShop() {
    if (!ManagerModeBase::instance || ManagerModeBase::instance->gameplayMode != GameplayMode::campaign) return;
    UIService::CloseModal();
    constexpr int kPackId = 1;
    Singleton::Of<DirectionService>().GotoFeature(DirectionType::shop_special, kPackId);
}

void BossterIconController::Created() {
    for (const MessageId id : {MessageId::booster_trigger_change, MessageId::select_snapshot_finish})
        Sub(this, id, [this](const Message&) { Show(); });
}

void BossterIconController::Show() {
    for (size_t i = 0; i < _boosterImages.size(); ++i)
        _boosterImages[i]->SetSprite((Boosters().GetPlayerBooster(static_cast<int>(i) + 1).IsRunning() ? fresh : wilted).at(i));
}

#include "sidemodes/land/land_modals.h"

#include "economy/money_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "foundation/utility_game.h"
#include "heroes/hero_service.h"
#include "heroes/roster/hero_looks.h"
#include "sidemodes/land/manager_mode_world_land.h"
#include "uikit/ads_service.h"

extern const ModalType modal_land_hero_binding;

static WorldLandService& Lands() { return PlayerService::Of<WorldLandService>(); }

static void ShowClass(WorldLandClass which, Image& icon, Text& name) {
    icon.SetSprite(LoadSpriteService::LoadWorldLandClass(which));
    name.Set(Localized(EnumName(which)));
}

// ---------------------------------------------------------------- a land

void ModalLandDetail::Created() {
    const auto openHeroes = [this] { UIService::OpenModal(modal_land_hero_binding, {_landId}, {.closeWhenClickOnBackDrop = true}); };
    const auto answer = [](ResultCode result) {
        if (!result.IsSuccess()) UIService::ShowLogicCodePopup(result.LogicCode);
        return result.IsSuccess();
    };
    heroBtn->onClick = openHeroes;
    heroItem->SetOnClick(openHeroes);
    claimBtn->onClick = [this, answer] { answer(Lands().OnClaimIdleRewardOneLand(_landId)); };
    enhanceBtn->onClick = [this, answer] {
        if (!answer(Lands().OnEnhanceLand(_landId))) return enhanceBtn->StopHolding();  // else the held button would repeat the refusal
        Sound::PlayUISound(Sound::AudioClipName::enhance_stat);
        LoadData();
    };
    for (const MessageId id : {MessageId::world_land_binding_hero_success, MessageId::select_snapshot_finish})
        Sub(this, id, [this](const Message&) { LoadData(); });
    Sub(this, MessageId::money_change, [this](const Message& m) {
        if (m.As<MoneyType>() == MoneyType::soul) LoadButton();
    });
}

Task<> ModalLandDetail::Initialize(Args args) {
    _landId = args.Or(0, _landId);
    LoadData();
    if (auto* map = ManagerModeWorldLand::GetRunning()) map->ZoomIn(_landId);
    return {};
}

Task<> ModalLandDetail::WillPopExit(Args) {
    if (auto* map = ManagerModeWorldLand::GetRunning()) map->ZoomOut();
    return {};
}

void ModalLandDetail::LoadData() {
    const PlayerLand* land = Lands().GetPlayerLand(_landId);
    if (!land) return;
    const std::string name = "land_id_" + std::to_string(_landId);
    _title->Set(LocalizeService::GetLocalizedString("level_x", {land->Level}) + " " + Localized(name));
    descriptionTxt->Set(Localized(name + "_des"));
    if (const auto* row = Lands().Config().GetLandData(_landId)) ShowClass(row->landClass, *classIcon, *classTxt);
    const BigNumber soul = Lands().GetCurrentIdleSoulAddOfLand(_landId, land->Level, land->HeroBinding);
    idleSoulTxt->Set(soul.GetValueTextInNormal());
    maxStorageTxt->Set(Lands().GetMaxStorage(soul).GetValueTextInNormal());
    heroItem->Owner().SetActive(land->HasHero());
    if (land->HasHero()) heroItem->InitData({ResourceType::hero, land->HeroBinding, 1}, false);
    LoadButton();
}

void ModalLandDetail::LoadButton() {
    const PlayerLand* land = Lands().GetPlayerLand(_landId);
    const bool isMax = land && land->Level >= WorldLandConstant::LAND_LEVEL_MAX;
    maxObj->SetActive(isMax);
    enhanceBtn->Owner().SetActive(!isMax);
    const BigNumber cost = Lands().GetLandEnhanceCost(_landId);
    enhanceBtn->SetData(cost.GetValueTextInNormal(), PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::soul, cost));
}

// ---------------------------------------------------------------- choosing a hero for a land

void HeroBindingElement::InitData(int heroId, int landId, std::function<void(int)> onClickAction) {
    _heroId = heroId;
    Player::HeroDetailConfigCsv hero;
    if (!Player::HeroConfigData::Load().TryGetHeroDetailConfigCsv(heroId, hero)) return Owner().SetActive(false);
    icon->SetSprite(LoadSpriteService::LoadHeroIcon(heroId));
    holderRarity->SetSprite(HeroLooks::RarityFrame(hero.heroRarity));
    if (const auto* row = Lands().Config().GetHeroConfigData(heroId))
        classIcon->SetSprite(LoadSpriteService::LoadWorldLandClass(row->heroClass));
    const PlayerLand* land = Lands().GetPlayerLand(landId);
    soulTxt->Set(Lands().GetCurrentIdleSoulAddOfLand(landId, land ? land->Level : 0, heroId).GetValueTextInNormal());
    const bool isAtWork = Lands().IsHeroEquippedInAnyLand(heroId), isOwned = PlayerService::Of<HeroService>().IsHeroOwned(heroId);
    equippedObj->SetActive(isAtWork);
    unownedObj->SetActive(!isAtWork && !isOwned);
    freeObj->SetActive(!isAtWork && isOwned);
    selectBtn->onClick = [heroId, onClickAction = std::move(onClickAction)] { onClickAction(heroId); };
}

void ModalHeroSelect::Created() {
    _allElements.SetTemplate(*heroElement);
    selectBtn->onClick = [this] { OnClickSelectHero(); };
}

Task<> ModalHeroSelect::Initialize(Args args) {
    _landId = args.Or(0, _landId);
    for (const auto& [heroId, row] : Lands().Config().heroConfigMap)
        _allElements.Next().InitData(heroId, _landId, [this](int id) { OnSelectHeroElement(id); });
    if (const auto* row = Lands().Config().GetLandData(_landId)) ShowClass(row->landClass, *classIcon, *classTxt);
    LoadSelected();
    return {};
}

bool ModalHeroSelect::IsSelectingValidHero() const { return PlayerService::Of<HeroService>().IsHeroOwned(_heroSelecting); }

void ModalHeroSelect::LoadSelected() {
    const PlayerLand* land = Lands().GetPlayerLand(_landId);
    idleSoulTxt->Set(Lands().GetCurrentIdleSoulAddOfLand(_landId, land ? land->Level : 0, _heroSelecting).GetValueTextInNormal());
    selectBtn->Owner().SetActive(IsSelectingValidHero());
    hintTxt->Owner().SetActive(!IsSelectingValidHero());
    for (const auto& element : _allElements) element->SelectItem(_heroSelecting);
}

void ModalHeroSelect::OnSelectHeroElement(int heroId) {
    _heroSelecting = heroId;
    LoadSelected();
    Pub(this, MessageId::hero_binding_change_select);
}

void ModalHeroSelect::OnClickSelectHero() {
    const ResultCode result = Lands().OnBindingHeroToLand(_heroSelecting, _landId);
    if (!result.IsSuccess()) return UIService::ShowLogicCodePopup(result.LogicCode);
    UIService::CloseModal(false);
    Pub(this, TutorialMessageId::world_land_binding_hero_done);
}

void ModalHeroSelect::ShowTutorialSelectHero() {
    const auto owned = std::find_if(_allElements.begin(), _allElements.end(), [](const auto& element) { return element->IsOwned(); });
    if (owned != _allElements.end()) handTutorial->PointAt((*owned)->Owner(), TutorialHandDirection::right_up, (*owned)->Owner().Parent());
}

// ---------------------------------------------------------------- the world's levels

void WorldLevelElement::InitData(int current, const WorldLand::WorldLevelDataCsv& row) {
    const ResourceItem reward = row.reward.ToResourceItem();
    const bool isLand = reward.ResourceType == ResourceType::land;
    levelTxt->Set(std::to_string(row.level));
    icon->SetSprite(LoadSpriteService::LoadIcon(reward.ResourceType, reward.ResourceId));
    amountTxt->Owner().SetActive(!isLand);
    landNameTxt->Owner().SetActive(isLand);
    newObj->SetActive(isLand);
    claimedObj->SetActive(current >= row.level);
    if (isLand) landNameTxt->Set(Localized("land_id_" + std::to_string(reward.ResourceId)));
    else amountTxt->Set("x" + reward.ResourceBigNumber.GetValueTextInNormal());
}

Task<> ModalWorldLevel::Initialize(Args) {
    const int current = Lands().GetWorldLevel();
    std::vector<const WorldLand::WorldLevelDataCsv*> rows;
    for (const auto& [level, row] : Lands().Config().worldLevelMap) rows.push_back(&row);
    levels->Show(static_cast<int>(rows.size()), [current, rows](Object& element, int index) {
        element.Get<WorldLevelElement>()->InitData(current, *rows[static_cast<size_t>(index)]);
    });
    levels->ScrollTo(std::max(0, current - 1));
    return {};
}

// ---------------------------------------------------------------- more soul

void ModalWorldX2Boost::Created() {
    watchBtn->onClick = [this] { OnClickWatchAd(); };
}

Task<> ModalWorldX2Boost::Initialize(Args) {
    const auto& ad = Lands().Config().adConfig;
    descriptionTxt->Set(LocalizeService::GetLocalizedString("world_ad_buff_x", {UtilityGame::GetValueInPercent(ad.idleSoulMultiplier)}));
    watchBtn->_processTxt->Set(LocalizeService::GetLocalizedString("world_ad_add_hour_x", {ad.timePerAd / 3600}));
    LoadChangeDetail();
    return {};
}

void ModalWorldX2Boost::LoadChangeDetail() {
    watchBtn->SetInteractable(Lands().CanWatchAd(), true, false);
    boostProgress->amount = 0;
    timeRemain->_timeRemain->Set("0s");
    if (!Lands().IsAdBuffRunning()) return;
    timeRemain->SetData(
        Lands().GetEndTimeAdBuff() - TimeService::CurrentTime(), [this] { LoadChangeDetail(); }, false, [this] { OnCountTime(); });
    OnCountTime();
}

void ModalWorldX2Boost::OnCountTime() {
    const auto& ad = Lands().Config().adConfig;
    boostProgress->amount = std::clamp(
        static_cast<float>(timeRemain->RemainTime().TotalSeconds()) / (ad.timePerAd * static_cast<float>(ad.maxPerDay)), 0.0f, 1.0f);
    watchBtn->SetInteractable(Lands().CanWatchAd(), true, false);
}

void ModalWorldX2Boost::OnClickWatchAd() {
    PlayerService::Of<AdsService>().ShowAd(
        [self = Ref<ModalWorldX2Boost>(this)](bool isWatched) {
            if (!isWatched) return;
            const ResultCode result = Lands().OnWatchAdGetBuff();
            if (!result.IsSuccess()) UIService::ShowLogicCodePopup(result.LogicCode);
            else if (self) self->LoadChangeDetail();
        },
        AdPlacementType::land, "");
}

// ---------------------------------------------------------------- a claim

Task<> ModalWorldLandReceiveReward::Initialize(Args args) {
    const auto claimed = args.Or(0, WorldLandRewardMessage());
    reward->InitData(claimed.reward, true);
    expObj->SetActive(claimed.expReceive > 0);
    expTxt->Set(BigNumber(UnitType::normal, claimed.expReceive).GetValueTextInNormal());
    return {};
}

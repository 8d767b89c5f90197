#include "sidemodes/mine/field/field_pages.h"

#include "battle/gameplay_mode_controller.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "heroes/roster/hero_looks.h"
#include "uikit/ads_service.h"

extern const ModalType modal_mine_area_info;

static MinerService& Mine() { return PlayerService::Of<MinerService>(); }
static HeroService& Heroes() { return PlayerService::Of<HeroService>(); }

// ---------------------------------------------------------------- choosing the area

Task<> ModalMineSelectArea::Initialize(Args) {
    _levels.SetTemplate(*levelSample);
    for (int level = 1; level <= MinerDataConstant::MAX_LEVEL_IN_AREA; ++level)
        _levels.Next().Owner().GetBelow<Text>()->Set(std::to_string(level));
    previousBtn->onClick = [this] { Select(_currentSelectArea - 1); };
    nextBtn->onClick = [this] { Select(_currentSelectArea + 1); };
    playBtn->onClick = [this] { Play(); };
    playByAdBtn->onClick = [self = Ref<ModalMineSelectArea>(this)] {
        PlayerService::Of<AdsService>().ShowAd(
            [self](bool isWatched) {
                if (isWatched && self) self->Play();
            },
            AdPlacementType::mine, "");
    };
    sweepBtn->onClick = [this] { Sweep(); };
    infoBtn->onClick = [] {
        ModalAreaInfoData all;
        for (const auto& obstacle : engine::EnumMembers<ObstacleType>()) all.obstacleIds.push_back(obstacle.value);
        UIService::OpenModal(modal_mine_area_info, {all});
    };
    Select(Mine().GetCurrentArea().Id);
    return {};
}

void ModalMineSelectArea::Select(int areaId) {
    const PlayerMinerArea reached = Mine().GetCurrentArea();
    _currentSelectArea = std::clamp(areaId, 1, reached.Id);
    previousBtn->SetInteractable(_currentSelectArea > 1);
    nextBtn->SetInteractable(_currentSelectArea < reached.Id);
    currentAreaTxt->Set(Localized("area_x", {_currentSelectArea}));
    const int passed = _currentSelectArea < reached.Id ? MinerDataConstant::MAX_LEVEL_IN_AREA : reached.MaxLevel;
    int level = 0;
    for (const auto& mark : _levels) mark->color = ++level <= passed ? passedColor : notPassedColor;
    const bool isPassed = passed >= MinerDataConstant::MAX_LEVEL_IN_AREA;
    const PlayMineType type = Mine().GetPlayMineType();
    completedObj->SetActive(isPassed);
    playBtn->Owner().SetActive(!isPassed && type != PlayMineType::Ad);
    playBtn->SetSprite(type == PlayMineType::Free);
    playByAdBtn->Owner().SetActive(!isPassed && type == PlayMineType::Ad);
    sweepBtn->Owner().SetActive(Mine().CanSweep(_currentSelectArea));
    sweepBtn->SetSprite(type != PlayMineType::None);
}

void ModalMineSelectArea::Sweep() {
    if (!Mine().CanEnterMine()) return Mine().ShowNoPlayLeft();
    Mine().ClaimIdleReward(
        [self = Ref<ModalMineSelectArea>(this)](bool isClaimed) {
            if (!isClaimed) return;
            Pub(nullptr, MessageId::on_mine_sweep);
            if (self) self->Select(self->_currentSelectArea);
        },
        AdPlacementType::mine);
}

void ModalMineSelectArea::Play() {
    if (Mine().CanEnterMine()) Enter(_currentSelectArea).Forget();
    else Mine().ShowNoPlayLeft();
}

Task<> ModalMineSelectArea::Enter(int areaId) {
    co_await Singleton::Of<GameplayModeController>().OpenGameplayModeAsync(GameplayMode::mine);
    co_await UIService::CloseAllModalsAsync();
    Pub(nullptr, MessageId::on_play_miner, areaId);
}

void MerchantInstructionItem::SetData(const engine::Sprite* picture, const std::string& description) {
    icon->SetSprite(picture);
    descriptionTxt->Set(description);
}

Task<> ModalAreaInfo::Initialize(Args args) {
    _items.SetTemplate(*sample);
    for (const int id : args.Or(0, ModalAreaInfoData()).obstacleIds)
        _items.Next().SetData(LoadSpriteService::LoadObstacle(id), Localized(fmt::format("obstacle_description_{}", id)));
    return {};
}

// ---------------------------------------------------------------- choosing the hero

Task<> ModalMineSelectHero::Initialize(Args) {
    _heroItems.SetTemplate(*sample);
    const int equipped = Mine().GetHeroEquippedId();
    for (const Player::HeroDetailConfigCsv& row : Heroes().GetAllHeroesDetails())
        _heroItems.Next().InitData(row, Heroes().GetPlayerHero(row.id), row.id == equipped, [this](int heroId) { Select(heroId); });
    equipBtn->onClick = [this] {
        Mine().SetHeroSelected(_heroChoosing);
        for (const auto& item : _heroItems) item->SetEquipped(_heroChoosing);
        LoadEquipButton();
    };
    Select(equipped);
    return {};
}

void ModalMineSelectHero::Select(int heroId) {
    _heroChoosing = heroId;
    for (const auto& item : _heroItems) item->SelectItem(heroId);
    HeroLooks::ShowFigure(*heroSpine, heroId);
    heroNameTxt->Set(HeroLooks::Name(heroId));
    heroLevelTxt->Set(Localized("lv_x", {Heroes().GetPlayerHero(heroId).Level}));
    heroRarity->SetSprite(LoadSpriteService::LoadHeroRarityIcon(Heroes().GetHeroRarity(heroId)));
    LoadEquipButton();
}

void ModalMineSelectHero::LoadEquipButton() {
    const bool isOwned = Heroes().IsHeroOwned(_heroChoosing), isEquipped = _heroChoosing == Mine().GetHeroEquippedId();
    equipBtn->SetData(Localized(!isOwned ? "unowned" : isEquipped ? "equipped" : "equip"), isOwned && !isEquipped);
}

// ---------------------------------------------------------------- the target and the result

Task<> ModalMineTarget::Initialize(Args args) {
    const auto data = args.Or(0, ModalMineTargetData());
    levelTxt->Set(Localized("level_x", {data.level}));
    targetTxt->Set(std::to_string(data.target));
    _callback = data.callback;
    return {};
}

void ModalMineTarget::DidPopExit(Args) {
    if (_callback) _callback();
}

static std::string HexOf(engine::Color color) {
    const auto part = [](float share) { return static_cast<int>(std::lround(std::clamp(share, 0.f, 1.f) * 255)); };
    return fmt::format("{:02X}{:02X}{:02X}", part(color.r), part(color.g), part(color.b));
}

Task<> ModalMineFinish::Initialize(Args args) {
    data = args.Or(0, ModalMineFinishData());
    areaTxt->Set(Localized("area_x", {data.areaId}));
    levelPassedTxt->Set(
        fmt::format("{}: <color=#{}>{}/{}</color>", Localized("level_passed"), HexOf(colorLevelPassed), data.level, data.maxLevel));
    return {};
}

void ModalMineFinish::DidPopExit(Args) {
    if (data.onQuit) data.onQuit();
}

Task<> ModalMineLose::Initialize(Args args) {
    co_await ModalMineFinish::Initialize(args);
    containerAd->SetActive(data.showAd);
    tabToCloseBtn->SetActive(!data.showAd);
    reTryText->Set(Localized("mine_retry_description", {data.level + 1}));
    adBtn->onClick = [self = Ref<ModalMineLose>(this)] {
        PlayerService::Of<AdsService>().ShowAd(
            [self](bool isWatched) {
                if (!isWatched || !self) return;
                self->_onClickedAd = true;
                UIService::CloseModal(self->Owner());
            },
            AdPlacementType::mine_retry_level, "");
    };
}

void ModalMineLose::DidPopExit(Args args) {
    if (!_onClickedAd) return ModalMineFinish::DidPopExit(args);
    if (data.onClickAd) data.onClickAd();
}

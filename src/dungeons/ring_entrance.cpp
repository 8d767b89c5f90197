#include "dungeons/ring_entrance.h"

#include <algorithm>

#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "battle/gameplay_mode_controller.h"
#include "heroes/hero_service.h"
#include "heroes/roster/hero_looks.h"

extern const ModalType modal_dungeon_ring_select_hero;

static DungeonService& Service() { return PlayerService::Of<DungeonService>(); }
static HeroService& Heroes() { return PlayerService::Of<HeroService>(); }

// ---------------------------------------------------------------- choice of the level

Task<> ModalDungeonRingLevelSelect::Initialize(Args) { return ModalDungeonLevelSelect::Initialize({GameplayMode::ring_dungeon}); }

void ModalDungeonRingLevelSelect::ShowData() {
    ModalDungeonLevelSelect::ShowData();
    currentStage->SetActive(!knockdownStage->ActiveSelf());
    advice->SetActive(currentStage->ActiveSelf() && Service().GetSelectedDungeonLevel(SelectingMode) > 1);
    ringLevelTxt->Set(LocalizeService::GetLocalizedString(
        "ring_level", {Service().GetSelectedDungeonLevel(SelectingMode) + DungeonService::RingLevelBonusOfMembership()}));
}

void ModalDungeonRingLevelSelect::ChooseHeroes(bool isSweep) { UIService::OpenModal(modal_dungeon_ring_select_hero, {isSweep}); }

// ---------------------------------------------------------------- widgets for the choice of heroes

void DungeonRingHeroSelectItemUI::InitData(const Player::HeroDetailConfigCsv& hero, std::function<void(int)> onClick) {
    const int id = _id = hero.id;
    pointTxt->Set("+" + std::to_string(DungeonService::GetRingDungeonHeroPoint(hero.heroRarity)));
    heroIcon->SetSprite(LoadSpriteService::LoadHeroIcon(id));
    holderRarity->SetSprite(HeroLooks::RarityFrame(hero.heroRarity));
    const bool isAway = !Heroes().IsHeroOwned(id);
    lockObj->SetActive(isAway);
    Owner().greyed = isAway;
    if (isAway) Owner().SetScale(stepsBack);
    selectBtn->onClick = [id, onClick = std::move(onClick)] { onClick(id); };
    SetSelected(false);
}

void DungeonRingSelectHeroSlotUI::SetData(int heroId, bool isNext) {
    figure->Owner().SetActive(heroId > 0);
    effectHero->Owner().SetActive(heroId > 0);
    emptyHero->SetActive(heroId <= 0);
    highLightObj->SetActive(isNext);
    if (heroId <= 0) return;
    figure->SetPuppet(fmt::format("character_spine_{}", heroId));
    effectHero->color = RarityService::GetColor(RarityService::ConvertHeroRarity(Heroes().GetHeroRarity(heroId)));
}

void DungeonRingBuffInfoUI::SetData(int point, std::function<void(DungeonRingBuffInfoUI&)> onClick) {
    _point = point;
    _usualSprite = seal->sprite;
    pointTxt->Set(std::to_string(point));
    infoTxt->Set(LocalizeService::GetLocalizedString(fmt::format("ring_dungeon_point_{}_buff_info", point)));
    shortTxt->Set(LocalizeService::GetLocalizedString(fmt::format("ring_dungeon_point_{}_buff", point)));
    button->onClick = [this, onClick = std::move(onClick)] { onClick(*this); };
    ShowInfo(false);
}

// ---------------------------------------------------------------- choice of the heroes

void ModalDungeonRingSelectHero::Created() {
    enterBtn->onClick = [this] { OnClickedEnterBtn(); };
    item->Owner().SetActive(false);
}

Task<> ModalDungeonRingSelectHero::Initialize(Args args) {
    _isSweep = args.Or(0, false);
    for (const Player::HeroDetailConfigCsv& hero : Heroes().GetAllHeroesDetails()) {
        _items.push_back(GetGame().GetTemplates().Copy(item->Owner(), item->Owner().Parent())->Get<DungeonRingHeroSelectItemUI>());
        _items.back()->InitData(hero, [this](int id) { OnSelectHero(id); });
    }
    const auto& marks = DungeonService::RingConfig().pointBonusConfig;
    for (size_t i = 0; i < buffInfoUis.size(); ++i) {
        buffInfoUis[i]->Owner().SetActive(i < marks.size());
        if (i >= marks.size()) continue;
        buffInfoUis[i]->SetData(marks[i].point, [this](DungeonRingBuffInfoUI& tapped) {
            const bool wasOpen = _currentBuffShow.Get() == &tapped;
            if (_currentBuffShow) _currentBuffShow->ShowInfo(false);
            _currentBuffShow = wasOpen ? nullptr : &tapped;
            if (!wasOpen) tapped.ShowInfo(true);
        });
    }
    // The saved choice may come from a version of the game with more heroes or more places.
    for (const int32_t id : Service().GetDungeonRingHeroSelectedIds())
        if (Heroes().IsHeroOwned(id) && _chosenHeroes.size() < slots.size() && std::ranges::find(_chosenHeroes, id) == _chosenHeroes.end())
            _chosenHeroes.push_back(id);
    if (_chosenHeroes.empty()) _chosenHeroes.push_back(Heroes().GetHeroUsing());
    ShowChosenHeroes();
    return {};
}

void ModalDungeonRingSelectHero::OnSelectHero(int heroId) {
    if (!Heroes().IsHeroOwned(heroId)) return UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::HERO_NOT_OWNED));
    if (const auto seat = std::ranges::find(_chosenHeroes, heroId); seat != _chosenHeroes.end()) _chosenHeroes.erase(seat);
    else if (_chosenHeroes.size() < slots.size()) _chosenHeroes.push_back(heroId);
    else return UIService::ShowToastNotification(LocalizeService::GetLocalizedString("dungeon_ring_select_hero_full_slot"));
    Service().OnDungeonRingSelectHeroes(_chosenHeroes);
    ShowChosenHeroes();
}

int ModalDungeonRingSelectHero::TotalPoint() const {
    int points = 0;
    for (const int32_t id : _chosenHeroes) points += DungeonService::GetRingDungeonHeroPoint(Heroes().GetHeroRarity(id));
    return points;
}

void ModalDungeonRingSelectHero::ShowChosenHeroes() {
    for (size_t i = 0; i < slots.size(); ++i) slots[i]->SetData(i < _chosenHeroes.size() ? _chosenHeroes[i] : 0, i == _chosenHeroes.size());
    for (const auto& hero : _items) hero->SetSelected(std::ranges::find(_chosenHeroes, hero->Id()) != _chosenHeroes.end());
    for (const auto& mark : buffInfoUis) mark->ShowWhetherReached(TotalPoint());
    processUI->UpdateStage(TotalPoint());
}

void ModalDungeonRingSelectHero::OnClickedEnterBtn() {
    const ResultCode result = Service().OnEnterRingDungeon(TotalPoint(), _isSweep);
    if (!result.IsSuccess()) return UIService::ShowLogicCodePopup(result.LogicCode);
    UIService::CloseAllModals();
    Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::ring_dungeon);
}

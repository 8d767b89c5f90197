#include "heroes/roster/hero_detail_ui.h"

#include "engine/sound.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "heroes/roster/hero_looks.h"

static HeroService& Heroes() { return PlayerService::Of<HeroService>(); }

// ---------------------------------------------------------------- badges

void HeroEffectItem::Show(EffectType effect, int targetId, bool isUnlocked, int fromLevel, Action onClickAction) {
    icon->SetSprite(HeroLooks::EffectIcon(effect, targetId));
    icon->Owner().greyed = !isUnlocked;
    lockObj->SetActive(!isUnlocked);
    levelTxt->Set(isUnlocked ? "" : LocalizeService::GetLocalizedString("from_lv_x", {fromLevel}));
    seeDetailBtn->onClick = std::move(onClickAction);
}

void HeroSkillItemUI::InitData(int heroId, bool isUnlocked) {
    lockObj->SetActive(!isUnlocked);
    icon->Owner().greyed = !isUnlocked;
    icon->SetSprite(LoadSpriteService::LoadHeroSkillIcon(heroId));
    descriptionTxt->Set(Heroes().GetHeroSkillDescription(heroId));
}

// ---------------------------------------------------------------- the board that explains a badge

void HeroOwnedEffectInfo::TurnOffBoard() {
    _boardLeft->SetActive(false);
    _boardRight->SetActive(false);
    _ownedEffectLevel = NONE;
}

void HeroOwnedEffectInfo::Show(bool left, const std::string& text, const Object& position) {
    Owner().SetWorldPosition(position.WorldPosition());
    _boardLeft->SetActive(left);
    _boardRight->SetActive(!left);
    (left ? leftTxt : rightTxt)->Set(text);
}

static std::string TextOf(int fromLevel, const EffectData& effect) {
    return LocalizeService::GetLocalizedString("hero_effect_from", {fromLevel, effect.GetDescription()});
}

void HeroOwnedEffectInfo::OnClickOwnedEffect(const Player::HeroOwnedEffectLevelCsv& data, const Object& position) {
    if (data.ownedEffectLevel == _ownedEffectLevel) return TurnOffBoard();
    Show(data.ownedEffectLevel <= LAST_LEVEL_ON_LEFT_BOARD, TextOf(data.ownedEffectLevel, data.GetEffectData()), position);
    _ownedEffectLevel = data.ownedEffectLevel;
}

void HeroOwnedEffectInfo::OnClickAscension(const Player::HeroAscensionConfigCsv& data, const Object& position) {
    if (_ownedEffectLevel == ASCENSION) return TurnOffBoard();
    Show(false, TextOf(data.heroLevel + 1, data.GetEffectData()), position);
    _ownedEffectLevel = ASCENSION;
}

void HeroOwnedEffectInfo::OnClickHeroSkillLock(int level, const Object& position) {
    Show(false, LocalizeService::GetLocalizedString("hero_skill_can_obtain_by_level", {level}), position);
}

// ---------------------------------------------------------------- the page

void HeroDetailUI::Created() {
    storyObj->Owner().SetActive(false);
    storyBtn->onClick = storyObj->onClick = [this] {
        _heroOwnedEffectInfo->TurnOffBoard();
        storyObj->Owner().SetActive(!storyObj->Owner().ActiveSelf());
    };
}

void HeroDetailUI::InitData(const PlayerHero& playerHero) {
    Player::HeroDetailConfigCsv detail;
    if (Heroes().GetHeroDetailCsv(playerHero.HeroType, detail)) {
        _heroNameTxt->Set(HeroLooks::Name(detail.id));
        storyTxt->Set(HeroLooks::Story(detail.id));
        if (storyBelow) storyBelow->Set(storyTxt->Get());
        HeroLooks::ShowFigure(*_heroSpine, detail.id);
        HeroLooks::ShowRarity(*heroRarityTxt, detail.heroRarity);
        rarityImg->SetSprite(LoadSpriteService::LoadHeroRarityIcon(detail.heroRarity));
        heroClass->SetSprite(LoadSpriteService::LoadWorldLandClass(detail.heroClass));
    }
    storyObj->Owner().SetActive(false);
    ReloadData(playerHero);
}

void HeroDetailUI::ShowLevel(ProcessLevelDetailUI& process, const PlayerHero& hero) {
    const auto& config = Heroes().HeroConfigData();
    const int required = config.GetHeroExpRequireOfLevel(hero.Level + 1).expRequire;
    const bool isAtGate = config.GetHeroAscensionConfig(hero.Level).first && hero.HeroExpOwned >= required;
    process.SetData(hero.Level, static_cast<float>(hero.HeroExpOwned), static_cast<float>(required),
        hero.Level >= HeroConstant::HERO_LEVEL_MAX || isAtGate);
}

void HeroDetailUI::ReloadData(const PlayerHero& hero) {
    const auto& config = Heroes().HeroConfigData();
    Player::HeroDetailConfigCsv detail;
    if (Heroes().GetHeroDetailCsv(hero.HeroType, detail)) {
        ShowLevel(*_processLevelDetail, hero);
        const auto effects = detail.GetOwnedEffectSortedByLevel();
        for (size_t i = 0; i < std::min(effects.size(), ownedEffectItems.size()); ++i) {
            const auto& effect = effects[i];
            ownedEffectItems[i]->Show(effect.effectType, effect.effectTargetId, hero.Level >= effect.ownedEffectLevel,
                effect.ownedEffectLevel,
                [this, effect, i] { _heroOwnedEffectInfo->OnClickOwnedEffect(effect, *ownedEffectItems[i]->boardPoint); });
        }
    }
    Player::HeroSkillConfigCsv skill;
    if (Heroes().TryGetHeroSkillConfig(hero.HeroType, skill)) {
        const bool isUnlocked = hero.Level >= skill.levelUnlock;
        _skillDetail->InitData(hero.HeroType, isUnlocked);
        skillLockBtn->onClick = [this, level = skill.levelUnlock] {
            _heroOwnedEffectInfo->OnClickHeroSkillLock(level, skillLockBtn->Owner());
        };
    }
    const auto [hasAscended, ascension] = config.GetActiveAscension(hero.Level);
    if (ascensionEffectItem->starTxt) ascensionEffectItem->starTxt->Set(hasAscended ? std::to_string(ascension.starLevel) : "");
    ascensionEffectItem->Show(ascension.effectType, ascension.effectTargetId, hasAscended, ascension.heroLevel + 1,
        [this, ascension] { _heroOwnedEffectInfo->OnClickAscension(ascension, *ascensionEffectItem->boardPoint); });
    _heroOwnedEffectInfo->TurnOffBoard();
}

// Lets the hero hop, with particles and a sound. When levels follow each other quickly, as while the button is held, each hop begins anew
// from the ground.
void HeroDetailUI::CelebrateLevel() {
    Object& figure = _heroSpine->Owner();
    if (!_hop.IsRunning()) _positionBeforeHop = figure.Position();
    _hop.Stop();
    figure.JumpTo(_positionBeforeHop);
    _hop = engine::JumpTo(figure, _positionBeforeHop, 46, 1, engine::Unscaled{0.28});
    if (cheers) cheers->Play();
    GetGame().GetSound().PlayInterfaceSound("level_up");
}

#include "heroes/roster/sheet_hero_ui.h"

#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/path_service.h"
#include "foundation/questions.h"
#include "heroes/roster/hero_looks.h"
#include "uikit/feature_gate.h"

extern const ModalType modal_stat_detail, modal_gear_weapon, modal_gear_armor, modal_ring;

static HeroService& Heroes() { return PlayerService::Of<HeroService>(); }
static PlayerStatsService& PlayerStats() { return PlayerService::Of<PlayerStatsService>(); }

Task<> SheetHeroUI::WillEnter(Args args) {
    const int page = args.Or(0, -1);
    if (page < 0) controller->GoToFirstSheet();
    else controller->GoToSheet(static_cast<SheetType>(page), page);  // the argument lets the page point at what the player was sent for
    return {};
}

// ---------------------------------------------------------------- worn gear

void HeroEquipmentItemDetail::InitData(
    const Sprite* iconSprite, const Sprite* raritySprite, const Sprite* iconTypeSprite, int gearLevel, bool enableLevel) {
    icon->SetSprite(iconSprite);
    rarity->SetSprite(raritySprite);
    iconType->SetSprite(iconTypeSprite);
    levelTxt->Set(LocalizeService::GetLocalizedString("lv_x", {gearLevel}));
    levelTxt->Owner().SetActive(enableLevel);
}

void HeroEquipmentItemDetail::ShowStar(int starLevel, bool isShown) {
    if (!starTxt) return;
    starTxt->Set(fmt::format("+{}", starLevel));
    starTxt->Owner().SetActive(isShown);
}

// ---------------------------------------------------------------- stats

void HeroStatElement::Created() {
    Sub(this, MessageId::player_stat_change, [this](const Message&) { ShowValue(); });
}

void HeroStatElement::InitData(StatType statType) {
    _statType = statType;
    icon->SetSprite(LoadSpriteService::LoadStatIcon(PlayerStats().GetEnhanceStatType(statType)));
    nameTxt->Set(LocalizeService::GetLocalizedString(std::string(EnumName(statType))));
    ShowValue();
}

void HeroStatElement::ShowValue() {
    if (_statType != StatType::none) valueTxt->Set(PlayerStats().GetValueText(_statType));
}

// ---------------------------------------------------------------- the page

void SheetHeroInforUI::Created() {
    _statElements.SetTemplate(*statElement);
    Sub(this, MessageId::gear_equipped_change, [this](const Message&) { ShowWeapon(), ShowArmor(), ShowRing(); });
    Sub(this, MessageId::gear_weapon_enhanced, [this](const Message&) { ShowWeapon(); });
    Sub(this, MessageId::gear_armor_enhanced, [this](const Message&) { ShowArmor(); });
    for (const MessageId id : {MessageId::ring_equipped_change, MessageId::ring_equipped_enhanced})
        Sub(this, id, [this](const Message&) { ShowRing(); });
    Sub(this, MessageId::on_update_power, [this](const Message& m) { powerTxt->Set(m.As<BigNumber>().GetValueTextInNormal()); });
    infoBtn->onClick = [] { UIService::OpenModal(modal_stat_detail); };
    const auto open = [](ModalType modal, int gearType) {
        return [modal, gearType] {
            if (FeatureGate::OpenModal(modal)) Pub(nullptr, TutorialMessageId::tutorial_gear_inventory_opened, gearType);
        };
    };
    weaponItem->SetOnClickAction(open(modal_gear_weapon, 0));
    armorItem->SetOnClickAction(open(modal_gear_armor, 1));
    ringItem->SetOnClickAction(open(modal_ring, 2));
    tutorialHand->Hide();
}

Task<> SheetHeroInforUI::WillEnter(Args args) {
    LoadHero();
    ShowWeapon();
    ShowArmor();
    ShowRing();
    powerTxt->Set(PlayerStats().Power.GetValueTextInNormal());
    LoadStats();
    if (!args.Get<int>(0)) return {};
    for (const auto& [place, gearType] : {std::pair(NotificationType::weapon, 0), {NotificationType::armor, 1}})
        if (Singleton::Of<NotificationService>().CheckCanShowNotification(place) == ShowNotificationType::dot)
            return ShowTutorialHand(gearType), Task<>();
    return {};
}

void SheetHeroInforUI::LoadHero() {
    const int heroId = Heroes().GetHeroUsing();
    HeroLooks::ShowFigure(*_heroSpine, heroId);
    Player::HeroDetailConfigCsv detail;
    const bool isKnown = Heroes().GetHeroDetailCsv(heroId, detail);
    _heroNameTxt->Owner().SetActive(isKnown);
    _processLevelDetail->Owner().SetActive(isKnown);
    if (!isKnown) return;
    _heroNameTxt->Set(HeroLooks::Name(heroId));
    storyTxt->Set(HeroLooks::Story(heroId));
    HeroLooks::ShowRarity(*heroRarityTxt, detail.heroRarity);
    HeroDetailUI::ShowLevel(*_processLevelDetail, Heroes().GetPlayerHero(heroId));
}

// The frame of a worn piece. None for an empty place, which shows only the icon of its kind.
static const Sprite* RarityFrame(RarityEnum rarity) {
    return rarity == RarityEnum::none ? nullptr : LoadSpriteService::LoadHolderRaritySprite(rarity);
}

static void ShowWornPiece(
    HeroEquipmentItemDetail& item, const std::optional<WornPiece>& worn, const SpriteLookup& icon, const std::string& iconType) {
    const WornPiece shown = worn.value_or(WornPiece());
    item.InitData(worn ? icon(shown.id) : nullptr, RarityFrame(shown.rarity), LoadSpriteService::LoadIconType(iconType), shown.level,
        worn.has_value());
    item.ShowStar(shown.star, worn.has_value());
}

void SheetHeroInforUI::ShowWeapon() {
    const auto worn = Asked().wornWeapon();
    ShowWornPiece(*weaponItem, worn, LoadSpriteService::LoadWeaponIcon, PathService::GetWeaponIconType(!worn));
}

void SheetHeroInforUI::ShowArmor() {
    const auto worn = Asked().wornArmor();
    ShowWornPiece(*armorItem, worn, LoadSpriteService::LoadArmorIcon, PathService::GetArmorIconType(!worn));
}

void SheetHeroInforUI::ShowRing() {
    const auto worn = Asked().wornRing();
    ShowWornPiece(*ringItem, worn, LoadSpriteService::LoadRingIcon, PathService::GetRingIconType(!worn));
}

void SheetHeroInforUI::LoadStats() {
    _statElements.Clear();
    for (const StatType stat : PlayerStatsService::GetStatTypes()) _statElements.Next().InitData(stat);
}

// ---------------------------------------------------------------- the pointing hand

void SheetHeroInforUI::ShowTutorialHand(int gearType) {
    _tutorialToken.Restart();
    PointAt(gearType).Forget();
}

void SheetHeroInforUI::HideTutorialHand() {
    _tutorialToken.End();
    tutorialHand->Hide();
}

Task<> SheetHeroInforUI::PointAt(int gearType) {
    co_await engine::Frames(2, _tutorialToken);
    const Ref<HeroEquipmentItemDetail> items[] = {weaponItem, armorItem, ringItem};
    if (gearType >= 0 && gearType < 3) tutorialHand->PointAt(items[gearType]->Owner(), TutorialHandDirection::left_up);
}

// ---------------------------------------------------------------- all stats

void HeroStatItemDetail::InitData(const std::string& statName, const std::string& statValue) {
    nameTxt->Set(LocalizeService::GetLocalizedString(statName));
    valueTxt->Set(statValue);
}

Task<> ModalStatDetail::Initialize(Args) {
    const PlayerStatsService::StatDetails details[] = {
        PlayerStats().GetOffensiveStatDetails(), PlayerStats().GetDefensiveStatDetails(), PlayerStats().GetUtilityStatDetails()};
    const Ref<HeroStatItemDetail> originals[] = {offensiveItem, defensiveItem, utilityItem};
    for (size_t group = 0; group < 3; ++group) {
        _items[group].SetTemplate(*originals[group]);
        for (const auto& [name, value] : details[group]) _items[group].Next().InitData(name, value);
    }
    scroll->scrolls = false;
    scroll->SetNormalized({0, 1});
    return {};
}

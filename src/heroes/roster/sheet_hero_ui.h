#pragma once
#include "economy/player_stats_service.h"
#include "heroes/roster/hero_detail_ui.h"
#include "uikit/sheet_custom_menu_bar_controller.h"
#include "uikit/tutorial_hand.h"

// The sheet behind the hero's button in the menu bar. Its template lists its pages.
class SheetHeroUI : public Sheet {
public:
    Task<> Initialize(Args args) override { return controller->Initialize(false); }
    Task<> WillEnter(Args args) override;
    Ref<SheetCustomMenuBarController> controller;
    DESCRIBE(SheetHeroUI, controller)
};

// One piece that the hero wears.
class HeroEquipmentItemDetail : public engine::Component {
public:
    void InitData(const engine::Sprite* iconSprite, const engine::Sprite* raritySprite, const engine::Sprite* iconTypeSprite, int gearLevel,
        bool enableLevel);
    void ShowStar(int starLevel, bool isShown);  // writes "+" and the star level on the piece, or hides that text
    void SetOnClickAction(Action action) { button->onClick = std::move(action); }
    Ref<Image> icon, rarity, iconType;  // the piece, its frame, and the sign of its kind
    Ref<Text> levelTxt, starTxt;
    Ref<Button> button;
    DESCRIBE(HeroEquipmentItemDetail, icon, rarity, iconType, levelTxt, (starTxt, Optional), button)
};

// The name and value of one stat of the hero. The value is updated whenever it changes.
class HeroStatElement : public engine::Component {
public:
    void InitData(StatType statType);
    Ref<Image> icon;
    Ref<Text> nameTxt, valueTxt;
    DESCRIBE(HeroStatElement, icon, nameTxt, valueTxt)

protected:
    void Created() override;

private:
    void ShowValue();
    StatType _statType = StatType::none;
};

// The page of the hero who fights: his level, power and stats, and the weapon, armour and ring that he wears.
class SheetHeroInforUI : public Sheet {
public:
    Task<> WillEnter(Args args) override;
    void ShowTutorialHand(int gearType);  // 0 weapon, 1 armour, 2 ring
    void HideTutorialHand();

    Ref<engine::PuppetView> _heroSpine;
    Ref<Text> _heroNameTxt, heroRarityTxt, powerTxt, storyTxt;
    Ref<ProcessLevelDetailUI> _processLevelDetail;  // the hero's level, and the progress towards the next one
    Ref<Button> infoBtn;
    Ref<HeroStatElement> statElement;
    Ref<HeroEquipmentItemDetail> weaponItem, armorItem, ringItem;
    Ref<TutorialHand> tutorialHand;
    DESCRIBE(SheetHeroInforUI, _heroSpine, _heroNameTxt, heroRarityTxt, powerTxt, storyTxt, _processLevelDetail, infoBtn, statElement,
        weaponItem, armorItem, ringItem, tutorialHand)

protected:
    void Created() override;

private:
    void LoadHero();
    void ShowWeapon();
    void ShowArmor();
    void ShowRing();
    void LoadStats();
    Task<> PointAt(int gearType);
    ReusedItems<HeroStatElement> _statElements;
    engine::Life _tutorialToken{this};  // ends when the tutorial's hand is hidden, or points at another piece of equipment
};

// Shows the name and value of one stat in ModalStatDetail.
class HeroStatItemDetail : public engine::Component {
public:
    void InitData(const std::string& statName, const std::string& statValue);
    Ref<Text> nameTxt, valueTxt;
    DESCRIBE(HeroStatItemDetail, nameTxt, valueTxt)
};

// Lists all stats of the hero in three groups.
class ModalStatDetail : public Modal {
public:
    Task<> Initialize(Args args) override;
    void DidPushEnter(Args args) override { scroll->scrolls = true; }
    Ref<ScrollView> scroll;
    Ref<HeroStatItemDetail> offensiveItem, defensiveItem, utilityItem;  // copied for each stat of the group
    DESCRIBE(ModalStatDetail, scroll, offensiveItem, defensiveItem, utilityItem)

private:
    std::array<ReusedItems<HeroStatItemDetail>, 3> _items;
};

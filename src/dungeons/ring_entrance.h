#pragma once
#include "dungeons/dungeon_modals.h"
#include "dungeons/screen_dungeon_ring.h"

// The page on which the player chooses a level of the tower. ModalDungeonRingSelectHero follows.
class ModalDungeonRingLevelSelect : public ModalDungeonLevelSelect {
public:
    Task<> Initialize(Args args) override;
    Ref<Text> ringLevelTxt;    // the least level that the new ring will have
    Ref<Object> currentStage;  // shown at a level that has not been won yet
    Ref<Object> advice;        // says that lower levels make rings, too
    DESCRIBE(ModalDungeonRingLevelSelect, ringLevelTxt, currentStage, advice)

protected:
    void ShowData() override;
    void Fight() override { ChooseHeroes(false); }
    void Sweep() override { ChooseHeroes(true); }

private:
    void ChooseHeroes(bool isSweep);
};

// A hero in the list of those who can be chosen, with the points that he gives.
class DungeonRingHeroSelectItemUI : public engine::Component {
public:
    void InitData(const Player::HeroDetailConfigCsv& hero, std::function<void(int id)> onClick);
    void SetSelected(bool selected) { equipObj->SetActive(selected); }
    int Id() const { return _id; }

    float stepsBack = 1;  // scale of a hero whom the player does not own
    Ref<Image> heroIcon, holderRarity;
    Ref<Text> pointTxt;             // the hero's points, which add up to bonuses for the climb
    Ref<Object> equipObj, lockObj;  // shown on a chosen hero, and on one whom the player does not own
    Ref<Button> selectBtn;
    DESCRIBE(DungeonRingHeroSelectItemUI, stepsBack, heroIcon, holderRarity, pointTxt, equipObj, lockObj, selectBtn)

private:
    int _id = 0;
};

// A place for one of the heroes whom the player chooses to watch the climb, which makes the ring better. May be empty.
class DungeonRingSelectHeroSlotUI : public engine::Component {
public:
    void SetData(int heroId, bool isNext);  // heroId 0: the place is empty; isNext: the next chosen hero will stand here
    Ref<engine::PuppetView> figure;
    Ref<Object> emptyHero, highLightObj;
    Ref<Image> effectHero;  // takes the colour of the hero's rarity
    DESCRIBE(DungeonRingSelectHeroSlotUI, figure, emptyHero, highLightObj, effectHero)
};

// A mark on the bar of points. A tap shows the bonus for reaching it.
class DungeonRingBuffInfoUI : public engine::Component {
public:
    void SetData(int point, std::function<void(DungeonRingBuffInfoUI&)> onClick);
    void ShowInfo(bool shown) { infoObj->SetActive(shown); }
    void ShowWhetherReached(int points) { seal->SetSprite(points >= _point ? reachedSprite : _usualSprite); }
    std::string reachedSprite;
    Ref<Button> button;
    Ref<Image> seal;  // shows reachedSprite once the chosen heroes bring enough points for the bonus
    Ref<Object> infoObj;
    Ref<Text> pointTxt, infoTxt, shortTxt;  // infoTxt: the bonus in a sentence; shortTxt: the same in a word or two
    DESCRIBE(DungeonRingBuffInfoUI, reachedSprite, button, seal, infoObj, pointTxt, infoTxt, shortTxt)

private:
    int _point = 0;  // the number of points that brings the bonus
    std::string _usualSprite;
};

// The page on which the player chooses the heroes who watch his climb. Each of them gives points, and points make a better ring. The hero in use
// fights, whoever watches.
class ModalDungeonRingSelectHero : public Modal {
public:
    Task<> Initialize(Args args) override;

    std::vector<Ref<DungeonRingSelectHeroSlotUI>> slots;
    std::vector<Ref<DungeonRingBuffInfoUI>> buffInfoUis;  // the marks on the bar of points, one for each bonus
    Ref<DungeonRingProcessUI> processUI;
    Ref<DungeonRingHeroSelectItemUI> item;
    Ref<BaseButtonUI> enterBtn;
    DESCRIBE(ModalDungeonRingSelectHero, slots, buffInfoUis, processUI, item, enterBtn)

protected:
    void Created() override;

private:
    void OnSelectHero(int heroId);
    void ShowChosenHeroes();
    int TotalPoint() const;  // the points that the chosen heroes give together
    void OnClickedEnterBtn();
    std::vector<Ref<DungeonRingHeroSelectItemUI>> _items;
    std::vector<int32_t> _chosenHeroes;
    Ref<DungeonRingBuffInfoUI> _currentBuffShow;  // the mark on the bar of points whose bonus is shown
    bool _isSweep = false;                        // whether the floors are to be won at once, without fights
};

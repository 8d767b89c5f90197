#pragma once
#include "growth/zodiac/zodiac_figure.h"
#include "heroes/collectible/collectible_card.h"
#include "uikit/buttons.h"
#include "uikit/progress.h"
#include "uikit/tutorial_hand.h"

// One of the twelve figures on the main page of the zodiac, with its name and its red dot.
class ZodiacElement : public engine::Component {
public:
    ::ZodiacType zodiacType = ::ZodiacType::aries;
    Ref<Object> content, notification;  // content: the place into which the figure is put
    Ref<Text> nameTxt;
    Ref<Button> zodiacBtn;
    DESCRIBE(ZodiacElement, zodiacType, content, notification, nameTxt, zodiacBtn)

protected:
    void Created() override;

private:
    void UpdateRedDot();
};

// Shows the zodiac's level, the experience for the next level and, on some pages, the bonuses of the level.
class ZodiacLevelBlock : public engine::Component {
public:
    void Load();
    Ref<Text> levelTxt, expTxt, atkValueTxt, hpValueTxt;
    Ref<Image> expFill;
    DESCRIBE(ZodiacLevelBlock, levelTxt, expTxt, (atkValueTxt, Optional), (hpValueTxt, Optional), expFill)

protected:
    void Created() override;
    void Enabled() override { Load(); }
};

// The main page of the zodiac, where the player rolls for stars. He owns the rewards of a roll at once; the animation of the lamps only shows
// them. If he closes the page before the animation ends, the list of rewards opens all the same.
class ModalZodiacMain : public Modal {
public:
    Task<> Initialize(Args args) override;
    void DidPopExit(Args args) override;
    void OnClickZodiacRoll(Action afterFinishRoll = {});
    void ShowTutorialRoll() { handTutorial->PointAt(zodiacRollX1Btn->Owner(), TutorialHandDirection::right_down); }
    void ShowTutorialZodiacType(int starId);  // points at the figure to which the star belongs
    void HideTutorialHand() { handTutorial->Hide(); }

    std::string animName = "search";  // the clip that `lamps` plays during a roll
    Ref<Button> infoBtn, quitBtn;
    Ref<SpentButtonUI> zodiacRollX1Btn, zodiacRollX20Btn;
    Ref<BaseButtonUI> zodiacRollAdBtn, shopBtn;
    Ref<Button> rollScene;          // a tap skips the animation
    Ref<engine::PuppetView> lamps;  // the animated picture of a roll for stars
    Ref<Image> foundLight;          // lights up when a roll has found stars, in the colour of the rarest one
    Ref<ScrollView> scrollRect;
    std::vector<Ref<ZodiacElement>> zodiacElements;
    Ref<TutorialHand> handTutorial;
    Ref<Button> cheatTicketBtn;
    DESCRIBE(ModalZodiacMain, animName, infoBtn, quitBtn, zodiacRollX1Btn, zodiacRollX20Btn, zodiacRollAdBtn, shopBtn, rollScene, lamps,
        foundLight, scrollRect, zodiacElements, handTutorial, cheatTicketBtn)

protected:
    void Created() override;

private:
    void LoadButtons();
    void Roll(int number);  // rolls so many times, and shows what was found
    void PlayAnimRoll();
    void ShowFoundStar();  // lets a light shine in the colour of the rarest star that was rolled
    void ShowRewards();
    static Task<> OpenRewards(Ref<ModalZodiacMain> page, std::vector<ResourceItem> rewards);  // opens the list of these rewards
    std::vector<ResourceItem> _rewards;  // the rewards of the last roll that the player has not seen yet
    Action _afterFinishRoll;             // called once, just before the rewards of the roll are shown
    bool _isOpeningRewards = false;      // whether the list of rewards is about to open
};

// The page of one figure: its stars, and the bonus for finding all of them.
class ModalZodiacType : public Modal {
public:
    Task<> Initialize(Args args) override;
    void ShowTutorialHandAtStar(int starId);
    void HideTutorialHand() { handTutorial->Hide(); }
    Ref<Object> zodiacContent;
    Ref<Text> zodiacTitleTxt, zodiacBuffTxt;
    engine::Color unlockedColor, lockedColor;  // of zodiacBuffTxt: once the player has all stars of the figure, and before
    Ref<TutorialHand> handTutorial;
    DESCRIBE(ModalZodiacType, zodiacContent, zodiacTitleTxt, zodiacBuffTxt, unlockedColor, lockedColor, handTutorial)

private:
    void ShowBuff();
    ZodiacType _type = ZodiacType::aries;
    Ref<ZodiacTypeElement> _element;  // the figure with its stars
};

// A star in the row above the things that can be equipped on it.
class StarElement : public engine::Component {
public:
    void InitData(int starId);
    Ref<Image> rarityIcon, equipItemIcon;
    Ref<Object> plusIcon, lockIcon, selectingObj;
    Ref<Text> levelTxt;
    Ref<Button> starBtn;
    DESCRIBE(StarElement, rarityIcon, equipItemIcon, plusIcon, lockIcon, selectingObj, levelTxt, starBtn)

protected:
    void Created() override;

private:
    int _starId = 0;
};

// A thing that can be equipped on the star.
class EquipItemElement : public engine::Component {
public:
    void InitData(int starId, const ZodiacStarConfigCsv& star, int itemId, bool isEquipped);
    Ref<CollectibleCard> card;
    engine::Color lowLevel;  // the colour of a level that is too low for the star
    DESCRIBE(EquipItemElement, card, lowLevel)

protected:
    void Created() override;
};

// The page of a figure's stars: the things equipped on them, and those that can be.
class ModalZodiacStar : public Modal {
public:
    Task<> Initialize(Args args) override;
    // equippedTypeTxt, levelRequireTxt: which things the star accepts, and from which level on.
    Ref<Text> zodiacNameTxt, starNameTxt, starRarityTxt, equippedEffectTxt, equippedTypeTxt, levelRequireTxt;
    std::vector<Ref<StarElement>> stars;
    Ref<EquipItemElement> equipItemElement;  // copied for each thing that can be equipped on the star
    Ref<BaseButtonUI> equipBtn, removeBtn;
    Ref<Text> hintTxt;  // says what is missing while there is neither an equip nor a remove button
    DESCRIBE(ModalZodiacStar, zodiacNameTxt, starNameTxt, starRarityTxt, equippedEffectTxt, equippedTypeTxt, levelRequireTxt, stars,
        equipItemElement, equipBtn, removeBtn, hintTxt)

protected:
    void Created() override;

private:
    void OnSelectStar(int starId);
    void LoadEquipButtons();  // shows the button that fits the chosen item: equip, remove or none
    ReusedItems<EquipItemElement> _items;
    // The star that is shown, and the item that the player has chosen for that star, but perhaps not equipped yet.
    int _starId = 0, _itemId = ZodiacConstant::STAR_EQUIPPED_ITEM_NONE;
};

// One of the rewards that ModalZodiacShowRewards lists.
class ZodiacRewardUI : public engine::Component {
public:
    void SetData(const ResourceItem& item);
    Ref<Object> holderStar, arrowEnhance, newText;  // arrowEnhance: shown for a star that was found before and now gains levels
    Ref<Image> iconReward;
    // itemNameTxt: a heading that says whether the star is new or was found before. itemDescriptionTxt: the name of the star. Other rewards have a
    // fixed text in both.
    Ref<Text> valueTxt, itemNameTxt, itemDescriptionTxt;
    DESCRIBE(ZodiacRewardUI, holderStar, arrowEnhance, newText, iconReward, valueTxt, itemNameTxt, itemDescriptionTxt)
};

// Lists the rewards of a roll.
class ModalZodiacShowRewards : public Modal {
public:
    Task<> Initialize(Args args) override;
    void DidPushEnter(Args args) override;
    float scrollTime = 1.5f;
    Ref<ZodiacRewardUI> rewardElement;
    Ref<ScrollView> scroll;
    Ref<Toggle> skipAnim;
    DESCRIBE(ModalZodiacShowRewards, scrollTime, rewardElement, scroll, skipAnim)

private:
    ReusedItems<ZodiacRewardUI> _rewards;
    engine::Tween _scrolling;
};

// A row of the help's tables: a level and its bonuses, or a reward and its chance.
class ZodiacInstructionRow : public engine::Component {
public:
    Ref<Image> icon;
    Ref<Text> firstTxt, secondTxt, thirdTxt;
    DESCRIBE(ZodiacInstructionRow, (icon, Optional), firstTxt, secondTxt, (thirdTxt, Optional))
};

// Explains the zodiac: its rules, the bonuses of each level and the chance of each reward.
class ModalZodiacInstruction : public Modal {
public:
    Task<> Initialize(Args args) override;
    std::vector<Ref<Object>> pages;
    Ref<ZodiacInstructionRow> levelElement, gachaElement;  // templates for the rows of the levels' bonuses, and of the rewards' chances
    Ref<Button> nextBtn, closeBtn;
    DESCRIBE(ModalZodiacInstruction, pages, levelElement, gachaElement, nextBtn, closeBtn)

private:
    void ShowPage(size_t page);
    size_t _page = 0;
    ReusedItems<ZodiacInstructionRow> _levels, _chances;
};

// Offers packs with more tickets. The cards of the packs in its template hide themselves while they are not for sale.
class ModalNotEnoughZodiacTicket : public Modal {
public:
    DESCRIBE(ModalNotEnoughZodiacTicket)
};

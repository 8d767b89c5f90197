#pragma once
#include "engine/particles.h"
#include "engine/tween.h"
#include "heroes/collectible/collectible_card.h"
#include "heroes/hero_service.h"
#include "uikit/progress.h"

// Shows a lasting bonus of a hero as a badge. A locked badge is grey and names the level that unlocks it. A tap explains the bonus.
class HeroEffectItem : public engine::Component {
public:
    void Show(EffectType effect, int targetId, bool isUnlocked, int fromLevel, Action onClickAction);
    Ref<Image> icon;
    Ref<Object> lockObj, boardPoint;  // boardPoint: the position at which the board with the explanation points
    Ref<Text> levelTxt;               // the hero's level that opens the bonus
    Ref<Text> starTxt;                // only on the badge of the ascension: its number of stars
    Ref<Button> seeDetailBtn;
    DESCRIBE(HeroEffectItem, icon, lockObj, boardPoint, levelTxt, (starTxt, Optional), seeDetailBtn)
};

class HeroSkillItemUI : public engine::Component {
public:
    void InitData(int heroId, bool isUnlocked);
    Ref<Image> icon;
    Ref<Text> descriptionTxt;
    Ref<Object> lockObj;
    DESCRIBE(HeroSkillItemUI, icon, descriptionTxt, lockObj)
};

// The small board that explains the badge that was tapped. A second tap on the same badge hides it.
class HeroOwnedEffectInfo : public engine::Component {
public:
    // Shows the effect's description at `position`, or hides it if it is shown already.
    void OnClickOwnedEffect(const Player::HeroOwnedEffectLevelCsv& data, const Object& position);
    void OnClickAscension(const Player::HeroAscensionConfigCsv& data, const Object& position);  // explains what an ascension brings
    void OnClickHeroSkillLock(int level, const Object& position);  // says at which level the hero learns the skill
    void TurnOffBoard();                                           // hides the explanation
    // The boards that explain a badge. Only one is shown: _boardLeft for badges further left, _boardRight for the others.
    Ref<Object> _boardLeft, _boardRight;
    Ref<Text> leftTxt, rightTxt;  // the texts on the two boards
    DESCRIBE(HeroOwnedEffectInfo, _boardLeft, _boardRight, leftTxt, rightTxt)

protected:
    void Created() override { TurnOffBoard(); }

private:
    // What _ownedEffectLevel holds when no bonus is being explained (NONE), or the bonus of an ascension (ASCENSION). The bonuses of levels up
    // to LAST_LEVEL_ON_LEFT_BOARD are explained on the left board, those of higher levels on the right one.
    static constexpr int NONE = -1, ASCENSION = -2, LAST_LEVEL_ON_LEFT_BOARD = 50;
    void Show(bool left, const std::string& text, const Object& position);
    int _ownedEffectLevel = NONE;  // the hero's level that unlocks the explained bonus; ASCENSION: the bonus for ascending
};

// Shows everything about one hero, owned or not. Changes nothing.
class HeroDetailUI : public engine::Component {
public:
    void InitData(const PlayerHero& playerHero);
    void ReloadData(const PlayerHero& playerHero);  // reloads only what depends on the hero's level
    void CelebrateLevel();                          // lets the hero hop, with sparks and a sound, when his level has risen
    static void ShowLevel(ProcessLevelDetailUI& process, const PlayerHero& playerHero);

    Ref<engine::PuppetView> _heroSpine;
    Ref<Text> _heroNameTxt, heroRarityTxt, storyTxt;
    Ref<Text> storyBelow;  // the hero's story; only on pages with room for it
    Ref<Image> heroClass, rarityImg;
    Ref<ProcessLevelDetailUI> _processLevelDetail;  // the hero's level, and the progress towards the next one
    Ref<HeroOwnedEffectInfo> _heroOwnedEffectInfo;
    Ref<HeroSkillItemUI> _skillDetail;
    Ref<Button> skillLockBtn, storyBtn, storyObj;  // storyObj: the hero's story, which a tap hides
    Ref<HeroEffectItem> ascensionEffectItem;
    std::vector<Ref<HeroEffectItem>> ownedEffectItems;
    Ref<engine::Particles> cheers;  // played when the hero's level has risen
    DESCRIBE(HeroDetailUI, _heroSpine, _heroNameTxt, heroRarityTxt, storyTxt, (storyBelow, Optional), heroClass, rarityImg,
        _processLevelDetail, _heroOwnedEffectInfo, _skillDetail, skillLockBtn, storyBtn, storyObj, ascensionEffectItem, ownedEffectItems,
        (cheers, Optional))

protected:
    void Created() override;

private:
    engine::Tween _hop;
    engine::Vec2 _positionBeforeHop;
};

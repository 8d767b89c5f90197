#pragma once
// Functions through which a subsystem asks another one that depends on it, and whose headers it therefore must not include. The one that is
// asked sets the answer in its Register:
//
//   Asked().maxCampaignStage = [] { return PlayerService::Of<CampaignService>().GetMaxStage(); };
//
// Until then the answer is "none": 0, false, an empty text, nothing done. AnswerOr() returns its first argument instead. Once the
// collection that a question is about has a service (questions.cpp knows which), a question without an answer is an error in the log.
#include <functional>
#include <optional>
#include <string>

#include "engine/widgets.h"
#include "foundation/rarity_enum.h"
#include "foundation/singleton.h"

enum class ResourceType : int32_t;
enum class EnhanceStatType : int32_t;
struct ResourceItem;
class BigNumber;

// The part of a Question that does not depend on its type.
struct AnyQuestion {
    const char* collection = nullptr;  // the name of the saved collection from which the answer comes
    void ReportUnanswered() const;     // logs an error if the service that should answer exists, but has set no function for it
};

template <class>
class Question;
template <class R, class... A>
class Question<R(A...)> : public AnyQuestion {  // a call to a function that another subsystem has set
public:
    template <class F>
    void operator=(F answer) {
        _answer = std::move(answer);
    }
    explicit operator bool() const { return static_cast<bool>(_answer); }  // whether a function that answers has been set
    R operator()(A... about) const {
        if (_answer) return _answer(about...);
        return ReportUnanswered(), R();
    }
    // Returns `none` when no function has been set.
    template <class None>
    R AnswerOr(None none, A... about) const {
        if (_answer) return _answer(about...);
        return ReportUnanswered(), none;
    }

private:
    std::function<R(A...)> _answer;
};

// A piece that the hero wears, as his page shows it.
struct WornPiece {
    int id = -1, level = 0;  // for a ring, `id` is the id of its skill
    RarityEnum rarity = RarityEnum::none;
    int star = 0;  // how often a ring has been enhanced; 0 for weapons and armour
};

struct Questions {
    Questions();  // notes for each question from which of the player's saved collections its answer comes
    ~Questions();
    std::function<bool(std::string_view collection)> hasService;

    // how far the player has come
    Question<int()> currentMainQuestId, maxCampaignStage, miniGameFloor, totalResearchLevel, traitDungeonLevel;
    Question<int(int mode)> dungeonLevel;                // the level that the player has reached in the dungeon; `mode` is a GameplayMode
    Question<int(int pool)> gachaPulls;                  // all pulls ever from this pool, a GachaType
    Question<int()> clearedTowerCells;                   // cells of the tower that were cleared of fog, ever
    Question<std::optional<int>(int landId)> landLevel;  // none: the land is still locked
    Question<std::string()> relicsDiscovered;            // "3/28"
    Question<bool()> isAnyArtifactUnlocked;
    Question<std::string(int stage)> stageLabel;                           // "Whispering Wood 3-7"
    Question<std::optional<WornPiece>()> wornWeapon, wornArmor, wornRing;  // what the hero wears; none: nothing of this kind
    // The sum of the heroes' levels and the current stage in the device's save (isLocal) or the cloud's, for the player's choice between the two.
    Question<int(bool isLocal)> heroLevelsInSave, stageInSave;
    Question<void()> chooseCopy;  // asks the player which copy he wants to keep, when another device has gone on with the same game

    // what the player owns or has bought, and what the shop and the passes offer
    Question<bool(int heroId)> isHeroOwned;
    Question<bool()> hasRemovedAds, hasClaimedFirstPurchase, hasBattlePass, hasFlameBornPass;
    Question<bool()> canBattlePassLevelUp,
        canFlameBornPassLevelUp;  // whether the pass is below its top level, and so still takes experience
    // Whether the hero can be got from the shop's bundles, from the battle pass or from the flame pass.
    Question<bool(int heroId)> isHeroInShopBundle, isHeroInBattlePass, isHeroInFlameBornPass;
    Question<std::optional<double>()> surpriseGiftSeconds;  // seconds until the offer of the surprise pack ends; none: no such offer

    // Show the player a message, rewards or a question. UIService calls these functions.
    Question<void(const BigNumber& power)> showToastPower;
    // showPreviewReward: lists rewards that the player can win, and gives none.
    Question<void(const std::vector<ResourceItem>& rewards)> showToastRewards, showPreviewReward, showMiniGameRewards;
    Question<void(const ResourceItem& reward)> showReward;  // shows the reward as a toast
    Question<void(const std::vector<ResourceItem>& rewards, bool checkCondition, bool useActivity, bool useToast)> showRewards;
    // Opens the dialog in which the player chooses how many fights to win without fighting ("sweep"). onSweep gets the chosen number.
    Question<engine::Task<>(std::function<void(int)> onSweep, const ResourceItem& resourceItem, int sweepAdQuantity, std::string title,
        std::string description, std::string sweepButtonName)>
        openSweepConfirm;

    // answers and actions of single features
    Question<std::vector<ResourceItem>()> droppedLetters;  // what a won dungeon gives in addition while the letter event runs
    Question<bool()> isDiaryOpen;                          // whether the thirty days of the player's diary are running
    Question<void()> trackFirstOpen;                       // tells the attribution service of a new player
    // Corrects the time of a purchase that was noted by a wrong clock.
    Question<void(const std::string& payment, engine::DateTime at)> setPaymentTime;
    Question<void(int points)> earnMasteryPoints, earnAscensionPoints;  // give the player points for the talent trees
    // Opens the preview of a thing. The flags say whether it is a reward of the battle pass, or of the flame-born pass.
    Question<void(ResourceType type, int id, bool previewHeroBp, bool previewHeroFlameBornPass)> showPreview;
    Question<void(EnhanceStatType line)> pointAtStat;  // shows the tutorial's hand at this line of the stats for a moment
    Question<void()> openAngryGiantShop;               // opens the shop of the angry giant's event, or the result of its last season
    Question<engine::Vec2()> goldCounter, gemCounter;  // where coins and gems fly to, on the screen
};

// The functions through which subsystems ask one another. Asked().landLevel(3) returns the answer of the subsystem that keeps the lands.
inline Questions& Asked() { return Singleton::Of<Questions>(); }

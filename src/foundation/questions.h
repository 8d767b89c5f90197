#pragma once
// What a subsystem asks of one that stands above it. Whoever owns the answer gives it in its Register:
//
//   Asked().maxCampaignStage = [] { return PlayerService::Of<CampaignService>().GetMaxStage(); };
//
// Until then the answer is "none": 0, false, an empty text, nothing done. `Or` has another answer for that case. Once the collection
// it is about has a service, a question without an answer is an error in the log.
#include <functional>
#include <optional>
#include <string>

#include "engine/widgets.h"
#include "foundation/rarity_enum.h"
#include "foundation/singleton.h"

enum class ResourceType : int32_t;
enum class EnhanceStatType : int32_t;

void ReportUnanswered(const char* collection);

template <class>
class Question;
template <class R, class... A>
class Question<R(A...)> {
public:
    explicit Question(const char* collection = nullptr) : _collection(collection) {}
    template <class F>
    void operator=(F answer) { _answer = std::move(answer); }
    explicit operator bool() const { return static_cast<bool>(_answer); }  // whether anybody answers
    R operator()(A... about) const {
        if (_answer) return _answer(about...);
        return ReportUnanswered(_collection), R();
    }
    template <class None>
    R Or(None none, A... about) const {
        if (_answer) return _answer(about...);
        return ReportUnanswered(_collection), none;
    }

private:
    const char* _collection;  // the player's, which the answer is about
    std::function<R(A...)> _answer;
};

// A piece that the hero wears, as his page shows it.
struct WornPiece {
    int id = -1, level = 0;  // of a ring: the id of its skill
    RarityEnum rarity = RarityEnum::none;
    int star = 0;
};

struct Questions {
    std::function<bool(std::string_view collection)> hasService = [](std::string_view) { return false; };

    // how far the player has come
    Question<int()> currentMainQuestId{"player_quests"}, maxCampaignStage{"player_campaign"}, miniGameFloor{"player_minigame"};
    Question<int()> totalResearchLevel{"player_research"}, traitDungeonLevel{"player_dungeons"};
    Question<std::string()> relicsDiscovered{"player_relics"};  // "3/28"
    Question<bool()> isAnyArtifactUnlocked{"player_artifact"}, isInAnyTutorial{"player_tutorials"};
    Question<std::string(int stage)> stageLabel{"player_campaign"};  // "Whispering Wood 3-7"
    Question<std::optional<WornPiece>()> wornWeapon{"player_gears"}, wornArmor{"player_gears"}, wornRing{"player_rings"};
    // one of the two copies of his game between which he chooses
    Question<int(bool isLocal)> heroLevelsOfCopy{"player_heroes"}, stageOfCopy{"player_campaign"};
    Question<void()> chooseCopy;                               // while he plays: another device went on with his game

    // what the shop and its passes sell and have sold
    Question<bool()> isWithoutAds{"player_ads"}, hasClaimedFirstPurchase{"player_shop"}, hasBattlePass{"player_battle_pass"}, hasFlameBornPass{"player_flame_born_pass"};
    Question<bool(int heroId)> isHeroInShopBundle{"player_shop"}, isHeroInBattlePass{"player_battle_pass"}, isHeroInFlameBornPass{"player_flame_born_pass"};
    Question<std::optional<double>()> surpriseGiftSeconds{"player_shop"};  // left of the surprise pack to offer; none: there is no such pack

    // what happens elsewhere
    Question<void()> tellFirstOpen;                            // somebody has begun to play
    Question<void(int points)> earnMasteryPoints{"player_mastery"}, earnAscensionPoints{"player_mastery"};
    Question<void(ResourceType type, int id, bool previewHeroBp, bool previewHeroFlameBornPass)> showPreview;
    Question<void(EnhanceStatType line)> pointAtStat;          // with the hand, for a moment
    Question<engine::Vec2()> goldCounter;                      // where coins fly to, on the screen
};

inline Questions& Asked() { return Singleton::Of<Questions>(); }

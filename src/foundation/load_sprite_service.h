#pragma once
// Finds the picture of a value of the game: LoadSpriteService::LoadHeroIcon(101), LoadCurrencyIcon(MoneyType::gem). Which sprite of
// which atlas that is stands in assets/tables/Utils.SpriteLookupData: one row for each name below.
#include <string>
#include <type_traits>

#include "engine/describe.h"
#include "engine/draw/atlas.h"
#include "foundation/rarity_enum.h"

using engine::Sprite;

class LoadSpriteService;

// A function that finds pictures by one row of the table: LoadHeroIcon(101). Its arguments fill the places in the sprite's name, such as "{0}".
// Returns null when the atlas lacks the sprite.
class SpriteLookup {
public:
    constexpr explicit SpriteLookup(const char* name) : _name(name) {}
    template <class... A>
    const Sprite* operator()(const A&... values) const {
        return Find({ToText(values)...});
    }

private:
    template <class T>
    static std::string ToText(const T& value) {
        if constexpr (std::is_same_v<T, bool>) return value ? "up" : "down";
        else if constexpr (std::is_enum_v<T>) return std::string(engine::EnumName(value));
        else if constexpr (std::is_integral_v<T>) return std::to_string(value);
        else return std::string(value);
    }
    const Sprite* Find(std::initializer_list<std::string> words) const;
    const char* _name;
};

class LoadSpriteService {
public:
    static constexpr SpriteLookup LoadHeroIcon{"hero"};
    static constexpr SpriteLookup LoadHeroSkillIcon{"hero_skill"};
    static constexpr SpriteLookup LoadHeroRarityIcon{"hero_rarity"};
    static constexpr SpriteLookup LoadTraitRarityIcon{"trait_rarity"};
    static constexpr SpriteLookup LoadHolderRaritySprite{"holder_rarity"};  // the frame in the colour of a rarity
    static constexpr SpriteLookup LoadItemFrame{"holder_item"};  // the frame of a reward that has no rarity: "money" or "special"
    static constexpr SpriteLookup LoadSkillIconSquare{"skill_square"};
    static constexpr SpriteLookup LoadSkillIconCircle{"skill_circle"};
    static constexpr SpriteLookup LoadPetIcon{"pet"};
    static constexpr SpriteLookup LoadWeaponIcon{"weapon"};
    static constexpr SpriteLookup LoadArmorIcon{"armor"};
    static constexpr SpriteLookup LoadWeaponOutline{"weapon_outline"};
    static constexpr SpriteLookup LoadArmorOutline{"armor_outline"};
    static constexpr SpriteLookup LoadRingIcon{"ring"};
    static constexpr SpriteLookup LoadMasteryNodeIcon{"mastery_node"};
    static constexpr SpriteLookup LoadRelicIcon{"relic"};
    static constexpr SpriteLookup LoadArtifactIcon{"artifact"};
    static constexpr SpriteLookup LoadIconType{"type"};
    static constexpr SpriteLookup LoadStatIcon{"stat"};
    static constexpr SpriteLookup LoadCurrencyIcon{"currency"};
    static constexpr SpriteLookup LoadTowerChestIcon{"tower_chest"};
    static constexpr SpriteLookup LoadGachaChestIcon{"gacha_chest"};
    static constexpr SpriteLookup LoadTraitSynergyIcon{"trait_synergy"};
    static constexpr SpriteLookup LoadAngryGiantRankIcon{"angry_giant_rank"};
    static constexpr SpriteLookup LoadAngryGiantPositionIcon{"angry_giant_position"};  // by the place in the ranking
    static constexpr SpriteLookup LoadShopSpecialBackground{"shop_special_background"};
    static constexpr SpriteLookup LoadShopBundleTitle{"shop_bundle_title"};
    static constexpr SpriteLookup LoadDungeonBackground{"dungeon_background"};
    static constexpr SpriteLookup LoadRingDungeonModeImage{"ring_dungeon_mode"};
    static constexpr SpriteLookup LoadPowerUpIcon{"power"};
    static constexpr SpriteLookup LoadPowerArrowIcon{"power_arrow"};
    static constexpr SpriteLookup LoadAutoBoosterIcon{"auto_booster"};
    static constexpr SpriteLookup LoadBoosterIconActive{"booster_active"};
    static constexpr SpriteLookup LoadBoosterIconDeactive{"booster_deactive"};
    static constexpr SpriteLookup LoadMinerIconItemNonConsumable{"miner_non_consumable"};
    static constexpr SpriteLookup LoadMinerIconItemConsumable{"miner_consumable"};
    static constexpr SpriteLookup LoadMinerIconPower{"miner_power"};  // the icon of a lasting tool of the mine, beside the tool's level
    static constexpr SpriteLookup LoadMineIconMoney{"miner_money"};
    static constexpr SpriteLookup LoadObstacle{"obstacle"};
    static constexpr SpriteLookup LoadWorldLandClass{"world_land_class"};  // the icon of a hero's or a land's class
    static constexpr SpriteLookup LoadLandIcon{"land"};
    static constexpr SpriteLookup LoadZodiacStarRarity{"zodiac_star_rarity"};
    static constexpr SpriteLookup LoadEvenLetter{"event_letter"};
    static constexpr SpriteLookup LoadEventLetterTicket{"event_letter_ticket"};
    static constexpr SpriteLookup LoadLeaderboardIconDifficulty{"leaderboard_difficulty"};
    static constexpr SpriteLookup LoadBattlePassExp{"battle_pass_exp"};
    static constexpr SpriteLookup LoadFlameBornPassExp{"flame_born_pass_exp"};
    static constexpr SpriteLookup LoadIconIncrease{"increase"};  // the icon of a bonus that a purchase brings
    static constexpr SpriteLookup LoadHeroBannerBattlePass{"hero_banner_battle_pass"};
    static constexpr SpriteLookup LoadRemoveAdIcon{"remove_ad"};
    static constexpr SpriteLookup LoadAllDungeonKeyIcon{"all_dungeon_key"};  // for the reward that brings a key for each dungeon

    static const Sprite* LoadLeaderboardHolderRank(int position);  // all positions from the fourth on share one picture
    static const Sprite* LoadZodiacStar(int starId);
    // The picture of a reward: that of the thing with this id, or of its kind if all things of the kind share one.
    template <class ResourceType>
    static const Sprite* LoadIcon(ResourceType resourceType, int id) {
        return LoadIconOf(engine::EnumName(resourceType), id);
    }

    // Lets a lookup find the members of an enum by their numbers, too: UseEnumNames("currency", MoneyType{}) makes LoadCurrencyIcon(0) the same as
    // LoadCurrencyIcon(MoneyType::gold). Called in the Register of the subsystem that owns the enum.
    template <class E>
    static void UseEnumNames(const char* lookup, E) {
        UseEnumNamesOf(lookup, EnumInfoOf(E{}));
    }
    static void UseEnumNamesOf(const char* lookup, const engine::EnumInfo& names);
    static void SetStarRarity(RarityEnum (*rarityOfStar)(int starId));

    static const Sprite* LoadSprite(std::string_view name, std::string_view atlas);
    static const Sprite* LoadSprite(std::string_view name);  // from the atlas "standalone"

private:
    static const Sprite* LoadIconOf(std::string_view resourceType, int id);
};

// How rare a reward is, and the colour that says so. The subsystem that owns a kind of reward registers how rare its ids are.
struct RarityService {
    template <class ResourceType>
    static RarityEnum GetRarity(ResourceType resourceType, int resourceId) {
        return GetRarityOf(engine::EnumName(resourceType), resourceId);
    }
    template <class ResourceType>
    static void Register(ResourceType resourceType, RarityEnum (*rarityOf)(int resourceId)) {
        RegisterKind(engine::EnumName(resourceType), rarityOf);
    }
    template <class HeroRarityType>
    static RarityEnum ConvertHeroRarity(HeroRarityType heroRarityType) {
        return FromHeroRarity(engine::EnumName(heroRarityType));
    }
    static std::string GetColorHexCode(RarityEnum rarity);
    static engine::Color GetColor(RarityEnum rarity);

private:
    static RarityEnum GetRarityOf(std::string_view resourceType, int resourceId);
    static void RegisterKind(std::string_view resourceType, RarityEnum (*rarityOf)(int resourceId));
    static RarityEnum FromHeroRarity(std::string_view name);
};

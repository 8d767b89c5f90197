#pragma once
// From a value of the game to its picture: LoadSpriteService::LoadHeroIcon(101), LoadCurrencyIcon(MoneyType::gem). Which sprite of
// which atlas that is stands in assets/tables/Utils.SpriteLookupData: one row for each name below.
#include <string>
#include <type_traits>

#include "engine/describe.h"
#include "engine/draw/atlas.h"
#include "foundation/rarity_enum.h"

using engine::Sprite;

class LoadSpriteService;

// One way to look a picture up. None when the atlas lacks it; a check of all assets lists what was missing.
class SpriteLookup {
public:
    constexpr explicit SpriteLookup(const char* name) : _name(name) {}
    template <class... A>
    const Sprite* operator()(const A&... values) const { return Find({Word(values)...}); }

private:
    template <class T>
    static std::string Word(const T& value) {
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
    static constexpr SpriteLookup LoadHeroIcon{"hero"}, LoadHeroSkillIcon{"hero_skill"}, LoadHeroRarityIcon{"hero_rarity"}, LoadTraitRarityIcon{"trait_rarity"},
        LoadHolderRaritySprite{"holder_rarity"}, LoadHolderItem{"holder_item"}, LoadSkillIconSquare{"skill_square"}, LoadSkillIconCircle{"skill_circle"}, LoadPetIcon{"pet"}, LoadWeaponIcon{"weapon"},
        LoadArmorIcon{"armor"}, LoadWeaponOutline{"weapon_outline"}, LoadArmorOutline{"armor_outline"}, LoadRingIcon{"ring"}, LoadMasteryNodeIcon{"mastery_node"}, LoadRelicIcon{"relic"}, LoadArtifactIcon{"artifact"}, LoadIconType{"type"}, LoadStatIcon{"stat"},
        LoadCurrencyIcon{"currency"}, LoadTowerChestIcon{"tower_chest"}, LoadGachaChestIcon{"gacha_chest"}, LoadTraitSynergyIcon{"trait_synergy"}, LoadAngryGiantRankIcon{"angry_giant_rank"},
        LoadAngryGiantPositionIcon{"angry_giant_position"}, LoadShopSpecialBackground{"shop_special_background"}, LoadShopBundleTitle{"shop_bundle_title"},
        LoadDungeonBackground{"dungeon_background"}, LoadRingDungeonModeImage{"ring_dungeon_mode"}, LoadPowerUpIcon{"power"}, LoadPowerArrowIcon{"power_arrow"}, LoadAutoBoosterIcon{"auto_booster"},
        LoadBoosterIconActive{"booster_active"}, LoadBoosterIconDeactive{"booster_deactive"}, LoadMinerIconItemNonConsumable{"miner_non_consumable"},
        LoadMinerIconItemConsumable{"miner_consumable"}, LoadMinerIconPower{"miner_power"}, LoadMineIconMoney{"miner_money"}, LoadObstacle{"obstacle"}, LoadWorldLandClass{"world_land_class"},
        LoadLandIcon{"land"}, LoadZodiacStarRarity{"zodiac_star_rarity"}, LoadEvenLetter{"event_letter"}, LoadEventLetterTicket{"event_letter_ticket"},
        LoadLeaderboardIconDifficulty{"leaderboard_difficulty"}, LoadBattlePassExp{"battle_pass_exp"}, LoadFlameBornPassExp{"flame_born_pass_exp"}, LoadIconIncrease{"increase"},
        LoadHeroBannerBattlePass{"hero_banner_battle_pass"}, LoadRemoveAdIcon{"remove_ad"}, LoadAllDungeonKeyIcon{"all_dungeon_key"};

    static const Sprite* LoadLeaderboardHolderRank(int position);  // all behind the third share one
    static const Sprite* LoadZodiacStar(int starId);
    // The picture of a line of reward, by the name of its kind.
    template <class ResourceType>
    static const Sprite* LoadIcon(ResourceType resourceType, int id) { return LoadIconOf(engine::EnumName(resourceType), id); }

    // Lets ids stand for the members of an enum in one lookup: its owner says so in its Register, as UseNames("currency", MoneyType{}).
    template <class E>
    static void UseNames(const char* lookup, E) { UseNamesOf(lookup, EnumInfoOf(E{})); }
    static void UseNamesOf(const char* lookup, const engine::EnumInfo& names);
    static void SetStarRarity(RarityEnum (*rarityOfStar)(int starId));

    static const Sprite* LoadSprite(std::string_view name, std::string_view atlas);
    static const Sprite* LoadSprite(std::string_view name);        // one that stands alone

private:
    static const Sprite* LoadIconOf(std::string_view resourceType, int id);
};

// How rare a reward is, and the colour that says so. Who owns a kind of thing registers how rare its ids are.
struct RarityService {
    template <class ResourceType>
    static RarityEnum GetRarity(ResourceType resourceType, int resourceId) { return GetRarityOf(engine::EnumName(resourceType), resourceId); }
    template <class ResourceType>
    static void Register(ResourceType resourceType, RarityEnum (*rarityOf)(int resourceId)) { RegisterKind(engine::EnumName(resourceType), rarityOf); }
    template <class HeroRarityType>
    static RarityEnum ConvertHeroRarity(HeroRarityType heroRarityType) { return FromHeroRarity(engine::EnumName(heroRarityType)); }
    static std::string GetColorHexCode(RarityEnum rarity);
    static engine::Color GetColor(RarityEnum rarity);

private:
    static RarityEnum GetRarityOf(std::string_view resourceType, int resourceId);
    static void RegisterKind(std::string_view resourceType, RarityEnum (*rarityOf)(int resourceId));
    static RarityEnum FromHeroRarity(std::string_view name);
};

#pragma once
#include <map>
#include <vector>

#include "economy/big_number.h"
#include "economy/money_type.h"
#include "foundation/rarity_enum.h"

struct GachaConstant {
    static constexpr int MAX_LEVEL_GACHA = 20;
    static constexpr int MAX_GACHA_AD_LEVEL = 35;  // no summons by ad has more pulls
    static constexpr double MINUTES_BETWEEN_ADS = 10;
};

struct GachaSourceId {
    static constexpr const char* GACHA_11 = "gacha_11";  // a summons with 11 pulls, in reports
    static constexpr const char* GACHA_35 = "gacha_35";  // a summons with 35 pulls, in reports
    static constexpr const char* GACHA_ADS = "gacha_ads";
};

namespace Gacha {

// How many pulls it takes to raise a pool of summons to a level.
struct GachaLevelConfig {
    int32_t summonLevel = 0;
    int32_t summonRequire = 0;  // pulls that it takes to rise from the level before to this one
    DESCRIBE(GachaLevelConfig, summonLevel, summonRequire)
};

// The chance that a pull brings this rarity.
struct RateRarityConfig {
    RarityEnum rarity = RarityEnum::common;
    float rate = 0;  // in percent
    DESCRIBE(RateRarityConfig, rarity, rate)
};

// The chance of each rarity at a summon level. All levels name the same rarities in the same order.
struct GachaRateConfig {
    int32_t summonLevel = 0;
    std::vector<RateRarityConfig> rateRarityConfigs;

    RarityEnum GetRarityGacha() const;  // draws one of the rarities by their rates
    DESCRIBE(GachaRateConfig, summonLevel, rateRarityConfigs)
};

struct GachaGeneralConfig {
    int32_t numberOfGachaNormal = 0, numberOfGachaPremium = 0;  // pulls of a small and of a large summons
    int32_t numberOfGachaByAdsMin = 0;                          // pulls that the first ad brings; each later ad brings one more
    int32_t maxNumberOfWatchAds = 0;                            // a day, for each pool
    DESCRIBE(GachaGeneralConfig, numberOfGachaNormal, numberOfGachaPremium, numberOfGachaByAdsMin, maxNumberOfWatchAds)
};

struct GachaPriceConfig {
    MoneyType moneyType = MoneyType::gem;
    std::vector<Unit> priceUnit;  // the price, as the parts of a BigNumber
    BigNumber GetPrice() const { return BigNumber(priceUnit); }
    DESCRIBE(GachaPriceConfig, moneyType, (priceUnit, Columns("price_{0}")))
};

class GachaConfigData {
public:
    static const GachaConfigData& Load();
    void Convert();  // called after loading: fills the maps from the rows

    int GetLevelGacha(int numberSummon, int& expLeft) const;  // expLeft: pulls made since that level was reached
    // Pulls needed to rise from `summonLevel` to the next level; for the last level, those needed to rise to it from the level before.
    int GetGachaLevelUpRequire(int summonLevel) const;
    int GetPullsToReachLevel(int summonLevel) const;                   // all pulls that it takes to reach this level
    const GachaRateConfig& GetGachaRateConfig(int summonLevel) const;  // beyond the table: its nearest row
    std::vector<GachaRateConfig> GetGachaRateConfigs() const;
    int MaxGachaLevel() const { return _maxGachaLevel; }
    int NumberOfGachaNormal() const { return _generalConfig.numberOfGachaNormal; }      // pulls of a small summons
    int NumberOfGachaPremium() const { return _generalConfig.numberOfGachaPremium; }    // pulls of a large summons
    int NumberOfGachaByAdsMin() const { return _generalConfig.numberOfGachaByAdsMin; }  // pulls that the first ad brings
    int MaxNumberOfWatchAds() const { return _generalConfig.maxNumberOfWatchAds; }      // a day, for each pool
    const GachaPriceConfig& GetPriceNormalGacha() const { return _normalPrice; }        // the price of a small summons
    const GachaPriceConfig& GetPricePremiumGacha() const { return _premiumPrice; }      // the price of a large summons

private:
    std::map<int, GachaLevelConfig> _levelMap;  // by summon level
    std::map<int, GachaRateConfig> _rateMap;    // by summon level
    int _maxGachaLevel = 1;
    GachaGeneralConfig _generalConfig;
    GachaPriceConfig _normalPrice, _premiumPrice;  // of a small and of a large summons

    std::vector<GachaLevelConfig> levels;
    std::vector<GachaRateConfig> rates;
    std::vector<GachaGeneralConfig> general;                  // only the first row is used
    std::vector<GachaPriceConfig> priceNormal, pricePremium;  // of a small and of a large summons; only the first row is used
    DESCRIBE(GachaConfigData, levels, rates, general, priceNormal, pricePremium)
};

}  // namespace Gacha

namespace GachaChest {

// A chest whose contents are drawn from the summons when the player opens it.
struct GachaChestData {
    int32_t id = 0;        // a GachaChestType
    int32_t quantity = 0;  // how many things are drawn when the chest is opened
    DESCRIBE(GachaChestData, id, quantity)
};

struct GachaChestConfigData {
    std::vector<GachaChestData> chests;
    int GetAmountGacha(int id) const;  // how many things are drawn when the chest with this id is opened
    DESCRIBE(GachaChestConfigData, chests)
};

}  // namespace GachaChest

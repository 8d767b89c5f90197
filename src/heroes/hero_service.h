#pragma once
#include "economy/money_service.h"
#include "foundation/result_code.h"
#include "heroes/player_hero_collection.h"
#include "playerdata/player_service.h"
#include "uikit/ad_limit.h"

// Keeps the heroes whom the player owns, their levels, and which of them fights. A hero gains experience from shards. Some levels are bought with
// elder stones instead. At a gate (a level in the table of ascensions) he has to ascend. That brings a lasting bonus, even while another hero
// fights. Prices are taken once, after every check has passed.
class HeroService final : public PlayerServiceOf<PlayerHeroCollection> {
public:
    HeroService();
    void Initialize() override;
    void UpdatePlayerCollection() override;

    // ---- owned heroes
    int GetHeroUsing() { return GetRecord().HeroUsing; }
    std::optional<PlayerHero> GetPlayerHeroUsing();
    PlayerHero GetPlayerHero(int heroId) { return GetRecord().GetPlayerHero(heroId); }
    bool IsHeroOwned(int heroId) { return GetRecord().IsHeroOwned(heroId); }
    bool IsHeroEquipped(int heroId) { return heroId == GetHeroUsing(); }
    int GetHeroLevel(int heroId) { return GetRecord().GetHeroLevel(heroId); }
    int GetTotalHeroLevel() { return GetRecord().GetTotalHeroLevel(); }
    int GetTimesTrained();         // derived from the heroes' experience, plus one for each owned hero
    int GetTotalMasteryPoint();    // the mastery points that the heroes' levels have brought, spent or not
    int GetTotalAscensionPoint();  // points earned by all heroes, spent or not: one for each level above MASTERY_LEVELS
    // Whether the heroes have brought more points than play can bring.
    bool IsCheatHero() { return GetTotalMasteryPoint() + GetTotalAscensionPoint() > 2400; }
    std::vector<int> GetAllHeroesOwned();
    int GetHeroOwnedCount() { return static_cast<int>(GetRecord().HeroOwned.size()); }
    int GetMaxHeroCount() const { return static_cast<int>(_config->heroDetailConfigMap.size()); }
    std::vector<Player::HeroDetailConfigCsv> GetAllHeroesDetails() const { return _config->GetAllHeroesDetails(); }
    bool GetHeroDetailCsv(int heroId, Player::HeroDetailConfigCsv& row) const { return _config->TryGetHeroDetailConfigCsv(heroId, row); }
    HeroRarityType GetHeroRarity(int heroId) const { return _config->GetHeroRarity(heroId); }
    bool GetHeroUnlockCondition(int heroId, Player::HeroUnlockConditionCsv& row) const;  // false: the table has no row for the hero
    const Player::HeroConfigData& HeroConfigData() const { return *_config; }

    // ---- bonuses and skills of heroes
    std::vector<EffectData> GetAllActiveHeroOwnedEffects() const { return _ownedEffects; }
    bool TryGetHeroSkillConfig(int heroId, Player::HeroSkillConfigCsv& row) const;  // the cooldown already includes the player's bonuses
    bool IsHeroSkillUnlocked(int heroId);
    std::string GetHeroSkillDescription(int heroId) const;
    void ReloadHeroOwnedEffects();
    void CheckCanUnlockNewOwnedEffect(int heroId, int oldLevel, int newLevel);  // reloads the bonuses if the new level may add one

    // ---- raising heroes
    // Whether the hero has the experience for the next level, and has to ascend to reach it.
    bool IsHeroInAscensionStatus(int heroId) {
        int stones;
        return IsHeroInAscensionStatus(heroId, stones);
    }
    // Whether the hero has the experience for the next level, but has to ascend to reach it. Sets how many elder stones the ascension costs.
    bool IsHeroInAscensionStatus(int heroId, int& elderStoneRequire);
    // Whether the hero has the experience for the next level, and that level also costs elder stones. Sets how many.
    bool IsNeedElderStone(int heroId, int& elderStoneRequire);
    bool CanEnhanceHero(int heroId, int elderStoneHave, int expShardHave);
    bool GetNoti();  // whether to show a red dot: the player can raise one of his heroes
    // Makes this hero the one who fights.
    ResultCode OnEquipHero(int heroId);
    // These three take the price and raise the hero. OnEnhanceHeroByElderStone brings no point for mastery or ascension: the player gets that
    // point only when he resets the tree, as a reset counts all levels.
    ResultCode OnEnhanceHero(int heroId);              // by the experience of one shard
    ResultCode OnEnhanceHeroByElderStone(int heroId);  // by one level, for elder stones
    ResultCode OnAscensionHero(int heroId);            // by one level, for the elder stones of the ascension

    // ---- getting heroes and shards
    ResultCode CanBuyHero(int heroId);
    ResultCode BuyHero(int heroId);
    void OnEarnNewHero(int heroId);
    void RememberBoughtHeroes(const std::vector<ResourceItem>& goods);  // remembers that heroes among `goods` were paid for with real money
    AdLimit Ads() { return {_config->heroAdConfigCsv.maxNumberWatchAds, GetRecord().NumberOfWatchAds}; }
    bool CanWatchAd() { return !Ads().IsUsedUp(); }
    int GetExpShardReward() const { return _config->heroAdConfigCsv.expShardAdRewards; }  // shards that an ad brings
    void HandleOnWatchAd(std::function<void(bool isWatched)> callback);  // shows an ad, and gives exp shards if it was watched
    bool IsGetPreviewHeroGift(int heroId);  // whether the player has received the gift for watching this hero's preview
    void GetPreviewHeroGift(int heroId);    // gives the gift for watching a hero's preview, once for each hero
    void CheatLevelHero(int heroId, int level);

private:
    void OnNewDay() override { Ads().BeginDay(); }
    struct LevelGain {  // the levels that a hero can rise now, and the experience that they cost together
        int levelAdd = 0, expNeed = 0;
    };
    // How far a hero of this level can rise with so much experience. Stops where a level costs elder stones or needs an ascension.
    LevelGain CalculateLevelCanEnhance(int level, int expOwnedTotal) const;
    ResultCode CheckCanLevelUp(int heroId);  // fails for a hero who is not owned or has the highest level; does not look at the price
    void FillNewRecord(PlayerHeroCollection& record) override;
    void MendRecord(PlayerHeroCollection& record) override;
    void Spend(MoneyType money, int amount, SpendSource source, int heroId);

    const Player::HeroConfigData* _config = nullptr;
    std::vector<EffectData> _ownedEffects;
};

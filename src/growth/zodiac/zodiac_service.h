#pragma once
#include "economy/effect_service.h"
#include "economy/result_code_with_rewards.h"
#include "growth/zodiac/zodiac_config_data.h"
#include "uikit/ad_limit.h"

// A star of the zodiac that the player owns, and the item that is equipped on it.
struct PlayerStar {
    int32_t Id = 0;
    int32_t Level = 0;  // the number of copies that the player has received
    // The id of the skill, pet, weapon, armour or hero on the star. The star's ZodiacEquipType says which of these it is.
    int32_t EquippedItemId = ZodiacConstant::STAR_EQUIPPED_ITEM_NONE;
    bool HasItem() const { return EquippedItemId != ZodiacConstant::STAR_EQUIPPED_ITEM_NONE; }
    DESCRIBE(PlayerStar, (Id, Key("id")), (Level, Key("level")), (EquippedItemId, Key("equipped_item_id")))
};

struct PlayerZodiacCollection : BasePlayerComponent {
    DateTime TimeRefreshNewDay;       // the day to which WatchAdTicketNumber belongs
    bool PackBuffBought = false;      // whether the player has bought the pack that adds tickets every day
    int32_t WatchAdTicketNumber = 0;  // tickets got for ads today
    int32_t ZodiacLevel = 0, ZodiacExp = 0;
    bool IsSkipAnim = false;
    engine::Dictionary<int32_t, PlayerStar> Stars;

    void OnReceiveStar(int starId, int number, bool& isLevelUp);  // sets isLevelUp to whether the player already had the star
    const PlayerStar* GetPlayerStar(int starId) const { return Stars.Find(starId); }
    DESCRIBE(PlayerZodiacCollection, (TimeRefreshNewDay, Key("time_refresh_new_day")), (PackBuffBought, Key("pack_buff_bought")),
        (WatchAdTicketNumber, Key("watch_ad_ticket_number")), (ZodiacLevel, Key("zodiac_level")), (ZodiacExp, Key("zodiac_exp")),
        (IsSkipAnim, Key("skip_anim")), (Stars, Key("stars")))
};

// The star cloth: twelve figures of stars on a dark cloth. A roll costs a ticket and brings a copy of a star or another reward; each copy
// raises the star's level. A star gives its effect while a fitting thing is equipped on it, a figure once all its stars are found. Every
// morning the tickets are filled up to a fixed number.
class ZodiacService final : public PlayerServiceOf<PlayerZodiacCollection> {
public:
    ZodiacService();
    void Initialize() override;
    void UpdatePlayerCollection() override;
    const Zodiac::ZodiacConfigData& ZodiacConfig() const { return *_config; }

    // ---- rolling
    ResultCodeWithRewards OnRollZodiac(int numberRoll);
    std::vector<ResourceItem> RandomStar(RarityEnum rarity, int number);  // draws stars, but gives none
    bool IsSkipAnim() { return GetRecord().IsSkipAnim; }
    void SetSkipAnim(bool isSkip);  // isSkip: a roll shows its rewards at once, without the animation
    AdLimit TicketAds() { return {ZodiacConstant::ZODIAC_WATCH_AD_TICKET_NUMBER, GetRecord().WatchAdTicketNumber}; }
    bool CanWatchAdGetTicket();
    ResultCode OnWatchAdGetTicket();
    bool IsPackBuffBought() { return GetRecord().PackBuffBought; }  // the pack that brings more tickets a day
    void OnPurchasePackBuff();  // notes that the pack for more tickets a day was bought, and gives those of today

    // ---- the zodiac's level
    int GetZodiacLevel() { return GetRecord().ZodiacLevel; }
    int GetZodiacMaxLevel() const { return _config->GetMaxLevel(); }
    std::pair<int, int> GetZodiacCurrentExpByMaxExp();  // the experience towards the next level, and how much that level takes
    void OnReceiveZodiacExp(int zodiacExp);

    // ---- the stars
    const PlayerStar* GetPlayerStar(int starId) { return GetRecord().GetPlayerStar(starId); }
    bool HaveOwnedAnyStar() { return !GetRecord().Stars.empty(); }
    RarityEnum GetStarRarity(int starId) const;
    bool IsUnLockAllStarInZodiacType(ZodiacType zodiacType);
    void OnReceiveZodiacStar(int starId, int number);

    // ---- things equipped on stars
    std::vector<int> GetItemIdStarCanEquip(int starId) const;  // ids of the things that fit on this star
    ResultCode CanEquipItem(int starId, int itemId);
    ResultCode OnEquipItemToStar(int starId, int itemId);
    ResultCode OnUnEquipItemFromStar(int starId);
    static const engine::Sprite* GetItemEquipSprite(ZodiacEquipType equipType, int itemId);
    // Whether the player owns a thing that a star may ask for, and its level.
    struct Item {
        bool isOwned = false;
        int level = 0;
        RarityEnum rarity = RarityEnum::none;  // stays none for heroes, who have a HeroRarityType
    };
    static Item GetItem(ZodiacEquipType equipType, int itemId);

    bool CanNotificationInStar(int starId);               // whether the star shows a red dot, as a thing could be equipped on it
    bool CanNotificationInZodiac(ZodiacType zodiacType);  // whether any star of the figure shows a red dot
    bool CanNotificationInZodiacFunction();               // whether any star of any figure shows a red dot
    const EffectList& GetZodiacEffects() const { return _zodiacEffects; }
    const EffectList& GetZodiacLevelEffects() const { return _zodiacLevelEffects; }

protected:
    void MendRecord(PlayerZodiacCollection& record) override;

private:
    void OnNewDay() override;
    std::vector<ResourceItem> RollZodiac(int count);  // draws rewards, but gives none
    void ReloadEffectSummary();
    void PublishEquipChange(int starId);
    void PushNotification();  // updates the red dots of the zodiac
    const Zodiac::ZodiacConfigData* _config = nullptr;
    EffectList _zodiacEffects, _zodiacLevelEffects;  // those of the stars and figures, and those of the zodiac's level
};

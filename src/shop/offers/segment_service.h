#pragma once
#include "foundation/time_update_service.h"
#include "playerdata/payment.h"
#include "playerdata/player_service.h"
#include "shop/offers/segment_config_data.h"

// A reward that the player chose in one part of a combo, which is several packs sold as one.
struct SegmentChoice {
    std::string ProductId;  // the store's id of the whole combo
    SegmentChildPackType ChildPackType = SegmentChildPackType::EliteDungeon;
    int32_t Index = 0;
    ResourceItem Item;
    DESCRIBE(
        SegmentChoice, (ProductId, Key("product_id")), (ChildPackType, Key("child_pack_type")), (Index, Key("index")), (Item, Key("item")))
};

// What is saved about the combos of packs that are offered to the player.
struct PlayerSegmentCollection : BasePlayerComponent {
    std::vector<std::string> PurchasedPackages;   // the productId of each combo that the player has bought
    std::vector<SegmentChoice> Choices;           // written by older versions of the game; now the choices are sent along with the purchase
    DateTime TimeShown = TimeConstant::TimeBase;  // when the page that sells combos of packs last opened by itself
    DESCRIBE(
        PlayerSegmentCollection, (PurchasedPackages, Key("purchased_packages")), (Choices, Key("choices")), (TimeShown, Key("time_shown")))
};

// Offers combos of packs. A document in the cloud names those that this player is offered. The player chooses some of the rewards before
// buying. A combo is not offered while the player already has a part of it, or no feature can give out one of its parts.
class SegmentService final : public PlayerServiceOf<PlayerSegmentCollection>, public IUpdateRealTime {
public:
    // The cloud's collection of documents that name the combos offered to each player.
    static constexpr const char* SEGMENT_COLLECTION_NAME = "recommend_system_kv";
    static constexpr float TIME_SHOW_PACK = 60;  // seconds after the start of the game until combos may be offered
    SegmentService();
    void Initialize() override;
    void UpdatePlayerCollection() override;
    void UpdateRealTime(float dt) override;
    engine::Task<> ReloadData() { return LoadPlayerSegment(PlayerSaveLoadService::CurrentPlayerId()); }
    engine::Task<> LoadPlayerSegment(std::string playerId);  // reads from the cloud which combos of packs this player is offered

    // ---- what is offered
    bool CanShowPack() { return !_isLoadingData && !GetPacks().empty(); }
    std::vector<const ComboSegmentPackCsv*> GetPacks();                        // those that the player can buy now
    bool IsOffered(const ComboSegmentPackCsv& combo);                          // whether the player can still buy it
    const SegmentChildPackCsv& GetChildPack(SegmentChildPackType type) const;  // an empty one if the table lacks it
    // Returns the saleProductId of each combo that contains this product.
    std::vector<std::string> GetCombosWith(const std::string& partProductId) const;
    bool ShowsOfferToday();  // true at the first call of each day on which there is a combo to buy

    // ---- what is in a combo, line by line
    void InitRewards() { _choices.clear(); }  // forgets the rewards that the player has picked for combos
    std::vector<ResourceItem> GetRewards(const std::string& productId, SegmentChildPackType type) const {
        return GetRewardLines(productId, type, _choices);
    }
    // Puts what the player has picked in the place of a reward that can be chosen.
    void ReplaceReward(const std::string& productId, SegmentChildPackType type, int index, const ResourceItem& item);
    std::vector<ResourceItem> GetCustomizeRewards(
        const std::string& productId, SegmentChildPackType type, int index) const;  // the rewards to pick from
    // A reward of a combo: the part to which it belongs, and its index there.
    struct RewardPosition {
        SegmentChildPackType type;
        int index;
    };
    std::optional<RewardPosition> FindUnchosenReward(const ComboSegmentPackCsv& combo) const;

    engine::Value GetChosenRewards(const ComboSegmentPackCsv& combo) const;  // the chosen rewards, sent along with the purchase
    engine::Task<> Buy(const ComboSegmentPackCsv& combo, std::string name);
    // Gives out a combo that was paid for. False: the combo is unknown, or this version of the game can't give out all of its parts.
    bool OnPurchaseSegmentPack(const std::string& gameSaleProductId, const Payment& payment = {});

private:
    using Choices = std::vector<SegmentChoice>;
    bool CanBuyPart(const SegmentChildPackCsv& part);  // whether the player could buy this part alone, today
    // The rewards of one part of a pack, with the player's choices in place of those that are left to him.
    std::vector<ResourceItem> GetRewardLines(const std::string& productId, SegmentChildPackType type, const Choices& choices) const;
    std::vector<ResourceItem> GetPool(int groupId) const;  // the group's rewards that the player can use, to choose from

    const SegmentConfigData* _config = nullptr;
    std::vector<std::string> _segmentPacks;  // ids of the offered combos, as the player's document in the cloud names them
    Choices _choices;                        // the rewards that the player has chosen for combos not bought yet
    std::string _requestedPlayerId;          // id of the player whose document was asked for last
    bool _isLoadingData = false;
    float _countTime = 0;  // seconds since the game was opened, counted up to TIME_SHOW_PACK
};

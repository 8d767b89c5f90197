#pragma once
// What the season's pass and the flame's pass have in common: thirty levels that daily quests fill, and on each track a reward a level.
// A track is a column of rewards, a test whether it is open, and the levels taken; neither the rules here nor the pages know more of it.
#include <functional>
#include <string>
#include <vector>

#include "analytics/sources.h"
#include "economy/resource_item.h"
#include "foundation/load_resource_service.h"
#include "foundation/message_id.h"
#include "foundation/result_code.h"
#include "foundation/view_types.h"
#include "playerdata/payment.h"
#include "playerdata/player_service.h"
#include "uikit/feature_type.h"
#include "uikit/notification_service.h"

ENUM(PassTrack, normal, premium, premium_plus)
ENUM(PassRewardState, locked, not_claimable, claimable, claimed)

struct PassRewardCsv {
    int32_t level = 0;
    std::vector<ResourceItemCsv2> rewards;  // one for each track
    DESCRIBE(PassRewardCsv, level, rewards)
};

// A pack that opens a track, and the rewards that come with it at once. Its two texts are <packDes>_0 and _1.
struct PassPackCsv {
    std::string gameProductId, packDes;
    std::vector<ResourceItemCsv2> rewards;
    DESCRIBE(PassPackCsv, gameProductId, packDes, rewards)
};

struct PassConfigData {
    int32_t expPerLevel = 0, expAdd = 0;  // what a level takes, and what one daily quest brings
    int32_t heroToGemValue = 0;           // gems that replace the pass's hero if the player has him already
    std::vector<PassRewardCsv> rewards;
    std::vector<PassPackCsv> packs;
    DESCRIBE(PassConfigData, expPerLevel, expAdd, heroToGemValue, rewards, packs)
};

struct PlayerPassCollection : BasePlayerComponent {
    int32_t Level = 1, Exp = 0;                                      // Exp: gained since the last level
    bool IsShowPreviewHero = false;                                  // whether the page of the pass's hero has been shown
    std::vector<std::string> PurchasedPacks;                         // the packs' product ids
    std::vector<int32_t> NormalRewardClaimed, PremiumRewardClaimed;  // the levels whose free and premium rewards have been claimed
    DESCRIBE(PlayerPassCollection, (Level, Key("level")), (Exp, Key("exp")), (IsShowPreviewHero, Key("is_show_preview_hero")),
        (PurchasedPacks, Key("purchased_packs")), (NormalRewardClaimed, Key("normal_reward_claimed")),
        (PremiumRewardClaimed, Key("premium_reward_claimed")))
};

// The rules of a pass: its levels, its tracks, and what can be claimed on them.
class Pass {
public:
    static constexpr int MAX_LEVEL = 30;
    // How the rest of the game names this pass: its feature, messages, pages and result codes.
    struct Info {
        FeatureType feature;
        EarnSource source;
        NotificationType dot;
        MessageId risen, claimed, purchased;  // published when exp was added, a reward claimed or a pack bought
        ModalType page, packs, heroPreview;
        LogicCode tooEarly, taken, empty;  // why a claim is refused: level not reached, reward already taken, no reward in the table
    };
    struct Track {
        std::function<bool()> isOpen;  // whether the player may claim this track's rewards: always on the free one, else once it is bought
        std::function<std::vector<int32_t>&()> taken;
        LogicCode refusal = LogicCode::SUCCESS;  // the answer to a claim while the track is closed
    };
    static Pass& Of(FeatureType feature);
    virtual ~Pass() = default;
    virtual const Info& GetInfo() const = 0;
    // Begins a new season if one is due, and returns whether the pass can be entered now. Called before any view shows the pass.
    virtual ResultCode PrepareToEnter() = 0;

    // ---- levels
    int GetLevel() { return Progress().Level; }
    int GetExp() { return Progress().Exp; }
    int GetExpPerLevel() const { return std::max(1, Config().expPerLevel); }
    bool IsMaxLevel() { return GetLevel() >= MAX_LEVEL; }
    void OnReceiveExp() { AddExp(Config().expAdd); }  // adds the experience that one daily quest brings
    void AddExp(int exp);
    void CheatLevel(int level);

    // ---- rewards
    int GetTrackCount() const { return static_cast<int>(_tracks.size()); }
    bool IsOpen(PassTrack track) const { return GetTrack(track).isOpen(); }
    PassRewardState GetRewardState(PassTrack track, int level);
    // The reward of this level. Gems in place of a hero whom the player has already.
    ResourceItem GetResourceItem(PassTrack track, int level);
    int GetFirstRewardClaimableAtLevel();  // the lowest level with a reward to claim; without one, the present level
    bool IsHaveClaimableReward();
    bool IsEverythingTaken() const;  // whether the rewards of all levels were claimed on every track
    ResultCode OnClaimReward(PassTrack track, int level);
    std::vector<ResourceItem> ClaimAll();  // gives the rewards of all open tracks up to the present level, and returns them
    void OnClaimAllRewards();              // calls ClaimAll and shows the rewards

    // ---- the pass's hero
    virtual int GetHero() = 0;
    bool BringsHero();                                                 // false: the player has him from elsewhere, and is paid in gems
    bool IsShowPreviewHero() { return Progress().IsShowPreviewHero; }  // whether the hero's page has been shown
    void OnShowPreviewHero();                                          // notes that the hero's page has been shown

    // ---- packs
    const std::vector<PassPackCsv>& GetPacks() const { return Config().packs; }
    bool IsUnlockPremium() const { return IsOpen(PassTrack::premium); }
    virtual bool IsOffered(const std::string& gameProductId) { return true; }
    virtual bool IsSold(const std::string& gameProductId) = 0;  // whether the player has what this pack brings already
    bool IsPurchaseOnItsWay() const;  // whether a pack is paid and not delivered yet; until then no other is for sale
    bool OnPurchasePack(const std::string& gameProductId, const Payment& payment = {});  // false: no pack of this pass has that product

protected:
    virtual PlayerPassCollection& Progress() = 0;
    virtual const PassConfigData& Config() const = 0;
    virtual void Save() = 0;
    virtual void NotePurchase(const std::string& gameProductId, const Payment&) { Progress().PurchasedPacks.push_back(gameProductId); }
    virtual void NoteHero(const ResourceItem& granted) {}
    // What the pass shows in the hero's place once the player has claimed the hero.
    virtual ResourceItem GetClaimedHeroReward() { return {ResourceType::hero, GetHero(), 1}; }
    bool IsPurchased(const std::string& gameProductId);  // whether the player has this pack; in a pass with seasons, for the present one
    // Brings a loaded record's level and experience into their limits, and removes impossible or repeated levels from the claimed rewards.
    void Mend(PlayerPassCollection& record) const;
    void Push() { Singleton::Of<NotificationService>().PushNotification(GetInfo().dot); }
    std::vector<Track> _tracks;  // in the order of PassTrack

private:
    const Track& GetTrack(PassTrack track) const { return _tracks.at(static_cast<size_t>(track)); }
    bool IsTaken(PassTrack track, int level) const;  // whether the player has claimed the reward of this level
    // Marks the reward of this level as claimed and returns it. The caller saves the record and gives the reward to the player.
    std::vector<ResourceItem> TakeReward(PassTrack track, int level);
};

// The service of one pass.
template <class Record, class Table>
class PassServiceOf : public PlayerServiceOf<Record>, public Pass {
public:
    using PlayerServiceOf<Record>::PlayerServiceOf;
    const Table& GetTable() const { return *_table; }

protected:
    void LoadTable() { _table = &Singleton::Of<LoadResourceService>().template LoadCsvOrEmpty<Table>(); }
    PlayerPassCollection& Progress() override { return this->GetRecord(); }
    const PassConfigData& Config() const override { return *_table; }
    void Save() override { this->SavePlayerCollection(); }
    void FillNewRecord(Record&) override { Save(); }
    void MendRecord(Record& record) override { Mend(record); }

private:
    const Table* _table = nullptr;
};

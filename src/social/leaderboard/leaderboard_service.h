#pragma once
// The ranking: one list for all players, kept in the cloud as a single document that every game reads, changes and writes back.
#include "economy/resource_item.h"
#include "foundation/time_service.h"
#include "playerdata/player_service.h"

struct LeaderboardConstant {
    static constexpr size_t MAX_TOP_PLAYER = 100;
};

struct LeaderboardPlayerData {
    std::string PlayerId, PlayerName;
    int32_t CurrentStage = 0;
    BigNumber Power;
    DateTime LastTimeOnline;
    int32_t HeroUsing = 0;
    int32_t PlayerLevel = 0;  // all mastery and ascension points that the heroes have brought

    int CompareTo(const LeaderboardPlayerData& other) const;  // above 0: this one stands before the other
    DESCRIBE(LeaderboardPlayerData, (PlayerId, Key("player_id")), (PlayerName, Key("player_name")), (CurrentStage, Key("current_stage")),
        (Power, Key("power")), (LastTimeOnline, Key("last_time_online")), (HeroUsing, Key("hero_using")),
        (PlayerLevel, Key("player_level")))
};

// The document that holds the ranking: the best players, at most LeaderboardConstant::MAX_TOP_PLAYER of them.
class LeaderboardCollection {
public:
    static LeaderboardCollection Read(const engine::Value& document);  // rows that cannot be read are passed over
    engine::Value Write() const;

    std::vector<LeaderboardPlayerData> GetTopPlayers() const;  // best first
    const LeaderboardPlayerData* GetPlayer(const std::string& id) const { return _topPlayers.Find(id); }
    bool RemoveOfflinePlayer(DateTime serverTime, int64_t maxOfflineTime);  // removes all who were offline for so many seconds; false: none
    bool CheckAddPlayerToLeaderboard(const LeaderboardPlayerData& player);  // false: the list is full, and nobody on it is worse
    bool RemoveBanPlayer(const std::string& id);                            // takes a banned player off the list; false: he was not on it
    int MinStage() const { return _minStage; }                              // the lowest of the listed players' stages

private:
    void AddPlayerToLeaderBoard(const LeaderboardPlayerData& player);
    void UpdateMinStage();                                               // works out _minStage anew after a change of the list
    int32_t _minStage = 0;                                               // the lowest stage of a player on the list
    engine::Dictionary<std::string, LeaderboardPlayerData> _topPlayers;  // in the document's order
};

namespace Leaderboard::Model {

// What the leaderboard's page gives to a player who has reached a difficulty of the campaign.
struct DifficultyReward {
    int32_t difficulty = 0;
    std::vector<ResourceItemCsv2> rewards;
    DESCRIBE(DifficultyReward, difficulty, rewards)
};
// The rewards for the difficulties that the player has reached; the place in the ranking brings none.
struct LeaderboardRewardConfigData {
    int64_t maxOfflineTime = INT64_MAX;  // seconds offline after which a player is taken off the list
    std::vector<DifficultyReward> difficultyRewards;
    std::vector<ResourceItem> GetRewards(int difficulty) const;
    DESCRIBE(LeaderboardRewardConfigData, maxOfflineTime, difficultyRewards)
};

}  // namespace Leaderboard::Model

class LeaderboardService final : public ServedByPlayerService {
public:
    // success: false if there is nothing to show the player. collection: null if the cloud has no ranking yet.
    using Callback = std::function<void(bool success, const LeaderboardCollection* collection)>;

    void Initialize() override;
    // Also puts the player on the list, if he has an account and has bought something; with `ignoreBinding` even without these.
    engine::Task<> LoadLeaderboardData(bool ignoreBinding, Callback callback);
    engine::Task<> RemovePlayer();
    // Returns the player's own row. inLeaderboard: whether `collection` has it; if not, it is made from the present game.
    LeaderboardPlayerData GetCurrentPlayer(const LeaderboardCollection& collection, bool& inLeaderboard);
    std::vector<ResourceItem> GetRewards(int difficulty) const { return _table->GetRewards(difficulty); }
    static int GetDifficultyLevel(int stage) { return stage < 100000 ? stage / 10000 : 10; }  // the stage's difficulty, at most 10

    // Opens the ranking, for every button that leads there. Players who are banned or have no network are told so instead.
    static bool Enter();  // false: the ranking stays closed, and the player has been told why

private:
    // The result of reading the ranking from the cloud.
    struct DataLoad {
        bool LoadSucceed = false;
        std::optional<LeaderboardCollection> collection;
    };
    engine::Task<DataLoad> LoadLeaderboard();
    // Takes players who were offline too long off the list, adds this player, and passes the list on to `callback`.
    engine::Task<> UpdatePlayer(LeaderboardCollection collection, Callback callback);
    engine::Task<> SaveData(LeaderboardCollection collection);
    LeaderboardPlayerData OwnPlayerData(int stage);  // the player's own entry, with this stage
    const Leaderboard::Model::LeaderboardRewardConfigData* _table = nullptr;
};

// Keeps banned players off the ranking. Their ids are a list in the cloud. A game adds its own player to that list when his progress cannot
// be honest.
class BanService {
public:
    static bool IsBan();
    static engine::Task<> CheckBanUser();  // reads the list, and notes whether this player is on it
    static void CheckBanThisUser();        // bans this player if his progress cannot be honest

private:
    static engine::Task<> BanCurrentUser();
};

#include "social/leaderboard/leaderboard_service.h"

#include <algorithm>

#include "analytics/trackers.h"
#include "analytics/tracking_service.h"
#include "campaign/campaign_service.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/log_helper.h"
#include "foundation/ui/ui_service.h"
#include "foundation/utility_game.h"
#include "growth/relics/relic_service.h"
#include "heroes/gear/gear_service.h"
#include "heroes/hero_service.h"
#include "heroes/pets/pet_service.h"
#include "heroes/skills/skill_service.h"
#include "outside/outside.h"
#include "playerdata/player_auth_service.h"

extern const ModalType modal_leaderboard;

using engine::Task;
using engine::Value;
using outside::Outside;

static constexpr const char* kServerAdmin = "server_admin";   // the cloud's collection with the two documents below
static constexpr const char* kLeaderBoard = "leader_board";   // the document with the ranking
static constexpr const char* kBanList = "ban_list";           // the document with the banned players
static constexpr const char* kBanListUser = "ban_list_user";  // the field of kBanList with the players' ids

static engine::Life& Forever() { return engine::Game::Current().Forever(); }
static std::string PlayerId() { return PlayerService::Of<PlayerAuthService>().GetPlayerId(); }
static void LogLoadError(const std::string& what) { LogHelper::LogError("[LOAD FROM SERVER_ADMIN] ERROR: " + what); }

// ---------------------------------------------------------------- the list

int LeaderboardPlayerData::CompareTo(const LeaderboardPlayerData& other) const {
    if (CurrentStage != other.CurrentStage) return CurrentStage > other.CurrentStage ? 1 : -1;
    return Power > other.Power ? 1 : Power < other.Power ? -1 : 0;
}

LeaderboardCollection LeaderboardCollection::Read(const Value& document) {
    LeaderboardCollection collection;
    collection._minStage = static_cast<int32_t>(document["min_stage"].AsInt());
    for (const auto& [key, row] : document["top_players"].AsMap()) {
        LeaderboardPlayerData player;
        player.LastTimeOnline = TimeService::CurrentTime();
        bool isSound = row.IsMap();
        engine::LoadValue(player, row, engine::Store::Cloud, [&](const std::string&) { isSound = false; });
        if (isSound && !player.PlayerId.empty() && !collection._topPlayers.Contains(player.PlayerId))
            collection._topPlayers[player.PlayerId] = player;
    }
    return collection;
}

Value LeaderboardCollection::Write() const {
    Value players = Value::Map();
    for (const auto& [id, player] : _topPlayers) players.Set(id, engine::ToValue(player, engine::Store::Cloud));
    return Value::Map{{"min_stage", _minStage}, {"top_players", players}};
}

std::vector<LeaderboardPlayerData> LeaderboardCollection::GetTopPlayers() const {
    std::vector<LeaderboardPlayerData> players;
    for (const auto& [id, player] : _topPlayers) players.push_back(player);
    std::ranges::stable_sort(players, [](const auto& a, const auto& b) { return a.CompareTo(b) > 0; });
    return players;
}

bool LeaderboardCollection::RemoveOfflinePlayer(DateTime serverTime, int64_t maxOfflineTime) {
    std::vector<std::string> gone;
    for (const auto& [id, player] : _topPlayers)
        if ((serverTime - player.LastTimeOnline).TotalSeconds() >= static_cast<double>(maxOfflineTime)) gone.push_back(id);
    for (const std::string& id : gone) _topPlayers.Remove(id);
    if (!gone.empty()) UpdateMinStage();
    return !gone.empty();
}

bool LeaderboardCollection::CheckAddPlayerToLeaderboard(const LeaderboardPlayerData& player) {
    if (LeaderboardPlayerData* own = _topPlayers.Find(player.PlayerId)) return *own = player, true;
    if (_topPlayers.size() >= LeaderboardConstant::MAX_TOP_PLAYER) {
        std::string beaten;
        for (const auto& [id, other] : _topPlayers)
            if (beaten.empty() && player.CompareTo(other) > 0) beaten = id;
        if (!_topPlayers.Remove(beaten)) return false;
    }
    AddPlayerToLeaderBoard(player);
    return true;
}

void LeaderboardCollection::AddPlayerToLeaderBoard(const LeaderboardPlayerData& player) {
    _topPlayers[player.PlayerId] = player;
    UpdateMinStage();
}

bool LeaderboardCollection::RemoveBanPlayer(const std::string& id) {
    if (!_topPlayers.Remove(id)) return false;
    UpdateMinStage();
    return true;
}

void LeaderboardCollection::UpdateMinStage() {
    if (_topPlayers.empty()) return;
    _minStage = INT32_MAX;
    for (const auto& [id, player] : _topPlayers) _minStage = std::min(_minStage, player.CurrentStage);
}

std::vector<ResourceItem> Leaderboard::Model::LeaderboardRewardConfigData::GetRewards(int difficulty) const {
    const auto row = std::ranges::find(difficultyRewards, difficulty, &DifficultyReward::difficulty);
    return row == difficultyRewards.end() ? std::vector<ResourceItem>() : ToResourceItems(row->rewards);
}

// ---------------------------------------------------------------- reading and writing the list

void LeaderboardService::Initialize() {
    _table = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Leaderboard::Model::LeaderboardRewardConfigData>();
}

Task<LeaderboardService::DataLoad> LeaderboardService::LoadLeaderboard() {
    const outside::CloudReply reply = co_await Outside::Get().cloud->Read(kServerAdmin, kLeaderBoard, Forever());
    if (reply.status == engine::ReadStatus::Failed) LogLoadError(reply.error);
    DataLoad load{reply.status != engine::ReadStatus::Failed, {}};
    if (reply.status == engine::ReadStatus::Found) load.collection = LeaderboardCollection::Read(reply.document);
    co_return load;
}

Task<> LeaderboardService::LoadLeaderboardData(bool ignoreBinding, Callback callback) {
    DataLoad load = co_await LoadLeaderboard();
    if (!load.LoadSucceed) co_return callback(false, nullptr);
    const bool mayStandThere =
        PlayerAuthService::IsAccountConnectedToAnyProvider() && PlayerService::Of<TrackingService>().GetIAPCount() >= 1;
    if (!ignoreBinding && !mayStandThere) co_return callback(true, load.collection ? &*load.collection : nullptr);
    if (BanService::IsBan() || !load.collection) co_return callback(false, nullptr);
    co_await UpdatePlayer(std::move(*load.collection), std::move(callback));
}

Task<> LeaderboardService::UpdatePlayer(LeaderboardCollection collection, Callback callback) {
    const LeaderboardPlayerData self = OwnPlayerData(PlayerService::Of<CampaignService>().GetMaxStage());
    const ServerTimeOutBound server = co_await TimeService::GetServerTime();
    if (!server.succeed || server.serverTime.Midnight() != TimeService::TodayMidnight()) co_return callback(true, &collection);
    const bool isAnyGone = collection.RemoveOfflinePlayer(server.serverTime, _table->maxOfflineTime);
    const bool isThere = collection.CheckAddPlayerToLeaderboard(self);
    callback(true, &collection);
    if (isAnyGone || isThere) SaveData(std::move(collection)).Forget();
}

Task<> LeaderboardService::SaveData(LeaderboardCollection collection) {
    if (co_await Outside::Get().cloud->Write(kServerAdmin, kLeaderBoard, collection.Write(), Forever())) LogHelper::Log("Update succeed");
    else LogHelper::LogError("the ranking could not be written");
}

Task<> LeaderboardService::RemovePlayer() {
    DataLoad load = co_await LoadLeaderboard();
    if (load.collection && load.collection->RemoveBanPlayer(PlayerId())) SaveData(std::move(*load.collection)).Forget();
}

LeaderboardPlayerData LeaderboardService::OwnPlayerData(int stage) {
    HeroService& heroes = PlayerService::Of<HeroService>();
    return {PlayerId(), PlayerService::Of<PlayerAuthService>().GetPlayerName(), stage, PlayerService::Of<PlayerStatsService>().Power,
        TimeService::CurrentTime(), heroes.GetHeroUsing(), heroes.GetTotalMasteryPoint() + heroes.GetTotalAscensionPoint()};
}

LeaderboardPlayerData LeaderboardService::GetCurrentPlayer(const LeaderboardCollection& collection, bool& inLeaderboard) {
    const LeaderboardPlayerData* own = collection.GetPlayer(PlayerId());
    inLeaderboard = own != nullptr;
    return own ? *own : OwnPlayerData(PlayerService::Of<CampaignService>().GetCurrentStage());
}

bool LeaderboardService::Enter() {
    BanService::CheckBanThisUser();
    if (BanService::IsBan()) {
        PlayerService::Of<LeaderboardService>().RemovePlayer().Forget();
        UIService::ShowToastNotification(LocalizeService::GetLocalizedString("leaderboard_user_banned"));
        return false;
    }
    if (!UtilityGame::CheckInternetConnection()) {
        UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::NEED_CONNECT_INTERNET));
        return false;
    }
    UIService::OpenModal(modal_leaderboard);
    FirebaseButtonClickTracker::LogButtonClick("main_menu", "leaderboard");
    return true;
}

// ---------------------------------------------------------------- banned players

namespace {

// Whether this player is banned from the leaderboard.
struct BanState {
    bool isBan = false;
};

// The ids of the banned players, from the cloud. Has no value when the list cannot be read or is not there.
Task<std::optional<std::vector<std::string>>> LoadBanList() {
    const outside::CloudReply reply = co_await Outside::Get().cloud->Read(kServerAdmin, kBanList, Forever());
    if (reply.status == engine::ReadStatus::Failed) LogLoadError(reply.error);
    if (reply.status != engine::ReadStatus::Found) co_return std::nullopt;
    std::vector<std::string> ids;
    for (const Value& id : reply.document[kBanListUser].AsList()) ids.push_back(id.AsText());
    co_return ids;
}

bool Contains(const std::vector<std::string>& ids, const std::string& id) { return std::ranges::find(ids, id) != ids.end(); }

}  // namespace

bool BanService::IsBan() { return Singleton::Of<BanState>().isBan; }

Task<> BanService::CheckBanUser() {
    const std::string id = PlayerId();
    if (id.empty() || !UtilityGame::CheckInternetConnection()) co_return;
    if (const auto ids = co_await LoadBanList()) Singleton::Of<BanState>().isBan = Contains(*ids, id);
}

void BanService::CheckBanThisUser() {
    if (IsBan()) return;
    const bool isCheating = PlayerService::Of<MoneyService>().IsCheatMoney() || PlayerService::Of<HeroService>().IsCheatHero() ||
                            PlayerService::Of<GearService>().IsCheatGear() || PlayerService::Of<SkillService>().IsCheatSkill() ||
                            PlayerService::Of<PetService>().IsCheatPet() || PlayerService::Of<RelicService>().IsCheatRelic();
    if (!isCheating) return;
    Singleton::Of<BanState>().isBan = true;
    BanCurrentUser().Forget();
}

Task<> BanService::BanCurrentUser() {
    const std::string own = PlayerId();
    const auto ids = co_await LoadBanList();
    if (!ids || Contains(*ids, own)) co_return;
    Value list = Value::List();
    for (const std::string& id : *ids) list.Add(id);
    list.Add(own);
    co_await Outside::Get().cloud->Write(kServerAdmin, kBanList, Value::Map{{kBanListUser, list}}, Forever());
}

#include "playerdata/player_auth_service.h"

#include <algorithm>

#include "engine/format.h"
#include "engine/log.h"
#include "outside/outside.h"

static const outside::Account* Account() { return outside::Outside::Get().signIn->Current(); }

void PlayerAuthCollection::OnRegister() {
    if (PlayerName.empty()) PlayerName = engine::Format("Player_{0}", {TimeExtension::TimeInSeconds(TimeService::CurrentTime())});
    DeviceId = outside::Outside::Get().signIn->DeviceId();
    DeviceModel = outside::Outside::Get().signIn->DeviceModel();
    RegisterTime = TimeService::CurrentTime();
}

void PlayerAuthCollection::UpdateLatestTime() {
    const DateTime now = TimeService::CurrentTime();
    LatestTime = IsAhead(LastSaveTime, now) ? LastSaveTime : std::max(LatestTime, now);
}

static void FillFromAccount(PlayerAuthCollection& record) {
    if (const outside::Account* account = Account()) {
        record.PlayerId = account->playerId;
        record.PlayerName = account->name;
        record.Email = account->email;
    }
    record.OnRegister();
}

std::shared_ptr<PlayerAuthCollection> PlayerAuthHelper::CreateNewPlayerAuth() {
    auto record = std::make_shared<PlayerAuthCollection>();
    FillFromAccount(*record);
    return record;
}

PlayerAuthService::PlayerAuthService() : PlayerServiceOf("player_auth") {}

void PlayerAuthService::Initialize() {
    CreateOrLoadPlayerCollection();
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
}

void PlayerAuthService::FillNewRecord(PlayerAuthCollection& record) {
    engine::LogError("PLAYER AUTHENTICATION NULL");
    FillFromAccount(record);
}

void PlayerAuthService::MendRecord(PlayerAuthCollection& record) { record.UpdateLatestTime(); }

// Counts the time of play. Does not save: the record is written along with the next change of anything.
void PlayerAuthService::UpdateRealTime(float) {
    GetRecord().PlayerOnlineTime += static_cast<int64_t>(SingleBehaviour::Of<TimeUpdateService>().SecondsSinceLastTick());
    GetRecord().UpdateLatestTime();
}

bool PlayerAuthService::IsAccountConnected(AuthBinding method) {
    const outside::Account* account = Account();
    if (!account) return false;
    return std::any_of(account->providers.begin(), account->providers.end(),
        [method](outside::Provider p) { return engine::EnumName(p) == engine::EnumName(method); });
}

bool PlayerAuthService::IsAccountConnectedToAnyProvider() { return Account() && Account()->IsBound(); }

void PlayerAuthService::SetIsSelectedConflictData(bool selected) {
    GetRecord().IsSelectedConflictData = selected;
    SavePlayerCollection();
}

void PlayerAuthService::SetPlayerOnlineTime(int64_t time) {
    GetRecord().PlayerOnlineTime += time;
    SavePlayerCollection();
}

void PlayerAuthService::CountSave(bool mayBeSent) {
    GetRecord().UpdateLatestTime();
    ++GetRecord().Saves;
    if (mayBeSent) GetRecord().SavesInCloud = GetRecord().Saves;
    SavePlayerCollection();
}

void PlayerAuthService::OnLogin() {
    // The next start knows by the address that the game belongs to an account (IsSignInNeeded).
    if (Account()) GetRecord().Email = Account()->email;
    GetRecord().OnLogin();
    SavePlayerCollection();
}

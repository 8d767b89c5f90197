#include "playerdata/player_service.h"

#include <algorithm>

#include "foundation/singleton.h"

namespace {
struct Step {
    int number;
    std::function<engine::Task<>()> initialize;
};
struct PlayerServiceState {
    std::vector<Step> steps;                   // what InitializeServices runs
    std::vector<PlayerServiceBase*> services;  // in the order in which they were made
    bool isCheatModeOn = false;
};
}  // namespace

static PlayerServiceState& State() { return Singleton::Of<PlayerServiceState>(); }

PlayerServiceBase::~PlayerServiceBase() {
    for (ISubscription& subscription : _subscriptions) subscription.Unsubscribe();
}

void PlayerServiceBase::SubscribeToReloadAndNewDay() {
    Listen(
        MessageId::select_snapshot_finish, [this](const Message&) { ReloadRecord(); }, MessagePriority::HIGHEST);
    if (_newDayTrigger != NewDayTrigger::OnItsPage)
        Listen(
            MessageId::new_day, [this](const Message&) { CheckNewDay(); }, MessagePriority::HIGHEST);
}

void PlayerServiceBase::ReloadRecord() {
    UpdatePlayerCollection();
    BeginDayAtStart();
}

void PlayerServiceBase::BeginDayAtStart() {
    if (_newDayTrigger == NewDayTrigger::AtStart) CheckNewDay();
}

void PlayerRecordService::SavePlayerCollection() { OwnSlot().SaveData(_record, _kind); }

void PlayerRecordService::SaveWithNextChange() { OwnSlot().SaveWithNextChange(_record, _kind); }

void PlayerRecordService::UpdatePlayerCollection() {
    OwnSlot().hasService = true;
    _record = OwnSlot().GetSnapshot(_kind);
    if (_record) return MendUntypedRecord(*_record);
    _record = _kind.make();
    _record->PlayerId = PlayerSaveLoadService::CurrentPlayerId();
    FillUntypedRecord(*_record);
}

void PlayerRecordService::CheckNewDay() {
    if (!IsOfAnotherDay()) return;
    _record.get()->*_day = TimeService::TodayMidnight();
    SavePlayerCollection();
    OnNewDay();
}

void PlayerService::AddService(std::unique_ptr<ServedByPlayerService>& place, ServedByPlayerService* made) {
    place.reset(made);
    auto* service = dynamic_cast<PlayerServiceBase*>(made);
    if (service) {
        State().services.push_back(service);
        service->SubscribeToReloadAndNewDay();
    }
    try {
        made->Initialize();
        if (service) service->BeginDayAtStart();
    } catch (...) {  // removes a service that could not be initialized
        std::erase(State().services, service);
        auto& ticks = SingleBehaviour::Of<TimeUpdateService>();
        if (auto* listener = dynamic_cast<IUpdateRealTime*>(made)) ticks.RemoveUpdateRealTime(listener);
        if (auto* listener = dynamic_cast<IUpdateInGameTime*>(made)) ticks.RemoveUpdateInGameTime(listener);
        place.reset();
        throw;
    }
}

void PlayerService::RegisterTask(int step, std::function<engine::Task<>()> initialize) {
    auto& steps = State().steps;
    const auto at = std::upper_bound(steps.begin(), steps.end(), step, [](int number, const Step& s) { return number < s.number; });
    steps.insert(at, {step, std::move(initialize)});
}

void PlayerService::RegisterServiceMaker(int step, std::function<void()> make) {
    RegisterTask(step, [make = std::move(make)]() -> engine::Task<> { return make(), engine::Task<>(); });
}

engine::Task<> PlayerService::InitializeServices() {
    engine::Life& life = engine::Game::Current().Forever();
    const std::vector<Step> steps = State().steps;
    for (size_t i = 0; i < steps.size(); ++i) {
        co_await steps[i].initialize();
        if (i + 1 == steps.size() || steps[i + 1].number != steps[i].number) co_await engine::NextFrame(life);
    }
}

engine::Task<> PlayerService::ReloadData() {
    const std::vector<PlayerServiceBase*> services = State().services;
    for (PlayerServiceBase* service : services) service->ReloadRecord();
    co_await engine::NextFrame(engine::Game::Current().Forever());
}

bool PlayerService::IsCheating() { return State().isCheatModeOn; }
void PlayerService::SetCheatMode(bool on) { State().isCheatModeOn = on; }
void PlayerService::ChangeCheatStatus() {
    State().isCheatModeOn = !State().isCheatModeOn;
    Pub(&State(), MessageId::cheat_status_change);
}

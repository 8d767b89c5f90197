// Random histories of one player with two devices: both and the cloud may fail at any moment, also while the game starts, saves, signs in or asks for
// a copy. He always chooses the copy that has more. In the end he must have the most that he ever had, and all of it from one copy.
#include <sys/resource.h>

#include <csignal>
#include <fstream>

#include "engine/log.h"
#include "foundation/preferences.h"
#include "foundation/questions.h"
#include "outside/outside.h"
#include "playerdata/player_auth_service.h"
#include "support/game_test.h"

namespace fs = std::filesystem;
using outside::Outside;

namespace {

// The records of this test are saved under the names of two events' records, as the game only saves names that it knows.
constexpr const char *kPurseRecordName = "player_event_lunar_new_year", *kLedgerRecordName = "player_event_new_year";

struct Purse : BasePlayerComponent {
    int64_t Coins = 0, Pennies = 0;
    DESCRIBE(Purse, (Coins, Key("coins")), (Pennies, Key("pennies")))
};
// The game on one of the devices is newer, and pays in crowns what the older one pays in pennies.
struct NewPurse : Purse {
    int64_t Crowns = 0;
    DESCRIBE(NewPurse, (Crowns, Key("crowns")))
};

template <class Record, const char* const& Collection>
struct RecordService final : PlayerServiceOf<Record> {
    RecordService() : PlayerServiceOf<Record>(Collection) {}
    void Initialize() override { this->CreateOrLoadPlayerCollection(); }
    Record& Get() { return this->GetRecord(); }
};
// The service that keeps the player's purse in the older version of the game.
using Purses = RecordService<Purse, kPurseRecordName>;
using NewPurses = RecordService<NewPurse, kPurseRecordName>;  // the service that keeps the purse in the newer version
// The service of a second record, which has the same number of coins as the purse, unless the two come from different saves.
using Ledgers = RecordService<Purse, kLedgerRecordName>;

// A cloud that answers late or not at all, sometimes although it has done what it was asked for.
struct UnreliableCloud : outside::CloudDocuments {
    explicit UnreliableCloud(std::function<bool(float)> fate) : fate(std::move(fate)) {}
    const std::function<bool(float)> fate;  // decides at random whether something happens that has this chance
    const std::unique_ptr<outside::CloudDocuments> cloud = std::move(Outside::Get().cloud);
    engine::Task<> DelayAnswer(engine::Life& life) { co_await engine::Delay(engine::Unscaled{fate(0.03f) ? 12.0 : 0.0}, life); }
    engine::Task<outside::CloudReply> Read(std::string collection, std::string id, engine::Life& life) override {
        outside::CloudReply reply;
        if (!fate(0.01f)) reply = co_await cloud->Read(collection, id, life);
        co_await DelayAnswer(life);
        co_return reply;
    }
    engine::Task<bool> WriteAll(std::vector<outside::CloudDocument> documents, engine::Life& life) override {
        if (fate(0.05f)) co_return false;
        const bool done = co_await cloud->WriteAll(std::move(documents), life);
        co_await DelayAnswer(life);
        co_return done && !fate(0.05f);
    }
    engine::Task<bool> Delete(std::string collection, std::string id, engine::Life& life) override {
        return cloud->Delete(collection, id, life);
    }
};

// Lets files grow only up to this size, as if the disk were full. None: there is room again.
void LimitDisk(std::optional<rlim_t> bytes) {
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit limit{};
    getrlimit(RLIMIT_FSIZE, &limit);
    limit.rlim_cur = bytes.value_or(limit.rlim_max);
    setrlimit(RLIMIT_FSIZE, &limit);
}

// Plays a random history of one player with two devices, and checks the coins that he has at its end.
class History {
public:
    explicit History(uint64_t seed) : _random(seed) {}

    void Run() {
        const engine::LogSink before = engine::SetLogSink({});  // keeps the expected errors out of the log
        for (int i = 0; i < 40; ++i) {
            try {
                DoRandomStep();
            } catch (const DeviceKilled& killed) {
                Note(std::string(killed.device.name) + " is killed at once");
                Drop(killed.device);
            }
        }
        _isTroubleOver = true;
        LimitDisk({});
        fs::remove(_folder / "cloud/unreachable");
        for (Device* device : {&_devices[0], &_devices[1], &_devices[0]}) {
            for (Device& other : _devices)
                if (other.game && !other.isAsleep) Sleep(other);
            if (device->game) End(*device);
            if (!Wake(*device)) break;
            Bind(*device);
            Play(*device, 130);
            Sleep(*device);
        }
        engine::Value purse;
        GetSaveStore().Read(kPurseRecordName, purse);
        EXPECT_GE(purse["coins"].AsInt(), _mostCoins) << _notes;
        EXPECT_EQ(purse["coins"].AsInt(), PlayerService::Of<Ledgers>().Get().Coins) << _notes;
        EXPECT_EQ(purse["coins"].AsInt(), purse["pennies"].AsInt() + purse["crowns"].AsInt()) << _notes;
        engine::SetLogSink(before);
    }

private:
    struct Device {
        const char* name;
        bool runsNewerGameVersion = false;
        std::unique_ptr<GameTest> game{};
        // isAsleep: the game is in the background. isPurseBackupOld: the second copy of the purse's file may lack the latest coins.
        bool isAsleep = false, isPurseBackupOld = false;
        // coins: what the player last saw in his purse on this device. coinsInCloud: what the cloud held when the game was last killed or
        // closed here; -1: unknown.
        int64_t coins = 0, coinsInCloud = -1;
        Duration clockAheadBy{};
        std::optional<rlim_t> freeDiskBytes{};  // bytes of a file that still fit on the disk; none: the disk has room enough

        int64_t& Coins() const {
            return runsNewerGameVersion ? PlayerService::Of<NewPurses>().Get().Coins : PlayerService::Of<Purses>().Get().Coins;
        }
        std::shared_ptr<Purse> GetSavedPurse(bool isLocal) const {
            if (runsNewerGameVersion) return PlayerSaveLoadService::Slot<NewPurse>(kPurseRecordName).SnapshotFrom(isLocal);
            return PlayerSaveLoadService::Slot<Purse>(kPurseRecordName).SnapshotFrom(isLocal);
        }
        void Earn(int coins) const {
            Coins() += coins;
            (runsNewerGameVersion ? PlayerService::Of<NewPurses>().Get().Crowns : PlayerService::Of<Purses>().Get().Pennies) += coins;
            PlayerService::Of<Ledgers>().Get().Coins = Coins();
        }
        void Save() const {
            runsNewerGameVersion ? PlayerService::Of<NewPurses>().SavePlayerCollection()
                                 : PlayerService::Of<Purses>().SavePlayerCollection();
            PlayerService::Of<Ledgers>().SavePlayerCollection();
        }
    };
    // Thrown to end the present step when the game on a device is killed.
    struct DeviceKilled {
        Device& device;
    };

    void Note(const std::string& what) { _notes += what + "; "; }
    bool Roll(float chance) { return _random.Chance(chance); }

    void DoRandomStep() {
        Device& device = _devices[_random.Range(0, 2)];
        for (Device& other : _devices)  // sometimes the game on the other device stays open
            if (&other != &device && other.game && !other.isAsleep && Roll(0.6f)) Sleep(other);
        if (!Wake(device)) return;
        switch (_random.Range(0, 10)) {
            case 0:
            case 1:
            case 2: Win(device); break;
            case 3: Play(device, 130); break;
            case 4: Bind(device); break;
            case 5: SetNetwork(device); break;
            case 6: End(device); break;
            case 7: TurnClock(device); break;
            case 8: FillDisk(device); break;
            default:
                End(device);
                Damage(device);
                break;
        }
    }

    // Lets a device play on. `trouble`: the chance that the device's network comes or goes. Less often the device loses its power.
    void PassTime(Device& device, double seconds, float trouble) {
        device.game->Step(seconds);
        if (_isTroubleOver) return;
        if (Roll(trouble)) SetNetwork(device);
        if (Roll(trouble / 8)) throw DeviceKilled{device};
    }

    // Lets the device's network and the cloud work or fail, at random. Both work once _isTroubleOver is set.
    void SetNetwork(Device& device) {
        const bool isThere = _isTroubleOver || Roll(0.6f);
        device.game->Device().network = isThere;
        if (_isTroubleOver || Roll(0.7f)) fs::remove(_folder / "cloud/unreachable");
        else std::ofstream(_folder / "cloud/unreachable");
        Note(isThere ? "network" : "no network");
    }

    void TurnClock(Device& device) {
        device.clockAheadBy = _isTroubleOver || Roll(0.3f) ? Duration() : Duration::FromHours(_random.Range(-2000, 2000));
        device.game->Device().clock = _now + device.clockAheadBy;
        Note(std::string(device.name) + "'s clock is turned");
    }

    void FillDisk(Device& device) {
        constexpr rlim_t kLeft[] = {0, 100, 1000, 3000, 10'000};
        device.freeDiskBytes = _isTroubleOver || device.freeDiskBytes ? std::nullopt : std::optional(kLeft[_random.Range(0, 5)]);
        LimitDisk(device.freeDiskBytes);
        Note(std::string(device.name) + (device.freeDiskBytes ? "'s disk is full" : "'s disk has room"));
    }

    void Choose(Device& device) {
        if (!_isTroubleOver && Roll(0.1f)) throw DeviceKilled{device};
        const auto here = device.GetSavedPurse(true), there = device.GetSavedPurse(false);
        const bool isLocal = (here ? here->Coins : -1) >= (there ? there->Coins : -1);
        Note(std::string(device.name) + " chooses " + (isLocal ? "its own " : "the cloud's ") + std::to_string(here ? here->Coins : -1) +
             "/" + std::to_string(there ? there->Coins : -1));
        Singleton::Of<PlayerSaveLoadService>().SelectSnapshotAndSave(isLocal, true);
        if (!_isTroubleOver && Roll(0.1f)) throw DeviceKilled{device};
    }

    template <class T>
    T Await(Device& device, engine::Task<T> task) {
        const auto answer = std::make_shared<std::optional<T>>();
        [](engine::Task<T> awaited, std::shared_ptr<std::optional<T>> to)
            -> engine::Task<> { *to = co_await std::move(awaited); }(std::move(task), answer).Forget();
        for (int frames = 0; !*answer && frames < 3600; ++frames) PassTime(device, 1.0 / 60, 0.05f);
        EXPECT_TRUE(*answer) << _notes;
        return answer->value_or(T());
    }

    // Starts the game on a device, or brings it back from the background. False when the player cannot play now.
    bool Wake(Device& device) {
        LimitDisk(_isTroubleOver ? std::nullopt : device.freeDiskBytes);
        if (_isTroubleOver) device.clockAheadBy = {};
        if (device.game) {
            device.game->Game().MakeCurrent();
            if (_isTroubleOver) device.game->Device().network = true;
            if (!std::exchange(device.isAsleep, false)) return true;
            _now = _now + Duration::FromHours(_random.Range(0, 30));
            device.game->Device().clock = _now + device.clockAheadBy;
            Note(std::string(device.name) + " wakes");
            return true;
        }
        device.game = std::make_unique<GameTest>(GameTest::Options{.saves = _folder / device.name, .cloud = _folder / "cloud"});
        device.game->Device().clock = _now + device.clockAheadBy;
        Outside::Get().cloud = std::make_unique<UnreliableCloud>([this](float chance) { return !_isTroubleOver && Roll(chance); });
        SetNetwork(device);
        Asked().chooseCopy = [this, &device] { Choose(device); };
        auto& hub = Singleton::Of<PlayerSaveLoadService>();
        const bool network = device.game->Device().network;
        if (network && PlayerSaveLoadService::IsSignInNeeded()) SignIn(device);
        else if (!Outside::Get().signIn->Current()) Await(device, Outside::Get().signIn->SignInAsGuest(device.game->Game().Forever()));
        const ResultCode code = Await(device, hub.LoadDataAfterFinishLogin(network));
        if (code == LogicCode::DATA_CONFLICTED) Choose(device);
        else if (!code.IsSuccess()) {
            EXPECT_FALSE(_isTroubleOver) << "he cannot play: " << _notes;
            Drop(device);
            return false;
        }
        hub.IsStart = true;
        device.coins = device.Coins();
        Note(std::string(device.name) + " starts with " + std::to_string(device.coins));
        return true;
    }

    // Puts a device to sleep while its game is open.
    void Sleep(Device& device) {
        device.game->Game().MakeCurrent();
        Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
        GetSaveStore().Flush();
        Singleton::Of<PlayerSaveLoadService>().RequireComparisonWithCloud();
        device.isAsleep = true;
    }

    void Play(Device& device, double seconds) {
        for (; seconds > 0; seconds -= 0.5) PassTime(device, 0.5, 0.01f);
        _now = std::max(_now, device.game->Device().clock - device.clockAheadBy);  // one time for all devices and sessions
    }

    // Earns some coins and saves them twice, so that the file's second copy has them, too.
    void Win(Device& device) {
        device.isPurseBackupOld = true;
        device.Earn(_random.Range(1, 5));
        device.coins = device.Coins();
        bool isSaved = true;
        for (int i = 0; i < 2; ++i) {
            device.Save();
            Play(device, 4);
            isSaved = GetSaveStore().Flush() && isSaved;
        }
        if (isSaved) {
            device.isPurseBackupOld = false;
            _mostCoins = std::max(_mostCoins, device.Coins());
        }
        Note(std::string(device.name) + " has " + std::to_string(device.Coins()) + (isSaved ? "" : ", unsaved"));
    }

    void SignIn(Device& device) {
        auto& accounts = *Outside::Get().signIn;
        engine::Life& life = device.game->Game().Forever();
        const outside::SignIn::Identity marlo{outside::Provider::google, "google:marlo", "marlo@example.org", "Marlo"};
        if (!accounts.Current()) Await(device, accounts.SignInAsGuest(life));
        if (Await(device, accounts.Bind(marlo, life)).error == 10) Await(device, accounts.SignInWith(marlo, life));
        Note(std::string(device.name) + " signs in");
    }

    void Bind(Device& device) {
        if (PlayerAuthService::IsAccountConnectedToAnyProvider() || !Outside::Get().signIn->Current()) return;
        const PlayerSaveLoadService::BindingToAccount hold;
        SignIn(device);
        if (!PlayerAuthService::IsAccountConnectedToAnyProvider()) return;
        if (Await(device, Singleton::Of<PlayerSaveLoadService>().LoadDataAfterBinding()) == LogicCode::DATA_CONFLICTED) Choose(device);
    }

    void End(Device& device) {  // closes or kills the device's game
        const bool isKilled = Roll(0.5f);
        if (!isKilled) Sleep(device);
        Drop(device);
        Note(std::string(device.name) + (isKilled ? " is killed" : " is closed"));
    }

    void Drop(Device& device) {  // kills the device's game
        device.coinsInCloud = -1;
        device.game->Game().MakeCurrent();
        if (!_isTroubleOver && Roll(0.2f)) LimitDisk(0);  // what has just been saved does not reach the disk any more
        if (const outside::Account* account = Outside::Get().signIn->Current()) {
            auto read = Outside::Get().cloud->Read(kPurseRecordName, account->playerId, device.game->Game().Forever());
            const auto lookAtCoins = [](auto task, Device& to) -> engine::Task<> {
                to.coinsInCloud = (co_await std::move(task)).document["coins"].AsInt(-1);
            };
            lookAtCoins(std::move(read), device).Forget();
            device.game->Step(0.01);
        }
        device.game->Kill();
        device.game.reset();
        device.isAsleep = false;
    }

    void Damage(Device& device) {
        const fs::path files[] = {_folder / device.name / (std::string(kPurseRecordName) + ".json"),
            _folder / device.name / "player_auth.json", _folder / (std::string(device.name) + ".device"), _folder / "cloud/accounts.json"};
        const int which = _random.Range(0, 4);
        const fs::path& file = files[which];
        const fs::path good = fs::path(file) += ".bak";
        if (!fs::exists(file) || (which == 0 && device.isPurseBackupOld)) return;
        LimitDisk({});
        if (Roll(0.3f) && IsReadable(file) && fs::exists(good)) {
            fs::resize_file(good, fs::file_size(good) / 2);
            return Note(good.filename().string() + " is damaged");
        }
        // Damages the file and its second copy, where the cloud or another file still has all that is in them.
        if (Roll(0.3f) && (which == 2 || (which == 0 && device.coinsInCloud >= device.coins))) {
            for (const char* end : {"", ".bak"}) std::ofstream(fs::path(file) += end) << "torn";
            return Note(file.filename().string() + " is lost");
        }
        if (!IsReadable(good)) return;
        if (Roll(0.5f)) fs::resize_file(file, fs::file_size(file) / 2);
        else fs::remove(file);
        Note(file.filename().string() + " is damaged");
    }

    bool IsReadable(const fs::path& file) const {
        engine::Value ignored;
        const fs::path copy = _folder / "looked at";
        return fs::exists(file) && fs::copy_file(file, copy, fs::copy_options::overwrite_existing) &&
               engine::ReadFileWithBackup(copy, ignored) == engine::ReadStatus::Found;
    }

    const FreshFolder _folder;
    engine::Random _random;
    Device _devices[2]{{"home"}, {"away", true}};
    DateTime _now = DateTime::FromUnixSeconds(1'767'225'600);
    int64_t _mostCoins = 0;       // the most coins that a device has saved; the player must not have fewer in the end
    bool _isTroubleOver = false;  // true: clocks and network stay right, and no device is killed
    std::string _notes;
};

}  // namespace

TEST(Histories, TheMostHeEverHadIsThereInTheEnd) {
    for (uint64_t seed = 1; seed <= 6 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        History(seed).Run();
    }
}

// Runs only if the environment variable SLOW is set: with SLOW=460, it plays 300 seeds from 460 on.
TEST(SlowHistories, TheMostHeEverHadIsThereInTheEnd) {
    const char* slow = std::getenv("SLOW");
    if (!slow) GTEST_SKIP();
    const uint64_t first = std::strtoull(slow, nullptr, 10);
    for (uint64_t seed = first; seed < first + 300 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        History(seed).Run();
    }
}

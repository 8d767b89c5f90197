// Two devices of one player, and whatever may happen to them and to the cloud between them: also while they start, save or sign in.
// He always goes on with the copy that has more; in the end the most he ever had must be there, and all of it from one game.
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

constexpr const char *kPurse = "player_event_lunar_new_year", *kLedger = "player_event_new_year";  // their features are far away

struct Purse : BasePlayerComponent {
    int64_t Coins = 0;
    DESCRIBE(Purse, (Coins, Key("coins")))
};

template <const char* const& Collection>
struct Counter final : PlayerServiceOf<Purse> {
    Counter() : PlayerServiceOf<Purse>(Collection) {}
    void Initialize() override { this->CreateOrLoadPlayerCollection(); }
    int64_t& Coins() { return this->GetRecord().Coins; }
};
using Purses = Counter<kPurse>;
using Ledgers = Counter<kLedger>;  // says what is in the purse

class History {
public:
    explicit History(uint64_t seed) : _chance(seed) {}

    void Live() {
        const engine::LogSink before = engine::SetLogSink({});  // errors are what this is about
        for (int i = 0; i < 40; ++i) {
            try {
                Happen();
            } catch (const Killed& killed) {
                Tell(std::string(killed.device.name) + " is killed at once");
                Drop(killed.device);
            }
        }
        _isSound = true;
        fs::remove(_folder / "cloud/unreachable");
        for (Device* device : {&_devices[0], &_devices[1], &_devices[0]}) {
            if (device->game) End(*device);
            if (!Wake(*device)) break;
            Bind(*device);
            Play(*device, 130);
            Sleep(*device);
        }
        EXPECT_GE(PlayerService::Of<Purses>().Coins(), _best) << _story;
        EXPECT_EQ(PlayerService::Of<Purses>().Coins(), PlayerService::Of<Ledgers>().Coins()) << _story;
        engine::SetLogSink(before);
    }

private:
    struct Device {
        const char* name;
        std::unique_ptr<GameTest> game;
        bool isAsleep = false, isHalfSaved = false;
        int64_t coins = 0, inCloud = -1;  // as last seen
    };
    struct Killed { Device& device; };

    void Tell(const std::string& what) { _story += what + "; "; }
    bool Roll(float chance) { return _chance.Chance(chance); }

    void Happen() {
        Device& device = _devices[_chance.Range(0, 2)];
        for (Device& other : _devices)
            if (&other != &device && other.game && !other.isAsleep) Sleep(other);
        if (!Wake(device)) return;
        switch (_chance.Range(0, 8)) {
            case 0: case 1: case 2: Win(device); break;
            case 3: Play(device, 130); break;
            case 4: Bind(device); break;
            case 5: SetNetwork(device); break;
            case 6: End(device); break;
            default: End(device); Damage(device); break;
        }
    }

    // Meanwhile the network may come or go, and the device may lose its power.
    void Pass(Device& device, double seconds, float trouble) {
        device.game->Step(seconds);
        if (_isSound) return;
        if (Roll(trouble)) SetNetwork(device);
        if (Roll(trouble / 8)) throw Killed{device};
    }

    void SetNetwork(Device& device) {
        const bool isThere = _isSound || Roll(0.6f);
        device.game->Device().network = isThere;
        if (_isSound || Roll(0.7f)) fs::remove(_folder / "cloud/unreachable");
        else std::ofstream(_folder / "cloud/unreachable");
        Tell(isThere ? "network" : "no network");
    }

    void Choose(Device& device) {
        const auto purse = PlayerSaveLoadService::Slot<Purse>(kPurse);
        const auto here = purse.SnapshotFromDevice(), there = purse.SnapshotFromFirestore();
        const bool isLocal = (here ? here->Coins : -1) >= (there ? there->Coins : -1);
        Tell(std::string(device.name) + " chooses " + (isLocal ? "its own " : "the cloud's ") + std::to_string(here ? here->Coins : -1) + "/" + std::to_string(there ? there->Coins : -1));
        Singleton::Of<PlayerSaveLoadService>().SelectSnapshotAndSave(isLocal, true);
    }

    template <class T>
    T Await(Device& device, engine::Task<T> task) {
        const auto answer = std::make_shared<std::optional<T>>();
        [](engine::Task<T> awaited, std::shared_ptr<std::optional<T>> to) -> engine::Task<> { *to = co_await std::move(awaited); }(std::move(task), answer).Forget();
        for (int frames = 0; !*answer && frames < 3600; ++frames) Pass(device, 1.0 / 60, 0.05f);
        EXPECT_TRUE(*answer) << _story;
        return answer->value_or(T());
    }

    // As the start does it. False when he cannot play now.
    bool Wake(Device& device) {
        if (device.game) {
            device.game->Game().Use();
            if (_isSound) device.game->Device().network = true;
            if (!std::exchange(device.isAsleep, false)) return true;
            device.game->Device().clock = _now = _now + Duration::FromHours(_chance.Range(0, 30));
            Tell(std::string(device.name) + " wakes");
            return true;
        }
        device.game = std::make_unique<GameTest>(GameTest::Options{.saves = _folder / device.name, .cloud = _folder / "cloud"});
        device.game->Device().clock = _now;
        SetNetwork(device);
        Asked().chooseCopy = [this, &device] { Choose(device); };
        auto& hub = Singleton::Of<PlayerSaveLoadService>();
        const bool network = device.game->Device().network;
        if (network && PlayerSaveLoadService::IsAccountForgotten()) SignIn(device);
        else if (!Outside::Get().signIn->Current()) Await(device, Outside::Get().signIn->SignInAsGuest(device.game->Game().Forever()));
        const ResultCode code = Await(device, hub.LoadDataAfterFinishLogin(network));
        if (code == LogicCode::DATA_CONFLICTED) Choose(device);
        else if (!code.IsSuccess()) {
            EXPECT_FALSE(_isSound) << "he cannot play: " << _story;
            Drop(device);
            return false;
        }
        hub.IsStart = true;
        device.coins = PlayerService::Of<Purses>().Coins();
        Tell(std::string(device.name) + " starts with " + std::to_string(PlayerService::Of<Purses>().Coins()));
        return true;
    }

    void Sleep(Device& device) {
        device.game->Game().Use();
        Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
        SaveFiles().Flush();
        Singleton::Of<PlayerSaveLoadService>().OnAway();
        device.isAsleep = true;
    }

    void Play(Device& device, double seconds) {
        for (; seconds > 0; seconds -= 0.5) Pass(device, 0.5, 0.01f);
        _now = std::max(_now, device.game->Device().clock);  // one clock for all devices and sessions
    }

    // Saved twice, so that the good copy has it, too.
    void Win(Device& device) {
        auto& purse = PlayerService::Of<Purses>();
        device.isHalfSaved = true;
        device.coins = PlayerService::Of<Ledgers>().Coins() = purse.Coins() += _chance.Range(1, 5);
        for (int i = 0; i < 2; ++i) {
            PlayerService::Of<Purses>().SavePlayerCollection();
            PlayerService::Of<Ledgers>().SavePlayerCollection();
            Play(device, 4);
            SaveFiles().Flush();
        }
        device.isHalfSaved = false;
        _best = std::max(_best, purse.Coins());
        Tell(std::string(device.name) + " has " + std::to_string(purse.Coins()));
    }

    void SignIn(Device& device) {
        auto& accounts = *Outside::Get().signIn;
        engine::Life& life = device.game->Game().Forever();
        const outside::SignIn::Identity marlo{outside::Provider::google, "google:marlo", "marlo@example.org", "Marlo"};
        if (!accounts.Current()) Await(device, accounts.SignInAsGuest(life));
        if (Await(device, accounts.Bind(marlo, life)).error == 10) Await(device, accounts.SignInWith(marlo, life));
        Tell(std::string(device.name) + " signs in");
    }

    void Bind(Device& device) {
        if (PlayerAuthService::IsAccountConnectedToAnyProvider() || !Outside::Get().signIn->Current()) return;
        const PlayerSaveLoadService::Binding hold;
        SignIn(device);
        if (!PlayerAuthService::IsAccountConnectedToAnyProvider()) return;
        if (Await(device, Singleton::Of<PlayerSaveLoadService>().LoadDataAfterBinding()) == LogicCode::DATA_CONFLICTED) Choose(device);
    }

    void End(Device& device) {
        const bool isKilled = Roll(0.5f);
        if (!isKilled) Sleep(device);
        Drop(device);
        Tell(std::string(device.name) + (isKilled ? " is killed" : " is closed"));
    }

    void Drop(Device& device) {
        device.inCloud = -1;
        device.game->Game().Use();
        if (const outside::Account* account = Outside::Get().signIn->Current()) {
            auto read = Outside::Get().cloud->Read(kPurse, account->playerId, device.game->Game().Forever());
            [](auto task, Device& to) -> engine::Task<> { to.inCloud = (co_await std::move(task)).document["coins"].AsInt(-1); }(std::move(read), device).Forget();
            device.game->Step(0.01);
        }
        device.game->Kill();
        device.game.reset();
        device.isAsleep = false;
    }

    void Damage(Device& device) {
        const fs::path files[] = {_folder / device.name / (std::string(kPurse) + ".json"), _folder / device.name / "player_auth.json", _folder / (std::string(device.name) + ".device"), _folder / "cloud/accounts.json"};
        const int which = _chance.Range(0, 4);
        const fs::path& file = files[which];
        if (!fs::exists(file) || (which == 0 && device.isHalfSaved)) return;
        // The good copy, too, where all of it is known elsewhere.
        if (Roll(0.3f) && (which == 2 || (which == 0 && device.inCloud >= device.coins))) {
            for (const char* end : {"", ".bak"}) std::ofstream(fs::path(file) += end) << "torn";
            return Tell(file.filename().string() + " is lost");
        }
        if (Roll(0.5f)) fs::resize_file(file, fs::file_size(file) / 2);
        else fs::remove(file);
        Tell(file.filename().string() + " is damaged");
    }

    const FreshFolder _folder;
    engine::Random _chance;
    Device _devices[2]{{"home"}, {"away"}};
    DateTime _now = DateTime::FromUnixSeconds(1'767'225'600);
    int64_t _best = 0;
    bool _isSound = false;
    std::string _story;
};

}  // namespace

TEST(Histories, TheMostHeEverHadIsThereInTheEnd) {
    for (uint64_t seed = 1; seed <= 6 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        History(seed).Live();
    }
}

// SLOW=2 tries the next 300, and so on.
TEST(SlowHistories, TheMostHeEverHadIsThereInTheEnd) {
    const char* slow = std::getenv("SLOW");
    if (!slow) GTEST_SKIP();
    const uint64_t first = std::strtoull(slow, nullptr, 10) * 300;
    for (uint64_t seed = first; seed < first + 300 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        History(seed).Live();
    }
}

// Makes each call fail with which the game touches the player's files, one after the other: once, for a moment, or for good. Afterwards, with a sound
// disk, the player must have all that he had before and all that the game had told him he got.
#include <dlfcn.h>
#include <fcntl.h>
#include <unistd.h>

#include <atomic>
#include <chrono>

#include "foundation/preferences.h"
#include "outside/store.h"
#include "playerdata/accounts.h"
#include "shop/purchases/iap_service.h"
#include "support/expect_error.h"

namespace {

// Says which of the game's calls on files below `folder` fail, and with which error.
struct FailingDisk {
    std::string folder;
    int from = INT_MAX, to = INT_MAX, problem = EIO;  // the calls that fail, by their number
    std::string unreadableFile = {};                  // a file that can be opened but not read
    bool hasLocks = true, syncsFolders = true;        // whether files can be locked on this disk, and folders synced
    std::atomic<int> calls = 0;
};
std::atomic<FailingDisk*> s_disk = nullptr;

// What a call does to a file. A disk can refuse reads, locks and syncs by themselves.
enum class Call { Other, Read, Lock, Sync };

// Whether the call has to fail on the test's disk. If so, sets errno.
bool Fails(const char* path, Call what = Call::Other) {
    FailingDisk* disk = s_disk;
    if (!disk || !path || !std::string_view(path).starts_with(disk->folder)) return false;
    if (what == Call::Read && path == disk->unreadableFile) return errno = EIO, true;
    if (what == Call::Lock && !disk->hasLocks) return errno = ENOLCK, true;
    if (what == Call::Sync && !disk->syncsFolders && !fs::path(path).has_extension()) return errno = EINVAL, true;
    const int call = disk->calls++;
    if (call < disk->from || call >= disk->to) return false;
    errno = disk->problem;
    return true;
}

bool Fails(int file, Call what = Call::Other) {
    if (!s_disk) return false;
    char path[512];
    const ssize_t length = readlink(("/proc/self/fd/" + std::to_string(file)).c_str(), path, sizeof path - 1);
    if (length <= 0) return false;
    path[length] = 0;
    return Fails(path, what);
}

}  // namespace

// Defines a function that the linker takes in place of the C library's, so that it can fail. In C++ it has another name, because that of the library
// is already declared.
#define FAILING(result, name, failed, parameters, arguments, ...)                                 \
    extern "C" result Failing_##name parameters __asm__(#name);                                   \
    extern "C" result Failing_##name parameters {                                                 \
        static const auto real = reinterpret_cast<result(*) parameters>(dlsym(RTLD_NEXT, #name)); \
        return Fails(__VA_ARGS__) ? failed : real arguments;                                      \
    }
FAILING(int, open, -1, (const char* path, int flags, mode_t mode), (path, flags, mode), path)
FAILING(int, open64, -1, (const char* path, int flags, mode_t mode), (path, flags, mode), path)
FAILING(int, mkdir, -1, (const char* path, mode_t mode), (path, mode), path)
FAILING(int, stat, -1, (const char* path, void* found), (path, found), path)
FAILING(int, stat64, -1, (const char* path, void* found), (path, found), path)
FAILING(int, rename, -1, (const char* path, const char* to), (path, to), path)
FAILING(int, remove, -1, (const char* path), (path), path)
FAILING(int, unlink, -1, (const char* path), (path), path)
FAILING(void*, opendir, nullptr, (const char* path), (path), path)
FAILING(void*, fopen64, nullptr, (const char* path, const char* how), (path, how), path)
FAILING(ssize_t, read, -1, (int file, void* to, size_t size), (file, to, size), file, Call::Read)
FAILING(ssize_t, write, -1, (int file, const void* from, size_t size), (file, from, size), file)
FAILING(ssize_t, pread64, -1, (int file, void* to, size_t size, off_t at), (file, to, size, at), file, Call::Read)
FAILING(ssize_t, pwrite64, -1, (int file, const void* from, size_t size, off_t at), (file, from, size, at), file)
FAILING(int, ftruncate, -1, (int file, off_t size), (file, size), file)
FAILING(int, ftruncate64, -1, (int file, off_t size), (file, size), file)
FAILING(int, fsync, -1, (int file), (file), file, Call::Sync)
FAILING(int, fdatasync, -1, (int file), (file), file)
FAILING(int, fcntl64, -1, (int file, int what, void* with), (file, what, with), file, what == F_SETLK ? Call::Lock : Call::Other)
FAILING(int, flock, -1, (int file, int how), (file, how), file)

namespace {

constexpr int kGems = 500, kPackGems = 100;

class FailingDiskTest : public Accounts {
protected:
    // The saves of a player who has bought a pack before the power failed, so the purchase stands in the journal alone. A second pack is paid and has
    // not arrived yet.
    void SetUp() override {
        {
            GameTest game(first);
            game.Start();
            SetGems(kGems - kPackGems);
        }
        const fs::path older = folder / "older", cut = folder / "cut";
        fs::copy(first.saves, older, fs::copy_options::recursive);
        {
            GameTest game(first);
            game.Start();
            folder.Write("cloud/store.txt", "after = 3600");
            Buy(game);
            fs::remove(folder / "cloud/store.txt");
            SetGems(kGems);
            Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
            ASSERT_TRUE(GetSaveStore().Flush());
            _playerId = PlayerSaveLoadService::CurrentPlayerId();
            _deviceId = outside::Outside::Get().signIn->DeviceId();
            auto write = outside::Outside::Get().cloud->Write(
                "server_admin", "event_times_new_1", engine::Value::Map{{"events", engine::Value::List{}}}, game.Game().Forever());
            game.Play(0.1);
            fs::copy(first.saves, cut, fs::copy_options::recursive);
        }
        for (const auto& file : fs::directory_iterator(older)) fs::copy(file, cut, fs::copy_options::overwrite_existing);
        fs::remove_all(older);
        fs::remove_all(first.saves);
        fs::rename(cut, first.saves);
        ASSERT_TRUE(fs::exists(first.saves / "journal"));
        fs::copy(folder.path, _backup.path, fs::copy_options::recursive);
    }

    static void Buy(GameTest& game) {
        Singleton::Of<IAPService>().PurchasePack("gem_gem_1", "a pack").Forget();
        if (game.PlayUntil([&] { return game.IsShown("local_card/_yes"); }, 1)) game.Tap("local_card/_yes");
        game.Play(2);
    }

    static bool SignIn(GameTest& game) {
        auto& accounts = *outside::Outside::Get().signIn;
        accounts.Bind({outside::Provider::google, "google:marlo", "marlo@example.org", "Marlo"}, game.Game().Forever()).Forget();
        game.Play(0.5);
        return accounts.Current() && accounts.Current()->IsBound();
    }

    struct LastSeenState {
        int gems = 0;
        bool isSignedIn = false;
    };

    // Starts the game, buys gems and signs in while the disk fails; gives up after four attempts to start.
    // Returns the gems and the sign-in that the player saw last.
    LastSeenState PlayWith(FailingDisk& disk) {
        LastSeenState seen;
        GameTest game(first);
        game.Device().clock = game.Device().clock + Duration::FromSeconds(600);
        s_disk = &disk;
        bool isPlaying = false;
        Sub(&game, MessageId::can_play_game, [&](const Message&) { isPlaying = true; });
        game.Game().GetTemplates().Make("start_scene", &game.Game().Interface());
        for (int tries = 0; tries < 4 && !isPlaying; ++tries) {
            game.PlayUntil([&] { return isPlaying || game.IsShown("modal_pop_up_confirm/_buttonYes"); }, 30);
            if (isPlaying || tries == 3) break;
            game.Play(0.5);
            if (game.IsShown("modal_pop_up_confirm/_buttonYes")) game.Tap("modal_pop_up_confirm/_buttonYes");
        }
        if (isPlaying) {
            Buy(game);
            seen.isSignedIn = SignIn(game);
            seen.gems = std::stoi(Gems());
        }
        game.Close();
        s_disk = nullptr;
        return seen;
    }

    void ExpectNothingLost(const LastSeenState& seen) {
        GameTest game(first);
        game.Device().clock = game.Device().clock + Duration::FromSeconds(1200);
        game.Start();
        game.Play(2);
        EXPECT_EQ(outside::Outside::Get().signIn->DeviceId(), _deviceId);
        EXPECT_EQ(PlayerSaveLoadService::CurrentPlayerId(), _playerId);
        EXPECT_EQ(Gems(), std::to_string(std::max(kGems, seen.gems)));
        if (seen.isSignedIn) EXPECT_TRUE(PlayerAuthService::IsAccountConnectedToAnyProvider());
        game.Device().clock = game.Device().clock + Duration::FromSeconds(3700);
        game.Play(3);
        EXPECT_EQ(Gems(), std::to_string(std::max(kGems, seen.gems) + kPackGems)) << "what was on its way";
        engine::Value schedule;
        EXPECT_EQ(ReadFromCloud(game, "server_admin", "event_times_new_1", &schedule), engine::ReadStatus::Found);
        EXPECT_TRUE(schedule["events"].AsList().empty()) << "the operator's has gone";
    }

    void RestoreBackup() {
        for (const auto& entry : fs::directory_iterator(folder.path)) fs::remove_all(entry);
        fs::copy(_backup.path, folder.path, fs::copy_options::recursive);
    }

    // Fails every `step`-th call, from number `first` on.
    void FailCalls(int first, int step) {
        const ExpectError anything("");
        FailingDisk sound{folder.path.string()};
        EXPECT_TRUE(PlayWith(sound).isSignedIn);
        ASSERT_GT(sound.calls, 300);
        for (int from = first; from < sound.calls && !HasFailure(); from += step) {
            for (const int lasts : {1, 40, INT_MAX / 2}) {
                const int problem = from % 3 == 0 ? EACCES : EIO;
                SCOPED_TRACE(fmt::format("from call {} of {} on {} fail with {}", from, sound.calls.load(), lasts, problem));
                RestoreBackup();
                FailingDisk disk{folder.path.string(), from, from + lasts, problem};
                ExpectNothingLost(PlayWith(disk));
            }
        }
    }

    const FreshFolder _backup;
    std::string _playerId, _deviceId;
};

// Each file has a second copy with the same contents. If the journal cannot be read, only what stood in the journal alone is lost.
TEST_F(FailingDiskTest, ABadSectorLocksNobodyOut) {
    const ExpectError anything("");
    for (const char* file : {"first/player_moneys.json", "first/player_moneys.json.bak", "first/journal", "first.device",
             "cloud/accounts.json", "cloud/store/purchases.json", "first.preferences/preferences.json"}) {
        SCOPED_TRACE(file);
        RestoreBackup();
        ASSERT_TRUE(fs::exists(folder / file));
        FailingDisk disk{.folder = folder.path.string(), .unreadableFile = (folder / file).string()};
        const LastSeenState seen = PlayWith(disk);
        EXPECT_TRUE(seen.isSignedIn);
        if (file != std::string("first/journal")) ExpectNothingLost(seen);
    }
}

// A network folder may refuse file locks. The player can play all the same, and the cloud gets what it lacks after the next start.
TEST_F(FailingDiskTest, WithoutLocksHoldsNobodyUp) {
    const ExpectError expected("locking protocol");
    {
        GameTest game(first);
        game.Start();
        ASSERT_TRUE(SignIn(game));
    }
    GameTest game(first);
    game.Start();
    SetGems(1);
    FailingDisk disk{.folder = folder.path.string(), .hasLocks = false};
    s_disk = &disk;
    const auto before = std::chrono::steady_clock::now();
    game.Play(10);
    game.Close();
    s_disk = nullptr;
    EXPECT_LT(std::chrono::steady_clock::now() - before, std::chrono::seconds(9)) << "one lock that is waited for takes ten";
}

// Some shared folders refuse to sync a directory.
TEST_F(FailingDiskTest, WhereFoldersCannotBeSyncedTheJournalEndsAllTheSame) {
    FailingDisk disk{.folder = folder.path.string(), .syncsFolders = false};
    s_disk = &disk;
    for (int saves = 0; saves < 2; ++saves) {
        engine::SaveStore store(first.saves);
        store.Put("player_moneys", std::string(2 << 20, 'x'));  // longer than a journal gets
        EXPECT_TRUE(store.Flush());
    }
    // On a busy machine the game may end before the disk is ready, and leaves the journal to its next start.
    for (int starts = 0; starts < 5 && fs::exists(first.saves / "journal"); ++starts) {
        engine::SaveStore store(first.saves);
        store.Put("player_moneys", "x");
        EXPECT_TRUE(store.Flush());
    }
    s_disk = nullptr;
    EXPECT_FALSE(fs::exists(first.saves / "journal"));
}

TEST_F(FailingDiskTest, CostsNothing) { FailCalls(0, 97); }

// Lets the disk fail at every call that the game makes, not only at every 97th. The calls are divided among tests that run in parallel.
class SlowFailingDisk : public FailingDiskTest, public testing::WithParamInterface<int> {};
constexpr int kParallelTests = 8;
TEST_P(SlowFailingDisk, CostsNothing) {
    if (!std::getenv("SLOW")) GTEST_SKIP();
    FailCalls(GetParam(), kParallelTests);
}
INSTANTIATE_TEST_SUITE_P(, SlowFailingDisk, testing::Range(0, kParallelTests));

}  // namespace

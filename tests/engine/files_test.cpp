#include <dlfcn.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <map>
#include <optional>

#include "engine/files.h"
#include "support/expect_error.h"
#include "support/fresh_folder.h"

namespace fs = std::filesystem;
using engine::ReadStatus;
using engine::SaveStore;
using engine::Value;

// For the fsync below, which the linker takes in place of the C library's: how often it was called, how many microseconds each call takes, and
// where it notes how much of each file has reached the disk (-1: nowhere, it really syncs).
static std::atomic<int> s_syncs = 0;
static std::atomic<useconds_t> s_microsecondsPerSync = 0;
static int s_syncLog = -1;  // descriptor of the file that lists the calls; -1: fsync really syncs

struct FileOnDisk {
    uint64_t file = 0;
    int64_t createdAt = 0;  // when the file was made, since the disk gives the number of a deleted file to a new one
    int64_t size = 0;
    // Reads the data of `path`, seen from the open `folder`; without a path, that of `folder` itself.
    explicit FileOnDisk(int folder, const char* path = "") {
        struct statx s;
        if (statx(folder, path, AT_EMPTY_PATH, STATX_BASIC_STATS | STATX_BTIME, &s) != 0) return;
        file = s.stx_ino, createdAt = s.stx_btime.tv_sec * 1'000'000'000 + s.stx_btime.tv_nsec, size = static_cast<int64_t>(s.stx_size);
    }
    auto Id() const { return std::pair(file, createdAt); }
};

extern "C" int fsync(int file) {
    static const auto real = reinterpret_cast<int (*)(int)>(dlsym(RTLD_NEXT, "fsync"));
    ++s_syncs;
    usleep(s_microsecondsPerSync);
    if (s_syncLog < 0) return real(file);
    const FileOnDisk entry(file);
    return write(s_syncLog, &entry, sizeof entry) == sizeof entry ? 0 : -1;
}

class Saves : public testing::Test {
protected:
    int64_t Read(const std::string& name) {
        SaveStore store(folder.path);
        Value value;
        const ReadStatus status = store.Read(name, value);
        return status == ReadStatus::Found ? value.AsInt() : status == ReadStatus::Absent ? -1 : -2;
    }
    const FreshFolder folder;
};

TEST_F(Saves, ABrokenFileGivesItsLastGoodCopyAndARemovedOneIsAbsent) {
    for (int i = 1; i <= 2; ++i) {
        SaveStore store(folder.path);
        store.Put("coins", i);
        store.Put("../../odd name", i * 10);
        EXPECT_TRUE(store.Flush());
    }
    EXPECT_EQ(Read("coins"), 2);
    EXPECT_EQ(Read("../../odd name"), 20);
    const ExpectError expected("is damaged"), alsoExpected("is missing");
    fs::resize_file(folder / "coins.json", fs::file_size(folder / "coins.json") / 2);
    EXPECT_EQ(Read("coins"), 2);
    fs::remove(folder / "coins.json");
    EXPECT_EQ(Read("coins"), 2) << "its good copy lies beside it";
    std::ofstream(folder / "coins.json.bak") << "torn";
    EXPECT_EQ(Read("coins"), -2) << "unreadable is not absent";
    fs::remove(folder / "coins.json.bak");
    EXPECT_EQ(Read("coins"), -1);
}

// A torn file comes back with all that was saved, also if the game was killed long after that file was last written.
TEST_F(Saves, ABrokenFileLacksNothing) {
    SaveStore store(folder.path);
    for (int i = 1; i <= 12; ++i) {
        for (const char* name : {"stage", "quests", "diary", "coins"})
            if (i <= 6 || name[0] != 'c') store.Put(name, i);
        ASSERT_TRUE(store.Flush());
    }
    const FreshFolder killed;
    fs::copy(folder.path, killed.path, fs::copy_options::recursive);
    fs::resize_file(killed / "coins.json", fs::file_size(killed / "coins.json") / 2);
    Value coins;
    ASSERT_EQ(SaveStore(killed.path).Read("coins", coins), ReadStatus::Found);
    EXPECT_EQ(coins.AsInt(), 6);
}

// A damaged journal must not put an older value over the newer one that stands in a file.
TEST_F(Saves, AJournalThatIsBrokenTakesNothingBack) {
    SaveStore store(folder.path);
    for (const auto& [name, value] : {std::pair("diary", 1), std::pair("diary", 22222), std::pair("coins", 3)}) {
        store.Put(name, value);
        ASSERT_TRUE(store.Flush());
    }
    const FreshFolder killed;
    fs::copy(folder.path, killed.path, fs::copy_options::recursive);
    std::fstream journal(killed / "journal");
    std::string text(std::istreambuf_iterator<char>(journal), {});
    journal.seekp(static_cast<std::streamoff>(text.find("22222")));
    journal << '7';
    journal.close();
    const ExpectError expected("journal of the saves is damaged");
    SaveStore restarted(killed.path);
    for (const auto& [name, saved] : {std::pair("diary", 22222), std::pair("coins", 3)}) {
        Value value;
        ASSERT_EQ(restarted.Read(name, value), ReadStatus::Found);
        EXPECT_EQ(value.AsInt(), saved) << name;
    }
}

// One byte that is not valid UTF-8 must not cost the whole record, nor the records that are saved together with it.
TEST_F(Saves, BytesThatAreNoLettersAreReplaced) {
    {
        SaveStore store(folder.path);
        store.Put("name", Value::Map{{"text", "Mar\xff\xed\xa0\x80lo\xc3"}, {"coins", 7}});
    }
    SaveStore store(folder.path);
    Value value;
    ASSERT_EQ(store.Read("name", value), ReadStatus::Found);
    EXPECT_EQ(value["text"].AsText(), "Mar\uFFFD\uFFFD\uFFFD\uFFFDlo\uFFFD");
    ASSERT_TRUE(engine::ParseJson("{\"text\": \"\xe2\x82 \xf0\x9f\x8f\xae\"}", value));
    EXPECT_EQ(value["text"].AsText(), "\uFFFD\uFFFD \U0001F3EE");
}

TEST_F(Saves, WhatWasSavedOnlyOnceHasAGoodCopy) {
    const ExpectError expected("the last good copy is used");
    {
        SaveStore store(folder.path);
        store.Put("coins", 7);
    }
    fs::resize_file(folder / "coins.json", fs::file_size(folder / "coins.json") / 2);
    EXPECT_EQ(Read("coins"), 7);
}

// One file of a batch cannot be replaced, as on a full disk, neither when it is saved nor at the next start. The journal keeps the batch until it
// can.
TEST_F(Saves, ABatchThatCannotBeFinishedIsNotForgotten) {
    const ExpectError expected("could not be written");
    const auto save = [this](int paid) {
        SaveStore store(folder.path);
        store.Put("paid", paid);
        store.Put("purse", 10 - paid);
        return store.Flush();
    };
    const fs::path obstacle = folder / "purse.json.new";
    ASSERT_TRUE(save(1));
    fs::create_directories(obstacle / "in the way");
    ASSERT_FALSE(save(2));  // the journal of this save stays on the disk
    {
        SaveStore store(folder.path);
        EXPECT_FALSE(store.Flush());
        Value purse;
        EXPECT_EQ(store.Read("purse", purse), ReadStatus::Found);
        EXPECT_EQ(purse.AsInt(), 8);
        fs::remove_all(obstacle);
        store.Put("other", 1);
        EXPECT_TRUE(store.Flush());
    }
    EXPECT_EQ(Read("paid"), 2);
    EXPECT_EQ(Read("purse"), 8);
}

// The second copy of a file cannot be written, as on a full disk. Until it can, the journal keeps what was saved.
TEST_F(Saves, WithoutRoomForAGoodCopyABrokenFileLacksNothing) {
    const fs::path obstacle = folder / "coins.json.bak.new";
    for (int i = 1; i <= 2; ++i) {
        SaveStore store(folder.path);
        store.Put("coins", i);
        EXPECT_TRUE(store.Flush());
        fs::create_directories(obstacle / "in the way");
    }
    fs::remove_all(obstacle);
    fs::resize_file(folder / "coins.json", fs::file_size(folder / "coins.json") / 2);
    EXPECT_EQ(Read("coins"), 2);
}

// A process moves money from one file to another until it is killed. The files' sum must never change.
TEST_F(Saves, KilledAtAnyMomentABatchCountsWholeOrNotAtAll) {
    int64_t last = 0;
    useconds_t patience = 3000;
    for (int round = 0; round < 60; ++round) {
        const pid_t child = fork();
        if (child == 0) {
            SaveStore store(folder.path);
            Value value;
            int64_t paid = store.Read("paid", value) == ReadStatus::Found ? value.AsInt() : 0;
            for (;;) {
                ++paid;
                store.Put("paid", paid);
                store.Put("purse", 1'000'000 - paid);
                store.Commit();
                usleep(200);
            }
        }
        usleep(patience + static_cast<useconds_t>(round * 377));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        const int64_t paid = Read("paid"), purse = Read("purse");
        if (paid == -1) {  // killed before the first save, which takes long on a busy machine
            patience += 5000;
            continue;
        }
        ASSERT_EQ(paid + purse, 1'000'000) << "round " << round;
        ASSERT_GE(paid, last);
        last = paid;
    }
    EXPECT_GT(last, 0);
}

// The power fails while a process pays from one file into another: files that had not reached the disk yet are torn, but the sum stays.
TEST_F(Saves, WithoutPowerABatchCountsWholeOrNotAtAll) {
    int64_t last = 0;
    useconds_t patience = 3000;
    for (int round = 0; round < 60; ++round) {
        const FreshFolder diary;
        const fs::path entries = diary / "on_disk";
        std::map<std::pair<uint64_t, int64_t>, int64_t> safe;
        const auto note = [&](const FileOnDisk& entry) { safe[entry.Id()] = entry.size; };
        for (const auto& file : fs::directory_iterator(folder.path)) note(FileOnDisk(AT_FDCWD, file.path().c_str()));
        const pid_t child = fork();
        if (child == 0) {
            s_syncLog = open(entries.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600);
            SaveStore store(folder.path);
            Value value;
            int64_t paid = store.Read("paid", value) == ReadStatus::Found ? value.AsInt() : 0;
            for (;;) {
                ++paid;
                if (paid % 100 == 0) store.Put("seldom", paid);
                store.Put("paid", paid);
                store.Put("purse", 1'000'000 - paid);
                store.Put("thrice", 3 * paid);
                store.Commit();
                usleep(200);
            }
        }
        usleep(patience + static_cast<useconds_t>(round * 377));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        std::ifstream in(entries, std::ios::binary);
        for (FileOnDisk entry(-1); in.read(reinterpret_cast<char*>(&entry), sizeof entry);) note(entry);
        for (const auto& file : fs::directory_iterator(folder.path)) {
            const FileOnDisk now(AT_FDCWD, file.path().c_str());
            fs::resize_file(file, static_cast<uintmax_t>((safe[now.Id()] + now.size) / 2));
        }
        const int64_t paid = Read("paid"), purse = Read("purse"), thrice = Read("thrice"), seldom = Read("seldom");
        if (paid == -1) {
            patience += 5000;
            continue;
        }
        ASSERT_EQ(paid + purse, 1'000'000) << "round " << round;
        ASSERT_EQ(thrice, 3 * paid);
        ASSERT_TRUE(seldom == -1 || seldom == paid / 100 * 100) << seldom << " with " << paid;
        ASSERT_GE(paid, last);
        last = paid;
        if (seldom == -1) continue;
        const ExpectError expected("the last good copy is used");
        fs::resize_file(folder / "seldom.json", 10);
        ASSERT_EQ(Read("seldom"), seldom) << "its good copy was torn, too";
        fs::copy_file(folder / "seldom.json.bak", folder / "seldom.json", fs::copy_options::overwrite_existing);
    }
    EXPECT_GT(last, 0);
}

// A disk that has to write at once wakes up, and each time costs battery.
TEST_F(Saves, NeedTheDiskOnce) {
    SaveStore store(folder.path);
    const int before = s_syncs, saves = 300;
    for (int i = 1; i <= saves; ++i) {
        for (const char* name : {"coins", "stage", "quests", "diary"}) store.Put(name, std::string(1500, 'a') + std::to_string(i));
        EXPECT_TRUE(store.Flush());
    }
    EXPECT_LT(s_syncs - before, saves * 1.2);
}

// Forty files on a disk that is busy with something else.
TEST_F(Saves, NobodyWaitsForASlowDisk) {
    using Clock = std::chrono::steady_clock;
    const auto name = [](int i) { return "file" + std::to_string(i); };
    std::optional<SaveStore> store(folder.path);
    for (int i = 0; i < 40; ++i) store->Put(name(i), i);
    ASSERT_TRUE(store->Flush());
    s_microsecondsPerSync = 50'000;
    for (int start = 0; start < 2; ++start) {
        const auto before = Clock::now();
        store.reset();
        EXPECT_LT(Clock::now() - before, std::chrono::seconds(1)) << "leaving";
        const auto between = Clock::now();
        store.emplace(folder.path);
        EXPECT_LT(Clock::now() - between, std::chrono::seconds(1)) << "coming back";
        for (int i = 0; i < 40; ++i) {
            Value value;
            ASSERT_EQ(store->Read(name(i), value), ReadStatus::Found);
            EXPECT_EQ(value.AsInt(), i);
        }
        store->Put(name(0), 0);
    }
    s_microsecondsPerSync = 0;
    store.reset();
    EXPECT_FALSE(fs::exists(folder / "journal")) << "on a quick disk all is tidy again";
}

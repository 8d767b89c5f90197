#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/files.h"
#include "support/expect_error.h"
#include "support/fresh_folder.h"

namespace fs = std::filesystem;
using engine::ReadStatus;
using engine::SaveStore;
using engine::Value;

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
    const ExpectError expected("cannot be read"), alsoExpected("is missing");
    fs::resize_file(folder / "coins.json", fs::file_size(folder / "coins.json") / 2);
    EXPECT_EQ(Read("coins"), 1);
    fs::remove(folder / "coins.json");
    EXPECT_EQ(Read("coins"), 1) << "its good copy lies beside it";
    std::ofstream(folder / "coins.json.bak") << "torn";
    EXPECT_EQ(Read("coins"), -2) << "unreadable is not absent";
    fs::remove(folder / "coins.json.bak");
    EXPECT_EQ(Read("coins"), -1);
}

// One byte that is no letter must not cost the whole record, nor those that were written with it before.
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

// Killed on the way, and at the next start one of the files cannot be replaced: as on a disk that is full.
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
    ASSERT_FALSE(save(2));  // its journal stays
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

// A process pays from one file into another until it is killed: the sum always stays.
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

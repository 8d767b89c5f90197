#include "playerdata/past_seasons.h"

#include <gtest/gtest.h>

TEST(PastSeasons, OfTooManyTheNewestAreKept) {
    engine::Value::List saved;
    for (const int number : {1, 2, 3, 4}) saved.emplace_back(engine::Value::Map{{"number", number}});
    PastSeasons seasons;
    EXPECT_TRUE(seasons.Load(saved));
    const auto has = [&](int number) {
        return seasons.Has([number](const engine::Value& season) { return season["number"].AsInt() == number; });
    };
    EXPECT_FALSE(has(1));
    EXPECT_TRUE(has(2));
    EXPECT_TRUE(has(4));
}

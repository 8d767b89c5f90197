#include "engine/draw/tile_grid.h"
#include "support/tests.h"

#include <random>

using engine::paint::Box;
using engine::paint::Tile;

TEST(TileGrid, FewRectanglesLieOnAllThatChangedAndOnNothingThatIsClosed) {
    engine::paint::TileGrid grid;
    grid.Fit(1080, 1920);
    std::minstd_rand chance(1);
    std::vector<Box> parts;
    for (unsigned round = 0; round < 300; ++round) {
        std::vector<Tile> tiles(grid.Count());
        for (Tile& tile : tiles)
            tile = chance() % (2 + round % 40) == 0 ? Tile::Changed : round % 2 && chance() % 9 == 0 ? Tile::Closed : Tile::Same;
        grid.FindChanges(parts, tiles);
        std::vector<int> painted(tiles.size());
        for (const Box& part : parts) {
            EXPECT_TRUE(grid.WholeWindow().Holds(part));
            grid.Each(part, [&](size_t tile) { ++painted[tile]; });
        }
        for (size_t tile = 0; tile < tiles.size(); ++tile) {
            if (tiles[tile] == Tile::Changed) EXPECT_GE(painted[tile], 1) << round;
            if (tiles[tile] == Tile::Closed) EXPECT_EQ(painted[tile], 0) << round;
        }
    }
}

TEST(TileGrid, WhatLiesCloseIsPaintedInOneGo) {
    engine::paint::TileGrid grid;
    grid.Fit(1080, 1920);
    std::vector<Box> parts;
    const auto changes = [&](std::initializer_list<Box> places) {
        std::vector<Tile> tiles(grid.Count());
        for (const Box& place : places) grid.Each(place, [&](size_t tile) { tiles[tile] = Tile::Changed; });
        grid.FindChanges(parts, tiles);
        return parts.size();
    };
    EXPECT_EQ(changes({}), 0u);
    EXPECT_EQ(changes({{0, 0, 1080, 1920}}), 1u);
    EXPECT_EQ(parts.front(), grid.WholeWindow()) << "the last row is lower than a tile";
    EXPECT_EQ(changes({{64, 64, 128, 128}}), 1u);
    EXPECT_EQ(parts.front(), (Box{64, 64, 128, 128})) << "a tile's right and lower edges belong to the next";
    EXPECT_EQ(changes({{100, 100, 200, 200}, {220, 100, 300, 200}}), 1u);
    EXPECT_EQ(changes({{0, 0, 100, 100}, {900, 1700, 1000, 1800}}), 2u);
}

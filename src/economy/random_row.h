#pragma once
#include <vector>

#include "engine/game.h"

// Draws one of a table's rows by chance, with its `rate` as the weight. Returns the first row if all rates are 0, and null for an empty list.
template <class Row>
const Row* PickRandomRow(const std::vector<Row>& rows) {
    if (rows.empty()) return nullptr;
    std::vector<float> rates;
    for (const Row& row : rows) rates.push_back(row.rate);
    return &rows[static_cast<size_t>(std::max(0, engine::Game::Current().GetRandom().PickByWeight(rates)))];
}

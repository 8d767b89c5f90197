#pragma once
#include <cmath>
#include <map>

#include "economy/big_number.h"

// Reads a table that never ends: returns the row of a level or, past the last row, what `beyond` makes of the last row and of the number of levels
// after it.
template <class Row, class Beyond>
Row RowOfLevel(const std::map<int, Row>& rows, int level, Beyond beyond) {
    if (const auto row = rows.find(level); row != rows.end()) return row->second;
    if (rows.empty()) return beyond(Row(), level);
    return beyond(rows.rbegin()->second, level - rows.rbegin()->first);
}

// An amount that grows by the same factor with each level.
inline BigNumber AmountAfterLevels(const BigNumber& amount, float factor, int levels) {
    return amount * std::pow(static_cast<double>(factor), levels);
}

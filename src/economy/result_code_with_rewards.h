#pragma once
// How an operation of the player ended, and what it gave.
#include <optional>

#include "economy/resource_item.h"
#include "foundation/result_code.h"

struct ResultCodeWithReward : ResultCode {
    std::optional<ResourceItem> Reward;
    using ResultCode::ResultCode;
    ResultCodeWithReward& WithLogicCode(int32_t code, std::optional<ResourceItem> reward) {
        return LogicCode = code, Reward = std::move(reward), *this;
    }
};

struct ResultCodeWithRewards : ResultCode {
    std::vector<ResourceItem> Rewards;
    using ResultCode::ResultCode;
    ResultCodeWithRewards& WithLogicCode(int32_t code, std::vector<ResourceItem> rewards) {
        return LogicCode = code, Rewards = std::move(rewards), *this;
    }
};

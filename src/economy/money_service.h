#pragma once
#include "analytics/sources.h"
#include "economy/money_type.h"
#include "playerdata/player_service.h"

struct PlayerMoney {
    ::MoneyType MoneyType = ::MoneyType::none;
    BigNumber Value;
    DESCRIBE(PlayerMoney, (MoneyType, Key("money_type")), (Value, Key("money_value")))
};

struct PlayerMoneyCollection : BasePlayerComponent {
    engine::Dictionary<MoneyType, PlayerMoney> Moneys;  // only the types that the player has ever had

    BigNumber GetMoney(MoneyType type) const;
    void AddMoney(MoneyType type, const BigNumber& value);
    void SubMoney(MoneyType type, const BigNumber& value);  // never below zero
    void SetMoney(MoneyType type, const BigNumber& value);
    DESCRIBE(PlayerMoneyCollection, (Moneys, Key("moneys")))
};

// Keeps how much of each MoneyType the player has. Only this service changes a balance, and it publishes money_change each time, so that all
// counters on the screen are up to date. SubMoney does not refuse a price that is too high: callers ask IsHaveEnoughMoney first.
class MoneyService final : public PlayerServiceOf<PlayerMoneyCollection> {
public:
    MoneyService();
    void Initialize() override { CreateOrLoadPlayerCollection(); }

    BigNumber GetMoney(MoneyType type) { return GetRecord().GetMoney(type); }
    bool IsHaveEnoughMoney(MoneyType type, const BigNumber& value) { return GetMoney(type) >= value; }
    bool IsHaveEnoughMoney(MoneyType type, int value) { return IsHaveEnoughMoney(type, BigNumber(UnitType::normal, value)); }
    void AddMoney(MoneyType type, const BigNumber& value);
    void AddMoney(MoneyType type, int value) { AddMoney(type, BigNumber(UnitType::normal, value)); }
    void AddMoneys(std::span<const std::pair<MoneyType, BigNumber>> moneys);
    void AddAllDungeonKey(const BigNumber& value);  // value: how many keys of each kind the player gets
    void SubMoney(MoneyType type, const BigNumber& value, SpendSource source, std::string_view sourceId = {}, bool isSave = true);
    void SetMoney(MoneyType type, const BigNumber& value);
    bool IsCheatMoney() { return GetMoney(MoneyType::gem) >= BigNumber(UnitType::B, 5); }  // nobody earns so many gems

protected:
    void MendRecord(PlayerMoneyCollection& record) override;  // files each amount under its own MoneyType
};

#include "economy/money_service.h"

#include "economy/resource_tracker.h"
#include "playerdata/rekey_by_id.h"

BigNumber PlayerMoneyCollection::GetMoney(MoneyType type) const {
    const PlayerMoney* money = Moneys.Find(type);
    return money ? money->Value : BigNumber(UnitType::normal, 0);
}

void PlayerMoneyCollection::AddMoney(MoneyType type, const BigNumber& value) {
    const PlayerMoney* money = Moneys.Find(type);
    SetMoney(type, money ? money->Value + value : value);
}

void PlayerMoneyCollection::SubMoney(MoneyType type, const BigNumber& value) {
    if (PlayerMoney* money = Moneys.Find(type)) money->Value = money->Value - value;
}

void PlayerMoneyCollection::SetMoney(MoneyType type, const BigNumber& value) {
    if (type != MoneyType::none) Moneys[type] = {type, value};
}

MoneyService::MoneyService() : PlayerServiceOf("player_moneys") {}

void MoneyService::MendRecord(PlayerMoneyCollection& record) { RekeyById(record.Moneys, &PlayerMoney::MoneyType); }

void MoneyService::AddMoney(MoneyType type, const BigNumber& value) {
    GetRecord().AddMoney(type, value);
    SavePlayerCollection();
    Pub(this, MessageId::money_change, type);
    Pub(this, MessageId::money_earn, MoneyMessage{type, value});
}

void MoneyService::AddMoneys(std::span<const std::pair<MoneyType, BigNumber>> moneys) {
    for (const auto& [type, value] : moneys) {
        GetRecord().AddMoney(type, value);
        Pub(this, MessageId::money_change, type);
    }
    SavePlayerCollection();
}

void MoneyService::AddAllDungeonKey(const BigNumber& value) {
    using enum MoneyType;
    AddMoneys(std::vector<std::pair<MoneyType, BigNumber>>{{dungeon_gold_key, value}, {dungeon_gem_key, value}, {dungeon_relic_key, value},
        {dungeon_trait_key, value}, {dungeon_ring_key, value}});
}

void MoneyService::SubMoney(MoneyType type, const BigNumber& value, SpendSource source, std::string_view sourceId, bool isSave) {
    GetRecord().SubMoney(type, value);
    if (isSave) SavePlayerCollection();
    Pub(this, MessageId::money_change, type);
    Pub(this, MessageId::money_use, MoneyMessage{type, value});
    if (source != SpendSource::none) FirebaseResourceTracker::LogSpendResource({type, value}, source, sourceId);
}

void MoneyService::SetMoney(MoneyType type, const BigNumber& value) {
    GetRecord().SetMoney(type, value);
    SavePlayerCollection();
    Pub(this, MessageId::money_change, type);
}

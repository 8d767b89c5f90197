#include "economy/register.h"

#include "analytics/analytics.h"
#include "economy/effect_service.h"
#include "economy/item_random_service.h"
#include "economy/known_ids.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "economy/resource_service.h"
#include "foundation/singleton.h"

void RegisterEconomy(engine::Game& game) {
    PlayerService::Register<EffectService>(20);
    PlayerService::Register<PlayerStatsService>(22);
    PlayerSaveLoadService::Slot<PlayerMoneyCollection>("player_moneys");
    PlayerSaveLoadService::Slot<PlayerStatsCollection>("player_stats");
    Player::PreloadEnhanceCosts();

    const auto held = [](MoneyType type) {
        return [type] {
            const auto purse = PlayerSaveLoadService::Slot<PlayerMoneyCollection>("player_moneys").GetSnapshot();
            return fmt::format("{:.2f}", purse ? purse->GetMoney(type).GetValueInDouble() : 0);
        };
    };
    Analytics::SetUserProperty("remaining_coin", held(MoneyType::gold));
    Analytics::SetUserProperty("remaining_gem", held(MoneyType::gem));
    ResourceService::SetOwner(ResourceType::money, [](const ResourceItem& item) {
        PlayerService::Of<MoneyService>().AddMoney(static_cast<MoneyType>(item.ResourceId), item.ResourceBigNumber);
    });
    KnownIds::Set(ResourceType::money, [](int id) { return id >= 0 && !engine::EnumName(static_cast<MoneyType>(id)).empty(); });
    ResourceService::SetOwner(ResourceType::all_dungeon_key,
        [](const ResourceItem& item) { PlayerService::Of<MoneyService>().AddAllDungeonKey(item.ResourceBigNumber); });
    ResourceService::SetConverter(ResourceType::item_random, [](const ResourceItem& item) {
        return Singleton::Of<ItemRandomService>().RandomItems(
            {{static_cast<RarityEnum>(item.ResourceId), item.ResourceBigNumber.GetValueInInteger()}});
    });
    ResourceService::SetConverter(ResourceType::pet_random, [](const ResourceItem& item) {
        return Singleton::Of<ItemRandomService>().RandomPetItems(
            {{static_cast<RarityEnum>(item.ResourceId), item.ResourceBigNumber.GetValueInInteger()}});
    });
}

#include "economy/money_service.h"
#include "growth/zodiac/zodiac_service.h"
#include "viewsheet/feature_views.h"

namespace {

// Sets up the zodiac for pictures: the player has found many stars, put items on some of them, and has tickets.
const SampleProgress stars([] {
    auto& stars = PlayerService::Of<ZodiacService>();
    for (int id = 1; id <= 40; ++id)
        if (id % 7 != 4 || id <= 5) stars.OnReceiveZodiacStar(id, 1 + id % 4);
    for (int id = 1; id <= 40; ++id)
        for (const int item : stars.GetItemIdStarCanEquip(id))
            if (id % 4 != 3 && stars.OnEquipItemToStar(id, item).IsSuccess()) break;
    stars.OnReceiveZodiacExp(1700);
    PlayerService::Of<MoneyService>().AddMoney(MoneyType::zodiac_ticket, 20);
});

const ViewArguments star("modal_zodiac_star", [] { return Args{2}; });
const ViewArguments finds("modal_zodiac_show_rewards", [] {
    std::vector<ResourceItem> found;
    for (int i = 0; i < 20; ++i)
        found.push_back(i % 5 == 3 ? ResourceItem(ResourceType::money, static_cast<int>(MoneyType::gem), 15)
                                   : ResourceItem(ResourceType::zodiac_star, i * 3 + 1, 1));
    return Args{found};
});

}  // namespace

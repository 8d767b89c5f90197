// Sets up a player's quests for pictures of their pages: a main quest of the second week, and daily quests of which some are done.
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "social/quests/quest_service.h"
#include "viewsheet/feature_views.h"

namespace {

const SampleProgress quests([] {
    QuestService& service = PlayerService::Of<QuestService>();
    service.CheatMainQuest(62);
    auto all = service.DailyQuestNewService().GetDailyQuests();
    for (size_t i = 0; i < all.size(); ++i) {
        if (i % 2) continue;
        all[i]->QuestState = QuestState::done_not_claim;
        if (i % 4 == 0) service.DailyQuestNewService().ClaimOneQuest(all[i]->QuestId);
    }
});

const ViewArguments weapon("modal_preview_weapon", [] { return Args{5}; });
const ViewArguments armor("modal_preview_armor", [] { return Args{8}; });
const ViewArguments pet("modal_preview_pet", [] { return Args{3}; });
const ViewArguments activityPreviewItem("activity_preview_item", [] {
    return Args{LocalizeService::GetLocalizedString("preview_money_elder_stone"),
        LoadSpriteService::LoadIcon(ResourceType::money, static_cast<int>(MoneyType::elder_stone))};
});

}  // namespace

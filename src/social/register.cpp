#include "social/register.h"

#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/questions.h"
#include "social/quests/quest_views.h"

void RegisterSocial(engine::Game& game) {
    game.GetTemplates().Register<QuestItemViewUI, ModalDailyQuestUI, MainQuestUIManager>();
    PlayerService::Register<QuestService>(23);
    auto& tables = Singleton::Of<LoadResourceService>();
    tables.AddPreload<Quest::MainQuestDataConfig>();
    tables.AddPreload<Quest::DailyQuestDataConfig>();
    Asked().currentMainQuestId = [] { return PlayerService::Of<QuestService>().GetCurrentMainQuestId(); };
    Singleton::Of<NotificationService>().SetTest(NotificationType::daily_quest, [] { return PlayerService::Of<QuestService>().DailyQuestNewService().IsHaveClaimableQuest(); });
}

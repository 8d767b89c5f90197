#include "home/developer/cheat_tabs.h"
#include "social/quests/quest_service.h"

using In = const CheatInputs&;

std::vector<CheatTab> QuestsTabs() {
    return {
        {"CheatQuest", {{"_inputMainQuestId"}},
            {{"_setMainQuestBtn", "Main quest",
                 [](In in) { PlayerService::Of<QuestService>().CheatMainQuest(in.GetIntegerOr1("_inputMainQuestId")); }},
                {"_resetDailyQuestBtn", "New call sheet",
                    [](In) {
                        PlayerService::Of<QuestService>().DailyQuestNewService().RefreshDailyQuest(),
                            PlayerService::Of<QuestService>().SavePlayerCollection();
                    }}}},
    };
}

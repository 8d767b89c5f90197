// How long a change of the player's money takes while forty quests count it, and the red dots of the home screen are updated.
#include <benchmark/benchmark.h>

#include "economy/money_service.h"
#include "social/quests/quest_service.h"
#include "support/game_test.h"

static void MoneyChangesWithFortyQuestsListening(benchmark::State& state) {
    GameTest game;
    std::vector<PlayerQuestBase> quests(40);
    for (PlayerQuestBase& quest : quests)
        BaseQuest::Begin(quest, {QuestType::earn_currency, QuestTarget::money, static_cast<int>(MoneyType::gold), 2000000000},
            MessageId::on_diary_quest_update);
    auto& dots = Singleton::Of<NotificationService>();
    for (auto _ : state) {
        PlayerService::Of<MoneyService>().AddMoney(MoneyType::gold, 1);
        dots.PushNotification(NotificationType::hero_change);
        dots.PushNotification(NotificationType::daily_quest);
        dots.UpdateDots();
    }
}
BENCHMARK(MoneyChangesWithFortyQuestsListening)->Unit(benchmark::kMicrosecond);

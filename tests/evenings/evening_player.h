#pragma once
// A player who starts the game several times with the same saves. At the first start he gets the story and then the lessons.
//
//   EveningPlayer player;
//   player.StartGame();
//   player.TapThroughStory();
//   player.FollowHints(120);  // seconds
//   EXPECT_EQ(player.RestartAndCompare(true), "");
#include <map>

#include "campaign/campaign_service.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "foundation/questions.h"
#include "heroes/hero_service.h"
#include "social/quests/quest_service.h"
#include "support/game_test.h"
#include "uikit/notification_observer.h"
#include "uikit/turns.h"
#include "uikit/tutorial_service.h"
#include "uikit/unlock_feature_service.h"

// What the player owns and has reached, as numbers that may not fall between two starts.
using Belongings = std::map<std::string, double>;

// Lists what the player has less of than before, but for names that begin with `without`. Empty if there is nothing.
inline std::string DescribeLosses(const Belongings& now, const Belongings& before, std::string_view without = "") {
    std::string less;
    for (const auto& [name, had] : before) {
        if (!without.empty() && name.starts_with(without)) continue;
        const auto has = now.find(name);
        if (has == now.end() || has->second < had * (1 - 1e-6))
            less += fmt::format("{}: {} instead of {}\n", name, has == now.end() ? 0 : has->second, had);
    }
    return less;
}

// Plays the start of a new game as a player would, and restarts it with the same saves.
class EveningPlayer {
public:
    FreshFolder folder;
    std::optional<GameTest> game;
    bool hasNetwork = true;
    uint64_t seed = 1;
    std::function<void()> whenRegistered;  // called at each start, when the game is set up but does not run yet

    // Starts the game, so many seconds after it was left.
    void StartGame(double secondsLater = 60) {
        const std::optional<engine::DateTime> left = game ? std::optional(game->Device().clock) : std::nullopt;
        game.reset();
        game.emplace(GameTest::Options{.saves = folder / "saves", .cloud = folder / "cloud", .seed = seed, .lessons = true});
        if (left) game->Device().clock = *left + engine::Duration::FromSeconds(secondsLater);
        game->Device().network = hasNetwork;
        if (whenRegistered) whenRegistered();
        game->Start();
    }
    void TapThroughStory() {
        for (int taps = 0; taps < 40 && game->IsShown("activity_story"); ++taps) {
            if (game->IsShown("activity_story/button")) game->Tap("activity_story/button");
            game->Play(0.3);
        }
        ASSERT_FALSE(game->IsShown("activity_story"));
        game->Play(1);
    }
    // For so many seconds, does what the game's hints show and nothing else.
    void FollowHints(double seconds) {
        for (const double end = game->Game().UnscaledNow() + seconds; game->Game().UnscaledNow() < end;) game->DoNextStep();
    }

    // Goes to the home screen, ends the game and starts it again later. Lists what the player has less of then, and the red dots that were not lit
    // before.
    std::string RestartAndCompare(bool isKilled, double secondsLater = 1) {
        for (int pages = 0; pages < 10 && (Turns::IsAnyPageOpen() || !UIService::IsInMainMenu()); ++pages) game->Back(), game->Play(1);
        game->Play(1);
        const Belongings before = ReadBelongings();
        if (isKilled) game->Play(4);  // the last changes are saved within three seconds
        const auto dots = Dots();
        const engine::DateTime day = TimeService::TodayMidnight();
        isKilled ? game->Kill() : game->Close();
        StartGame(secondsLater);
        game->Play(1);
        const bool isSameDay = day == TimeService::TodayMidnight();
        std::string less = DescribeLosses(ReadBelongings(), before, isSameDay ? "" : "task of the day");
        if (isSameDay && secondsLater < 60)
            for (const auto& [place, shines] : Dots())
                if (const auto shone = dots.find(place); shines && shone != dots.end() && !shone->second)
                    less += "a dot at " + place + " that he has not seen before\n";
        return less;
    }
    // Each kind of red dot on the screen, and whether one of them is lit.
    std::map<std::string, bool> Dots() {
        std::vector<NotificationObserver*> all;
        game->Game().Interface().GetAllBelow(all, false);
        std::map<std::string, bool> dots;
        for (const NotificationObserver* one : all)
            dots[std::string(engine::EnumName(one->notificationType))] |= one->notificationObject->IsActive();
        return dots;
    }

    static Belongings ReadBelongings() {
        Belongings all;
        const auto each = [&all]<class E>(const char* what, E, auto number) {
            for (const auto& member : engine::EnumMembers<E>())
                all[fmt::format("{} {}", what, member.name)] = static_cast<double>(number(static_cast<E>(member.value)));
        };
        each("money", MoneyType(), [](MoneyType money) { return PlayerService::Of<MoneyService>().GetMoney(money).GetValueInDouble(); });
        each("open", FeatureType(), [](FeatureType feature) { return Singleton::Of<UnlockFeatureService>().IsUnlocked(feature); });
        each("lesson", TutorialFeatureType(),
            [](TutorialFeatureType lesson) { return PlayerService::Of<TutorialService>().IsTutorialCompleted(lesson); });
        auto& quests = PlayerService::Of<QuestService>();
        const PlayerQuestBase& quest = quests.GetCurrentMainQuest();
        all["quest"] = quest.QuestId * 1e6 + (quest.QuestState == QuestState::doing ? quest.QuestProgress : 9e5);
        for (const PlayerQuestBase* daily : quests.DailyQuestNewService().GetDailyQuests())
            all["task of the day " + std::to_string(daily->QuestId)] = daily->QuestProgress;
        all["stage"] = PlayerService::Of<CampaignService>().GetMaxStage();
        for (const auto line : {EnhanceStatType::ATTACK_1, EnhanceStatType::HEALTH_1, EnhanceStatType::HEALTH_REGEN_1})
            all[std::string(engine::EnumName(line))] = PlayerService::Of<PlayerStatsService>().GetEnhanceStatLevel(line);
        all["power"] = PlayerService::Of<PlayerStatsService>().Power.GetValueInDouble();
        all["training"] = PlayerService::Of<HeroService>().GetTimesTrained();
        for (int pool = 0; pool < 3; ++pool) all["pulls " + std::to_string(pool)] = Asked().gachaPulls(pool);
        return all;
    }
};

// Plays the angry giant's league: spends all keys when the player opens the game, and saves half of the candy until it buys the hero of the league's
// shop.
#include "battle/gameplay_mode_controller.h"
#include "economy/money_service.h"
#include "events/giant/event_angry_giant_service.h"
#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "heroes/hero_service.h"
#include "playcurve/feature_player.h"
#include "playerdata/schedule/server_admin_load_service.h"
#include "uikit/feature_gate.h"

namespace {

class GiantPlayer : public FeaturePlayer {
    static EventAngryGiantService& League() { return PlayerService::Of<EventAngryGiantService>(); }
    static int Candy() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::candy).GetValueInInteger(); }
    engine::DateTime _firstSeason;  // the league's first week, moved a year back: the simulated days may lie before the real one
    static inline int candySpent = 0, season = 0;  // season: how many seasons have ended
    // Texts: how the last season ended, and how many seconds each fight of the day took, with a minus behind those that were lost.
    static inline std::string last, fights;
    // This month's fights, and those of them that were over in the first third of the time.
    static inline int fightCount = 0, quickFights = 0;

    engine::Task<> ClaimAndPlay() override {
        const OnlineScope online;
        co_await EventService::GetActiveEventTimes();
        EventTime& weeks = Singleton::Of<ServerAdminLoadService>().EventTimes()[EventType::event_angry_giant];
        if (weeks.FirstSeason != _firstSeason)
            weeks.FirstSeason = _firstSeason = weeks.FirstSeason - Duration::FromSeconds(52.0 * static_cast<double>(weeks.SeasonDuration));
        if (!FeatureGate::IsOpen(FeatureType::event_angry_giant) || !League().IsOpen()) co_return;
        League().OnEnterEventCalculate();
        if (const auto& result = League().SeasonResult()) {
            last = fmt::format(", season {}: place {} in {}", ++season, result->rankNumber, engine::EnumName(result->oldRank));
            League().OnSeasonResultShown();
        }
        ScreenNavigatorLauncher::Launch();  // creates the screens: the fight's clock is on one
        while (person->watchesAds && League().CanWatchAdToGetKey() && League().OnWatchAdToGetKey().IsSuccess()) {}
        while (League().EnterBattleByKey().IsSuccess()) {
            const int keys = League().CountKeys(), level = League().GetBattleLevel();
            const double begin = engine::Game::Current().ScaledNow();
            Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::event_angry_giant);
            co_await Until([] { return ManagerModeBase::instance->gameplayMode == GameplayMode::campaign; }, 120);
            UIService::CloseAllModals();
            const double seconds = engine::Game::Current().ScaledNow() - begin;
            fights += fmt::format(" {:.0f}{}", seconds, League().GetBattleLevel() > level ? "" : "-");
            ++fightCount, quickFights += seconds < League().GetBattleTime() / 3;
            if (League().CountKeys() >= keys) break;
        }
        const bool isSaving = !PlayerService::Of<HeroService>().IsHeroOwned(League().GetShopHeroCsv().heroId);
        for (const auto& item : std::vector(League().GetShopItems())) {
            if (item.IsSold || Candy() < item.CandyCost || (isSaving && 2 * (candySpent + item.CandyCost) > Candy() + candySpent)) continue;
            if (League().OnShopDailyItemPurchase(item.ItemSlot).IsSuccess()) candySpent += item.CandyCost;
        }
        League().OnBuyHero();
    }
    static int GetRankingPlace() {
        for (const auto& entry : League().GetRankingPlayers())
            if (entry.IsPlayer) return entry.RankNumber;
        return 0;
    }
    std::string DescribeProgress() override {
        if (!FeatureGate::IsOpen(FeatureType::event_angry_giant)) return {};
        return fmt::format("giant {}, {} place {}, {} trophies, {} candy{}, seconds{}", League().GetBattleLevel(),
            engine::EnumName(League().GetRank()), GetRankingPlace(), League().GetPlayerTrophy(), Candy(), last, std::exchange(fights, ""));
    }
    // Checks that fewer than 40 % of the fights are over within ten seconds. Some always are, since each week begins at the first level.
    std::vector<std::string> FindMissedMonthlyGoals() override {
        const double share = 100.0 * std::exchange(quickFights, 0) / std::max(1, std::exchange(fightCount, 0));
        if (share < 40) return {};
        return {fmt::format("the giant stands for more than ten seconds, but in {:.0f} % of the fights he doesn't", share)};
    }
};
const RegisterFeaturePlayer<GiantPlayer> giant;

}  // namespace

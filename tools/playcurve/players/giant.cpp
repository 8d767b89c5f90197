// The league: he takes his keys to the giant when he comes back, and saves half of his candy for Merrin.
#include "battle/gameplay_mode_controller.h"
#include "economy/money_service.h"
#include "events/giant/event_angry_giant_service.h"
#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "playcurve/feature_player.h"
#include "playerdata/schedule/server_admin_load_service.h"
#include "uikit/feature_gate.h"

namespace {

class GiantPlayer : public FeaturePlayer {
    static EventAngryGiantService& League() { return PlayerService::Of<EventAngryGiantService>(); }
    static int Candy() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::candy).GetValueInInteger(); }
    static inline int spent = 0, season = 0;
    static inline std::string last, fights;  // the seconds of today's; a minus: lost

    engine::Task<> Return() override {
        const Online online;
        co_await EventService::GetActiveEventTimes();
        EventTime& weeks = Singleton::Of<ServerAdminLoadService>().EventTimes()[EventType::event_angry_giant];
        while (weeks.SeasonDuration > 0 && weeks.FirstSeason > TimeService::CurrentTime())
            weeks.FirstSeason =
                weeks.FirstSeason - Duration::FromSeconds(52.0 * static_cast<double>(weeks.SeasonDuration));  // he plays before it
        if (!FeatureGate::IsOpen(FeatureType::event_angry_giant) || !League().IsOpen()) co_return;
        League().OnEnterEventCalculate();
        if (const auto& result = League().SeasonResult()) {
            last = fmt::format(", season {}: place {} in {}", ++season, result->rankNumber, engine::EnumName(result->oldRank));
            League().OnSeasonResultShown();
        }
        ScreenNavigatorLauncher::Launch();  // the clock is on the screen
        while (who->watchesAds && League().CanWatchAdToGetKey() && League().OnWatchAdToGetKey().IsSuccess()) {}
        while (League().EnterBattleByKey().IsSuccess()) {
            const int keys = League().CountKeys(), level = League().GetBattleLevel();
            const double begin = engine::Game::Current().ScaledNow();
            Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::event_angry_giant);
            co_await Until([] { return ManagerModeBase::instance->gameplayMode == GameplayMode::campaign; }, 120);
            UIService::CloseAllModals();
            fights += fmt::format(" {:.0f}{}", engine::Game::Current().ScaledNow() - begin, League().GetBattleLevel() > level ? "" : "-");
            if (League().CountKeys() >= keys) break;
        }
        for (const auto& item : std::vector(League().GetShopItems())) {
            if (item.IsSold || Candy() < item.CandyCost || 2 * (spent + item.CandyCost) > Candy() + spent) continue;
            if (League().OnShopDailyItemPurchase(item.ItemSlot).IsSuccess()) spent += item.CandyCost;
        }
        League().OnBuyHero();
    }
    static int Place() {
        for (const auto& entry : League().GetRankingPlayers())
            if (entry.IsPlayer) return entry.RankNumber;
        return 0;
    }
    std::string Tell() override {
        if (!FeatureGate::IsOpen(FeatureType::event_angry_giant)) return {};
        return fmt::format("giant {}, {} place {}, {} trophies, {} candy{}, seconds{}", League().GetBattleLevel(),
            engine::EnumName(League().GetRank()), Place(), League().GetPlayerTrophy(), Candy(), last, std::exchange(fights, ""));
    }
};
const TakesPart<GiantPlayer> giant;

}  // namespace

// The Ring Maker's Tower once a day: he takes what is for the ring, wears the best one and grinds the others to dust for it.
#include <algorithm>
#include <ranges>

#include "battle/gameplay_mode_controller.h"
#include "dungeons/dungeon_ring_config_data.h"
#include "dungeons/screen_dungeon_ring.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"
#include "playcurve/feature_player.h"
#include "uikit/feature_gate.h"

namespace {

struct Climb {
    int level = 0, floors = 0, deadly = 0;  // floors with a door behind which he would have lost
    double seconds = 0, first = 0;          // of all fights; of the first floor, for foes of strength 1
};

class RingPlayer : public FeaturePlayer {
    static DungeonService& Tower() { return PlayerService::Of<DungeonService>(); }

    engine::Task<> Return() override {
        if (!who->entersDungeons || !FeatureGate::IsOpen(FeatureType::ring_dungeon) || Tower().CountKeys(GameplayMode::ring_dungeon) < 1)
            co_return;
        ScreenNavigatorLauncher::Launch();
        Tower().SetSelectedDungeonLevel(GameplayMode::ring_dungeon, Tower().GetCurrentDungeonLevel(GameplayMode::ring_dungeon));
        if (!Tower().OnEnterRingDungeon(1, false).IsSuccess()) co_return;
        Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::ring_dungeon);
        _climb = {.level = Tower().GetDungeonRingCurrentSelectedLevel()};
        const double begin = engine::Game::Current().ScaledNow();
        auto* screen = engine::Game::Current().Interface().GetBelow<ScreenDungeonRing>();
        while (screen && Tower().IsInRingDungeonNotFinish()) {
            const int floor = Tower().GetRingDungeonCurrentFloor();
            const size_t door = BestDoor();
            const auto cards = Tower().GetRingDungeonCardOptions();
            const double foes = Strength(cards[door]), hardest = std::ranges::max(cards | std::views::transform(Strength)),
                         entered = engine::Game::Current().ScaledNow();
            screen->ChooseDoor(door);
            screen->enterBattleBtn->Click();
            if (!co_await Until([] { return !Tower().IsDungeonRingIsFighting(); }, 60)) break;
            _effort = (engine::Game::Current().ScaledNow() - entered - kBow) / foes;
            if (_climb.first == 0) _climb.first = _effort;
            _climb.deadly += _effort * hardest > Tower().GetDungeonTime(GameplayMode::ring_dungeon);
            if (Tower().IsInRingDungeonNotFinish() || floor == DungeonConstant::RING_DUNGEON_MAX_FLOOR) _climb.floors = floor;
        }
        _effort = 0;
        _climb.seconds = engine::Game::Current().ScaledNow() - begin;
        _month.push_back(_climb);
        Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
        Care();
    }

    std::string Tell() override {
        if (_climb.seconds == 0) return "";
        return fmt::format("climb at level {}: {} floors in {:.0f} s of fights, the first in {:.0f}, {} with a deadly door", _climb.level,
            _climb.floors, std::exchange(_climb.seconds, 0), _climb.first, _climb.deadly);
    }

    // Whoever chooses well mostly wins, whoever doesn't can lose; and it takes five to ten minutes, five seconds of them before the doors
    // of each floor.
    std::vector<std::string> EndMonth() override {
        const auto climbs = std::exchange(_month, {});
        if (climbs.size() < 10) return {};
        const auto share = [&climbs](auto&& holds) {
            return 100 * static_cast<double>(std::ranges::count_if(climbs, holds)) / static_cast<double>(climbs.size());
        };
        const double won = share([](const Climb& c) { return c.floors == DungeonConstant::RING_DUNGEON_MAX_FLOOR; }),
                     risky = share([](const Climb& c) { return c.deadly > 0; }), length = share([](const Climb& c) {
                         const double minutes = (c.seconds + 5 * c.floors) / 60;
                         return c.floors < DungeonConstant::RING_DUNGEON_MAX_FLOOR || (minutes >= 5 && minutes <= 10);
                     });
        std::vector<std::string> broken;
        const auto promise = [&broken](const char* what, double least, double is) {
            if (is < least) broken.push_back(fmt::format("of his climbs {} % {}, not {:.0f}", least, what, is));
        };
        promise("are won", 75, won);
        promise("can be lost", 75, risky);
        promise("take five to ten minutes", 75, length);
        return broken;
    }

    static double Strength(const RingDungeonCardData& card) {
        return Singleton::Of<LoadResourceService>()
            .LoadCsvOrEmpty<Gameplay::Dungeon::DungeonRingConfigData>()
            .RarityOf(card.CardEffectRarity)
            .proportionValue;
    }

    // First what makes him stronger on the way, then what stays; the rarest of it that he can well win, by what the last floor took.
    static size_t BestDoor() {
        constexpr double kWell = 22;  // seconds, of thirty
        const auto cards = Tower().GetRingDungeonCardOptions();
        const auto wanted =
            Tower().GetRingDungeonCurrentFloor() <= 4 ? RingDungeonEnhanceType::enhance_hero : RingDungeonEnhanceType::enhance_reward;
        const auto worth = [&](const RingDungeonCardData& card) {
            const bool isSafe = _effort > 0 && _effort * Strength(card) < kWell;
            return std::pair(isSafe ? 1.0 : -Strength(card), (card.CardType == wanted ? 10 : 0) + Strength(card));
        };
        return static_cast<size_t>(std::ranges::max_element(cards, {}, worth) - cards.begin());
    }

    static void Care() {
        auto& rings = PlayerService::Of<RingService>();
        int64_t best = -1;
        const auto worth = [&rings](
                               int64_t id) { return rings.GetRing(id)->GetTotalLevel() + 3 * static_cast<int>(rings.GetRing(id)->Rarity); };
        for (const int64_t id : rings.GetAllRingsId())
            if (best < 0 || worth(id) > worth(best)) best = id;
        if (best < 0) return;
        if (!rings.IsEquipping(best)) rings.EquipRing(best);
        for (const int64_t id : rings.GetAllRingsId())
            if (id != best) rings.DismantleRing(id);
        while (rings.EnhanceRing(best).IsSuccess()) {}
    }
    static constexpr double kBow = 2;  // seconds after a fight
    static inline Climb _climb;        // today's
    static inline std::vector<Climb> _month;
    static inline double _effort = 0;  // seconds that the last floor took, for foes of strength 1
};
const TakesPart<RingPlayer> rings;

}  // namespace

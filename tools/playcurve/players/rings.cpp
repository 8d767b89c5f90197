// Plays the ring dungeon (the Ring Maker's Tower) while there are keys: equips the best ring and dismantles the others for the dust that raises it.
#include <algorithm>
#include <cmath>
#include <ranges>

#include "battle/gameplay_mode_controller.h"
#include "dungeons/dungeon_ring_config_data.h"
#include "dungeons/screen_dungeon_ring.h"
#include "economy/player_stats_service.h"
#include "economy/stat_calculator.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"
#include "playcurve/feature_player.h"
#include "uikit/feature_gate.h"

namespace {

// What one run through the floors of the ring dungeon was like.
struct ClimbStatistics {
    int level = 0, floors = 0, deadlyFloors = 0;  // a floor is deadly if one of its doors would have meant defeat
    double minutes = 0;                           // real minutes from entering to the ring: doors, fights, and what lies between them
    double first = 0;                             // seconds that the first fight would have taken against foes of strength 1
};

class RingPlayer : public FeaturePlayer {
    static DungeonService& Tower() { return PlayerService::Of<DungeonService>(); }

    engine::Task<> ClaimAndPlay() override {
        if (!person->entersDungeons || !FeatureGate::IsOpen(FeatureType::ring_dungeon)) co_return;
        while (Tower().CountKeys(GameplayMode::ring_dungeon) >= 1 && co_await PlayRingTowerClimb()) {}
    }

    // Plays one climb. False if the dungeon cannot be entered, or if the climb has not come to its end.
    static engine::Task<bool> PlayRingTowerClimb() {
        ScreenNavigatorLauncher::Launch();
        Tower().SetSelectedDungeonLevel(GameplayMode::ring_dungeon, Tower().GetCurrentDungeonLevel(GameplayMode::ring_dungeon));
        if (!Tower().OnEnterRingDungeon(1, false).IsSuccess()) co_return false;
        Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::ring_dungeon);
        const auto top = [] { return Tower().GetCurrentDungeonLevel(GameplayMode::ring_dungeon); };
        const int before = top();
        ClimbStatistics climb{.level = Tower().GetDungeonRingCurrentSelectedLevel()};
        const double begin = engine::Game::Current().UnscaledNow();
        auto* screen = engine::Game::Current().Interface().GetBelow<ScreenDungeonRing>();
        while (screen && Tower().IsInRingDungeonNotFinish()) {
            co_await engine::Delay(engine::Unscaled{kChoiceSeconds}, engine::Game::Current().Forever());
            const int floor = Tower().GetRingDungeonCurrentFloor();
            const size_t door = BestDoor();
            const auto cards = Tower().GetRingDungeonCardOptions();
            const double foes = StrengthOf(cards[door]), hardest = std::ranges::max(cards | std::views::transform(StrengthOf)),
                         entered = engine::Game::Current().ScaledNow();
            screen->ChooseDoor(door);
            screen->enterBattleBtn->Click();
            if (!co_await Until([] { return !Tower().IsDungeonRingIsFighting(); }, 120)) break;
            _secondsForStrength1 = (engine::Game::Current().ScaledNow() - entered - kVictoryPause + kSecondsSavedBySkills) / foes;
            if (climb.first == 0) climb.first = ExpectedSeconds(1);
            climb.deadlyFloors += ExpectedSeconds(hardest) > Tower().GetDungeonTime(GameplayMode::ring_dungeon);
            if (Tower().IsInRingDungeonNotFinish() || top() > before) climb.floors = floor;
        }
        _secondsForStrength1 = 0;
        climb.minutes = (engine::Game::Current().UnscaledNow() - begin) / 60;
        _climbsToday.push_back(climb);
        _climbsInMonth.push_back(climb);
        Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
        KeepBestRing();
        co_return !Tower().IsInRingDungeonNotFinish();
    }

    std::string DescribeProgress() override {
        std::string told;
        for (const ClimbStatistics& climb : std::exchange(_climbsToday, {}))
            told += fmt::format(
                "{}climb at level {}: {} floors in {:.1f} min with all that he reads, the first fight in {:.0f} s, {} with a deadly door",
                told.empty() ? "" : "; ", climb.level, climb.floors, climb.minutes, climb.first, climb.deadlyFloors);
        return told;
    }

    // Checks that of four climbs three are won, three could have been lost behind another door, and three take five to ten minutes. The limits are
    // lower by as much as luck changes these shares from month to month.
    std::vector<std::string> FindMissedMonthlyGoals() override {
        const auto climbs = std::exchange(_climbsInMonth, {});
        if (climbs.size() < 10) return {};
        const auto share = [&climbs](auto&& holds) {
            return 100 * static_cast<double>(std::ranges::count_if(climbs, holds)) / static_cast<double>(climbs.size());
        };
        const double won = share([](const ClimbStatistics& c) { return c.floors == DungeonConstant::RING_DUNGEON_MAX_FLOOR; }),
                     risky = share([](const ClimbStatistics& c) { return c.deadlyFloors > 0; }),
                     length = share([](const ClimbStatistics& c) {
                         return c.level <= kLastEasyLevel || c.floors < DungeonConstant::RING_DUNGEON_MAX_FLOOR ||
                                (c.minutes >= 5 && c.minutes <= 10);
                     });
        std::vector<std::string> broken;
        const auto checkShare = [&broken](const char* what, double least, double is) {
            if (is < least) broken.push_back(fmt::format("of his climbs {} % {}, not {:.0f}", least, what, is));
        };
        checkShare("are won", 70, won);
        checkShare("can be lost", 50, risky);
        checkShare("take five to ten minutes", 65, length);
        return broken;
    }

    // How strong the foes behind the door with this card are, as a factor of their usual stats.
    static double StrengthOf(const RingDungeonCardData& card) {
        return Singleton::Of<LoadResourceService>()
            .LoadCsvOrEmpty<Gameplay::Dungeon::DungeonRingConfigData>()
            .RarityOf(card.CardEffectRarity)
            .proportionValue;
    }

    // Estimates from the last fight how many seconds the next one will take. All skills are ready when it begins, so foes twice as strong take more
    // than twice as long.
    static double ExpectedSeconds(double foes) { return _secondsForStrength1 * foes - kSecondsSavedBySkills; }

    // Chooses the door with the rarest card behind which the hero is safe. On the first four floors cards that strengthen the hero come first, then
    // those that improve the reward.
    static size_t BestDoor() {
        const double well = 0.75 * Tower().GetDungeonTime(GameplayMode::ring_dungeon);  // seconds: a shorter fight counts as safe
        const auto cards = Tower().GetRingDungeonCardOptions();
        const auto wanted =
            Tower().GetRingDungeonCurrentFloor() <= 4 ? RingDungeonEnhanceType::enhance_hero : RingDungeonEnhanceType::enhance_reward;
        const auto worth = [&](const RingDungeonCardData& card) {
            const bool isSafe = _secondsForStrength1 > 0 && ExpectedSeconds(StrengthOf(card)) < well;
            return std::pair(isSafe ? 1.0 : -StrengthOf(card), (card.CardType == wanted ? 10 : 0) + StrengthOf(card));
        };
        return static_cast<size_t>(std::ranges::max_element(cards, {}, worth) - cards.begin());
    }

    // How good a ring is, found by equipping it: its damage to bosses, and with less weight the hero's health.
    static double Worth(int64_t ring) {
        if (!PlayerService::Of<RingService>().IsEquipping(ring)) PlayerService::Of<RingService>().EquipRing(ring);
        return Strength() * StatCalculator::CalculateBossDamagedBuff() *
               std::pow(PlayerService::Of<PlayerStatsService>().GetPlayerStat(StatType::health).GetValueInDouble(), 0.3);
    }

    // Wears the best ring and raises its level as far as possible. Dismantles all others.
    static void KeepBestRing() {
        auto& rings = PlayerService::Of<RingService>();
        int64_t best = -1;
        double most = 0;
        for (const int64_t id : rings.GetAllRingsId())
            if (const double worth = Worth(id); worth > most) most = worth, best = id;
        if (best < 0) return;
        if (!rings.IsEquipping(best)) rings.EquipRing(best);
        for (const int64_t id : rings.GetAllRingsId())
            if (id != best) rings.DismantleRing(id);
        while (rings.EnhanceRing(best).IsSuccess()) {}
    }
    static constexpr int kLastEasyLevel = 3;            // up to this level the ring dungeon is easy, and may take less than five minutes
    static constexpr float kChoiceSeconds = 5;          // seconds that the simulated player takes on each floor to choose one of the doors
    static constexpr double kVictoryPause = 2;          // seconds from the end of a fight until the stage is left
    static constexpr double kSecondsSavedBySkills = 5;  // seconds that the skills save, since all are ready when a fight begins
    static inline std::vector<ClimbStatistics> _climbsToday, _climbsInMonth;  // the player's runs through the ring dungeon
    // Seconds that the last fight would have taken against foes of strength 1, had no skill been ready at its start. 0: this climb has had no fight
    // yet.
    static inline double _secondsForStrength1 = 0;
};
const RegisterFeaturePlayer<RingPlayer> rings;

}  // namespace

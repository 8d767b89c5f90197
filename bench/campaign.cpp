// The campaign left alone: an hour of it must take less than 20 s, and a week must leave the memory as it was.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "battle/gameplay_mode_controller.h"
#include "campaign/campaign_service.h"
#include "economy/player_stats_service.h"
#include "foundation/singleton.h"
#include "support/game_test.h"

namespace {

// Plays the campaign: the hero wins some stages, loses to a boss, challenges the boss again after a while, and dies now and then.
class Campaigner {
public:
    Campaigner() {
        _test.Device().network = false;
        for (const EnhanceStatType line : {EnhanceStatType::ATTACK_1, EnhanceStatType::HEALTH_1})
            PlayerService::Of<PlayerStatsService>().CheatStatLevel(line, 60);
        Sub(this, MessageId::campaign_wave_change, [this](const Message&) { _waveStart = _game.ScaledNow(); });
        Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
    }
    void Play(double hours) {
        for (const double end = _game.ScaledNow() + hours * 3600; _game.ScaledNow() < end; _game.Step(1 / 30.0)) {
            const int wave = PlayerService::Of<CampaignService>().CurrentWave;
            if (wave == CampaignConstant::WAVE_BOSS && _game.ScaledNow() > _waveStart + 30)
                Pub(this, MessageId::campaign_boss_fight_run_out_of_time);
            if (wave == CampaignConstant::WAVE_LOOP && _game.GetRandom().Chance(0.0002f))
                Pub(this, MessageId::campaign_click_fight_boss, true);
        }
    }

private:
    GameTest _test;
    engine::Game& _game = _test.Game();
    double _waveStart = 0;
};

void CampaignHour(benchmark::State& state) {
    Campaigner campaigner;
    for (auto _ : state) campaigner.Play(1);
}
BENCHMARK(CampaignHour)->Unit(benchmark::kSecond);

void CampaignWeek(benchmark::State& state) {
    for (auto _ : state) {
        Campaigner campaigner;
        campaigner.Play(24);
        const auto before = mallinfo2().uordblks;
        campaigner.Play(6 * 24);
        state.counters["grown_KB"] = (static_cast<double>(mallinfo2().uordblks) - static_cast<double>(before)) / 1024;
    }
}
BENCHMARK(CampaignWeek)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace

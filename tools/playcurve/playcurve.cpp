// How far does a sensible player come? Plays his first hours on the real stage, as fast as the machine can, and prints the curve.
//
//   playcurve [hours] [seed]     20 hours take some ten seconds
//
// Says at the end which promises of the first hours are broken, and ends with 1 if there are any.
#include <fmt/format.h>

#include "app/register.h"
#include "battle/gameplay_mode_controller.h"
#include "campaign/campaign_messages.h"
#include "campaign/campaign_service.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "economy/stat_calculator.h"
#include "foundation/singleton.h"
#include "player.h"
#include "support/fresh_folder.h"

using namespace CampaignConstant;

namespace {

CampaignService& Campaign() { return PlayerService::Of<CampaignService>(); }

std::string Clock(double seconds) {
    const int s = static_cast<int>(seconds);
    return seconds < 0 ? "never" : fmt::format("{}:{:02}:{:02}", s / 3600, s / 60 % 60, s % 60);
}

// What is worth telling.
class Diary {
public:
    void Won(double now, int stage) {
        if (_firstWon < 0) _firstWon = now;
        if (stage == 10110 && _tenthWon < 0) _tenthWon = now;
        if (stage < _next) return;
        _next = CampaignHelper::GetNextCampaignLevel(stage);
        const double took = now - _lastNew;
        _lastNew = now;
        if (took > _wall) { _wall = took; _wallStage = stage; }
        if (stage < 10110 || CampaignHelper::GetMini(stage) == LEVEL_MINI_MAX || took > 3600) Write(now, stage, took > 600 ? "won after " + Clock(took) : "won");
    }
    void LostBoss(double now, int stage, bool byClock) {
        ++_bossesLost;
        if (_firstLost < 0) { _firstLost = now; Write(now, stage, byClock ? "first boss lost, by the clock" : "first boss lost"); }
    }
    void Fell() { ++_falls; }
    // Whether the first hours are as they should be.
    bool Close(double now) {
        Write(now, Campaign().GetMaxStage(), "the end");
        fmt::print("\nfirst stage {}   first lost boss {}   10110 {}   longest wall {} at {}   {} bosses lost, {} falls\n", Clock(_firstWon), Clock(_firstLost),
                   Clock(_tenthWon), Clock(_wall), _wallStage, _bossesLost, _falls);
        bool isGood = true;
        const auto promise = [&](const char* what, double time, double from, double to) {
            if (time < 0 ? now < to : time >= from && time <= to) return;
            isGood = false;
            fmt::print("broken: {} between {} and {}\n", what, Clock(from), Clock(to));
        };
        promise("the first stage is won", _firstWon, 0, 60);
        promise("the first boss wins", _firstLost, 600, 1500);
        promise("10110 is won", _tenthWon, 0, 2700);
        if (now < 21 * 3600) promise("no stage takes longer than", std::max(_wall, now - _lastNew), 0, 7200);
        return isGood;
    }

private:
    static void Write(double now, int stage, const std::string& what) {
        const PlayerStatsService& stats = PlayerService::Of<PlayerStatsService>();
        fmt::print("{:>8}  {:<7} power {:>8}  attack {:>8}  health {:>8}  {}\n", Clock(now), stage, stats.Power.GetValueTextInNormal(),
                   stats.GetValueText(StatType::attack), stats.GetValueText(StatType::health), what);
        std::fflush(stdout);
    }
    double _firstWon = -1, _firstLost = -1, _tenthWon = -1, _lastNew = 0, _wall = 0;
    int _next = 10101, _wallStage = 0, _bossesLost = 0, _falls = 0;
};

// A life before the stage. There is no home screen: he picks up the gold and watches the boss's clock himself.
class Life {
public:
    explicit Life(engine::Game& game) : _game(game) {
        Sub(this, MessageId::campaign_gold_drop, [](const Message& m) { PlayerService::Of<MoneyService>().AddMoney(MoneyType::gold, m.As<GoldDropMessage>().goldEarn); });
        Sub(this, MessageId::campaign_wave_win, [](const Message&) { SensiblePlayer::Spend(); });
        Sub(this, MessageId::campaign_boss_fight_win, [this](const Message&) { _diary.Won(Now(), CampaignHelper::GetPreviousCampaignLevel(Campaign().GetCurrentStage())); });
        Sub(this, MessageId::campaign_stage_change, [this](const Message& m) { if (!m.As<bool>()) _diary.Fell(); });
        Sub(this, MessageId::campaign_wave_change, [this](const Message& m) {
            const int wave = m.As<int>();
            if (wave == WAVE_LOOP && _wave != WAVE_LOOP) {
                _diary.LostBoss(Now(), Campaign().GetCurrentStage(), _isOutOfTime);
                _grudge = SensiblePlayer::Grudge(Now());
            }
            _isOutOfTime = false;
            _wave = wave;
            _end = wave == WAVE_BOSS ? Now() + StatCalculator::CalculateBossTimeBuff(BOSS_FIGHT_TIME) : 1e18;
        });
    }
    bool Live(double seconds) {
        Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
        while (Now() < seconds) {
            _game.Step(1 / 30.0);
            if (Campaign().CurrentWave == WAVE_BOSS && Now() > _end) {
                _isOutOfTime = true;
                Pub(this, MessageId::campaign_boss_fight_run_out_of_time);
            }
            if (_wave == WAVE_LOOP && _grudge.IsReady(Now())) Pub(this, MessageId::campaign_click_fight_boss, true);
        }
        return _diary.Close(Now());
    }

private:
    double Now() const { return _game.ScaledNow(); }
    engine::Game& _game;
    Diary _diary;
    SensiblePlayer::Grudge _grudge{0};
    int _wave = 0;
    double _end = 1e18;
    bool _isOutOfTime = false;
};

}  // namespace

int main(int count, char** words) {
    const double hours = count > 1 ? std::atof(words[1]) : 20;
    const uint64_t seed = count > 2 ? std::strtoull(words[2], nullptr, 10) : 1;
    const FreshFolder folder;
    auto device = std::make_shared<engine::PaperDevice>();
    device->network = false;
    engine::Game game({.assets = SOURCE_DIR "/assets", .art = BINARY_DIR "/art", .saves = folder / "saves", .cloud = folder / "cloud", .device = device, .seed = seed});
    RegisterGame(game);
    return Life(game).Live(hours * 3600) ? 0 : 1;
}

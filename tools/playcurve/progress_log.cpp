#include "playcurve/progress_log.h"

#include <cmath>
#include <fstream>
#include <sstream>

#include <fmt/format.h>

#include "campaign/campaign_service.h"
#include "economy/player_stats_service.h"
#include "foundation/questions.h"
#include "foundation/singleton.h"
#include "social/quests/quest_service.h"
#include "uikit/unlock_feature_service.h"

using namespace CampaignConstant;

namespace {

constexpr double MINUTE = 60, HOUR = 3600;

std::string FormatTime(double seconds) {
    const int s = static_cast<int>(seconds);
    return seconds < 0 ? "never" : fmt::format("{}:{:02}:{:02}", s / 3600, s / 60 % 60, s % 60);
}

void Write(const std::string& when, int stage, const std::string& what) {
    const PlayerStatsService& stats = PlayerService::Of<PlayerStatsService>();
    fmt::print("{:>8}  {:<7} power {:>8}  attack {:>8}  health {:>8}  {}\n", when, stage, stats.Power.GetValueTextInNormal(),
        stats.GetValueText(StatType::attack), stats.GetValueText(StatType::health), what);
    std::fflush(stdout);
}

// How far the player may be behind the plan and ahead of it, as a share of the planned stages. On average the player is 0.03 ahead. Luck takes up to
// 0.08 or adds up to 0.1. With half the gold from foes, a month ends 0.08 behind.
constexpr double MOST_BEHIND_PLAN = 0.05, MOST_AHEAD_OF_PLAN = 0.13;

// The stage at which the plan in campaign.txt ends this day ("day 30 40809"). 0 for a day that the plan lacks, and for the first two weeks, which
// depend on luck.
int PlannedStage(int day) {
    if (day < 14) return 0;
    std::ifstream plan(SOURCE_DIR "/tools/balance/campaign.txt");
    for (std::string line; std::getline(plan, line);) {
        std::istringstream words(line);
        std::string first;
        int planned = 0, stage = 0;
        if (words >> first >> planned >> stage && first == "day" && planned == day) return stage;
    }
    return 0;
}

}  // namespace

void ProgressLog::ReportMissedGoal(const std::string& goal) {
    _areAllGoalsMet = false;
    fmt::print("broken: {}\n", goal);
}

void ProgressLog::CheckTimeGoal(const std::string& what, double time, double from, double to) {
    if (time < from || time > to)
        ReportMissedGoal(fmt::format("{} between {} and {}, not {}", what, FormatTime(from), FormatTime(to), FormatTime(time)));
}

void ProgressLog::AddWonStage(double now, int stage) {
    if (_firstWinTime < 0) _firstWinTime = now;
    if (stage == 10110 && _tenthWinTime < 0) _tenthWinTime = now;
    if (stage < _nextStage) return;
    NoteProgress(now);
    _nextStage = CampaignHelper::GetNextCampaignLevel(stage);
    const double took = now - std::exchange(_lastNewStageTime, now);
    if (took > _longestStageTime) _longestStageTime = took, _slowestStage = stage;
    if (took > _longestStageTimeToday) _longestStageTimeToday = took, _slowestStageToday = stage, _lossesAtSlowestStage = _lossesToBoss;
    _lossesToBoss.clear();
    if (!_settings.playsForDays && (stage < 10110 || CampaignHelper::GetStageInMap(stage) == LEVEL_MINI_MAX || took > HOUR))
        Write(FormatTime(now), stage, took > 10 * MINUTE ? "won after " + FormatTime(took) : "won");
}

void ProgressLog::AddLostBoss(double now, int stage, bool byClock, double left) {
    _lossesToBoss += fmt::format("  {:.0f} min {} {:.0f} %", (now - _lastNewStageTime) / MINUTE, byClock ? "clock" : "fight", 100 * left);
    ++_lostBossFights;
    ++(byClock ? _timedOutToday : _killedByBossToday);
    if (_firstLossTime >= 0) return;
    _firstLossTime = now;
    if (!_settings.playsForDays) Write(FormatTime(now), stage, byClock ? "first boss lost, by the clock" : "first boss lost");
}

void ProgressLog::NoteProgress(double now) {
    _longestPauseToday = std::max(_longestPauseToday, now - _lastProgressTime);
    _lastProgressTime = now;
}

// Prints a summary of the day, and reports each planned figure that was missed, such as the stage to reach. A stage that is not won yet counts
// with the time that it has taken so far.
void ProgressLog::EndDay(double now, int day, const Person& person) {
    const int stage = _stages[day] = PlayerService::Of<CampaignService>().GetMaxStage();
    if (day <= 3) _hasDiary = Asked().isDiaryOpen();
    _mainQuests[day] = PlayerService::Of<QuestService>().GetCurrentMainQuestId();
    if (now - _lastNewStageTime > _longestStageTimeToday)
        _longestStageTimeToday = now - _lastNewStageTime, _slowestStageToday = stage, _lossesAtSlowestStage = _lossesToBoss;
    _longestPauseToday = std::max(_longestPauseToday, now - _lastProgressTime);
    Write(fmt::format("day {}", day), stage,
        fmt::format("longest wall {} at {}, {} with nothing to buy, open or win, {} falls, {} bosses lost by the clock and {} in the fight",
            FormatTime(_longestStageTimeToday), _slowestStageToday, FormatTime(_longestPauseToday), _heroDeathsToday,
            std::exchange(_timedOutToday, 0), std::exchange(_killedByBossToday, 0)));
    if (_longestStageTimeToday > HOUR) fmt::print("          lost there, and what was left of the boss:{}\n", _lossesAtSlowestStage);
    PrintGrowth(day, person);
    _daysWithoutNewStage = stage > std::exchange(_farthestStage, std::max(stage, _farthestStage)) ? 0 : _daysWithoutNewStage + 1;
    if (_daysWithoutNewStage >= (person.isSteady ? 1 : 2))
        ReportMissedGoal(fmt::format("on day {} {} new stage comes", day, person.isSteady ? "a" : "after two days a"));
    for (const Person::Reach& reach : person.reaches)
        if (reach.day == day && (stage < reach.least || stage > reach.most))
            ReportMissedGoal(fmt::format("day {} ends between {} and {}", day, reach.least, reach.most));
    if (person.isSteady) CheckPlan(day, stage);
    _longestStageTimeToday = _longestPauseToday = 0;
    _heroDeathsToday = 0;
}

// Prints how much stronger the player has become today, and which part of it by playing rather than by claiming what had waited.
void ProgressLog::PrintGrowth(int day, const Person& person) {
    double all = 0, played = 0;
    for (const Growth& sitting : _growth) all += sitting.claimed + sitting.played, played += sitting.played;
    std::string told = fmt::format("{:.2f} times stronger, {:.0f} % of it by playing; sittings", std::exp(all), 100 * played / all);
    for (const Growth& sitting : std::exchange(_growth, {}))
        told += fmt::format("  {:.0f}+{:.0f}", 100 * sitting.claimed / all, 100 * sitting.played / all);
    fmt::print("          {}\n", told);
    _monthGrowth.claimed += all - played, _monthGrowth.played += played;
    if (day % 30 != 0) return;
    constexpr double kLeast = 0.25;
    const Growth month = std::exchange(_monthGrowth, {});
    if (const double share = month.played / (month.claimed + month.played); person.isSteady && share < kLeast)
        ReportMissedGoal(fmt::format("a month makes him stronger by playing: {:.0f} % of it, not {:.0f}", 100 * kLeast, 100 * share));
}

void ProgressLog::CheckPlan(int day, int stage) {
    CheckTimeGoal(fmt::format("on day {} no stage takes longer than", day), _longestStageTimeToday, 0, 2 * HOUR);
    CheckTimeGoal(fmt::format("on day {} something is bought, opened or won", day), _longestPauseToday, 0, 10 * MINUTE);
    // Until mastery is open the hero recovers too slowly for his health, and may fall more often.
    const int falls = Singleton::Of<UnlockFeatureService>().IsUnlocked(FeatureType::mastery) ? 10 : 20;
    if (_heroDeathsToday >= falls) ReportMissedGoal(fmt::format("on day {} fewer than {} falls", day, falls));
    const int planned = _settings.playsUsualHours ? PlannedStage(day) : 0;
    if (planned == 0) return;
    const double stages = CampaignHelper::GetLevelGap(CampaignHelper::GetFirstDefaultCampaignLevel(), planned);
    if (CampaignHelper::GetLevelGap(stage, planned) > MOST_BEHIND_PLAN * stages ||
        CampaignHelper::GetLevelGap(planned, stage) > MOST_AHEAD_OF_PLAN * stages)
        ReportMissedGoal(fmt::format("day {} ends near {}", day, planned));
}

// Checks that main quests come often enough, and that the diary, which one of them opens, was open after three days.
void ProgressLog::CheckMainQuests(const Person& person) {
    constexpr int kHasBoth = 3, kAllIsOpen = 7;
    if (_mainQuests.lower_bound(kHasBoth) != _mainQuests.end() && !_hasDiary)
        ReportMissedGoal("after three days the diary is open, and the seven-day login before it");
    const auto from = _mainQuests.lower_bound(kAllIsOpen), to = std::prev(_mainQuests.end());
    if (from == _mainQuests.end() || from == to) return;
    const double aDay = static_cast<double>(to->second - from->second) / (to->first - from->first);
    if (aDay < person.mainQuestsADay) ReportMissedGoal(fmt::format("{} main quests come a day, not {:.1f}", person.mainQuestsADay, aDay));
}

bool ProgressLog::Finish(double now, const Person& person) {
    if (!_settings.playsForDays) Write(FormatTime(now), PlayerService::Of<CampaignService>().GetMaxStage(), "the end");
    fmt::print("\nfirst stage {}   first lost boss {}   10110 {}   longest wall {} at {}   {} bosses lost, {} falls\n",
        FormatTime(_firstWinTime), FormatTime(_firstLossTime), FormatTime(_tenthWinTime), FormatTime(_longestStageTime), _slowestStage,
        _lostBossFights, _heroDeaths);
    if (_settings.continuesRun) return _areAllGoalsMet;
    if (_settings.playsForDays) CheckMainQuests(person);
    if (!person.isSteady) return _areAllGoalsMet;
    CheckTimeGoal("the first stage is won", _firstWinTime, 0, MINUTE);
    if (_firstLossTime >= 0 || now > 25 * MINUTE) CheckTimeGoal("the first boss wins", _firstLossTime, 10 * MINUTE, 25 * MINUTE);
    if (_tenthWinTime >= 0 || now > 45 * MINUTE) CheckTimeGoal("10110 is won", _tenthWinTime, 0, 45 * MINUTE);
    if (!_settings.playsForDays && now < 21 * HOUR)
        CheckTimeGoal("no stage takes longer than", std::max(_longestStageTime, now - _lastNewStageTime), 0, 2 * HOUR);
    return _areAllGoalsMet;
}

#pragma once
// Prints how a simulated player gets on, and which goals of the game's balance he misses. Times are in seconds of play: nights do not count.
#include <map>
#include <string>
#include <vector>

#include "playcurve/person.h"

class ProgressLog {
public:
    struct Settings {
        bool playsForDays;     // the run lasts days, with pauses between the sittings; false: some hours in one sitting
        bool continuesRun;     // the run goes on with the saves of an earlier run; Finish() then checks no goals
        bool playsUsualHours;  // plays as many hours a day as the plan in campaign.txt is made for
    };
    explicit ProgressLog(const Settings& settings) : _settings(settings) {}

    bool PlaysUsualHours() const { return _settings.playsUsualHours; }

    void AddWonStage(double now, int stage);                             // a stage was won, for the first time or again
    void AddLostBoss(double now, int stage, bool byClock, double left);  // left: the share of health that the boss still had
    void AddHeroDeath() { ++_heroDeaths, ++_heroDeathsToday; }
    void NoteProgress(double now);  // notes that the player has bought, opened or won something
    // How much the player's strength has grown in one sitting, by claiming what had waited and by playing: logarithms of the factors.
    void AddGrowth(double byClaiming, double byPlaying) { _growth.push_back({byClaiming, byPlaying}); }
    void EndDay(double now, int day, const Person& person);
    int StageAfter(int day) const { return _stages.contains(day) ? _stages.at(day) : 0; }  // 0: the day has not come
    void ReportMissedGoal(const std::string& goal);
    // Prints the summary, and returns whether the player's progress met all goals of the game's balance.
    bool Finish(double now, const Person& person);

private:
    // How much stronger the player has become by claiming what had waited, and by playing: logarithms of the factors.
    struct Growth {
        double claimed = 0, played = 0;  // growth by claimed rewards and by playing; 0 means none, 0.7 twice the strength
    };
    void PrintGrowth(int day, const Person& person);
    void CheckPlan(int day, int stage);          // reports the goals missed on this day; stage: the one reached at its end
    void CheckMainQuests(const Person& person);  // reports a missed goal if too few main quests come a day
    // Reports a missed goal unless `time` lies between `from` and `to`. A time below 0 means that the event never happened.
    void CheckTimeGoal(const std::string& what, double time, double from, double to);

    Settings _settings;
    std::map<int, int> _stages, _mainQuests;  // by day: the farthest stage, and the main quest on the banner, at its end
    bool _areAllGoalsMet = true;              // whether the player's progress has met all goals of the game's balance so far
    // In seconds; -1: not yet. _tenthWinTime: when the tenth stage was won.
    double _firstWinTime = -1, _firstLossTime = -1, _tenthWinTime = -1;
    // When the player last won a new stage, in seconds of play.
    double _lastNewStageTime = 0, _longestStageTime = 0,
           _longestStageTimeToday = 0;  // _longestStageTime: the longest time that a new stage has taken, in all and today
    // _lastProgressTime: when the player last bought, opened or won something.
    double _lastProgressTime = 0,
           _longestPauseToday = 0;  // _longestPauseToday: the longest time today without anything bought, opened or won
    // _nextStage: the first stage that the player has not won yet. _slowestStage: the one that took longest.
    int _nextStage = 10101, _slowestStage = 0, _slowestStageToday = 0, _lostBossFights = 0, _heroDeaths = 0, _heroDeathsToday = 0;
    // Texts that list the lost fights against the present boss, and against the boss that took longest today.
    std::string _lossesToBoss, _lossesAtSlowestStage;
    std::vector<Growth> _growth;                       // one entry for each of the day's sittings
    Growth _monthGrowth;                               // the sum of the days since the last check, which comes every 30 days
    bool _hasDiary = false;                            // whether the player's diary had begun by the end of the third day
    int _farthestStage = 0, _daysWithoutNewStage = 0;  // the farthest stage, and the days of play since it was reached
    int _timedOutToday = 0, _killedByBossToday = 0;    // how often a boss has won today: by the clock, and by killing the hero
};

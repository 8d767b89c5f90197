// Simulates a player's first hours or days in the real game, as fast as the machine can, and prints how far he comes. What he does with each feature
// stands in players/.
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "analytics/tracking_service.h"
#include "app/command_line.h"
#include "app/register.h"
#include "battle/character/character_stats_bridge.h"
#include "battle/gameplay_mode_controller.h"
#include "campaign/campaign_messages.h"
#include "campaign/campaign_service.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "economy/stat_calculator.h"
#include "foundation/localize_service.h"
#include "foundation/singleton.h"
#include "outside/outside.h"
#include "playcurve/progress_log.h"
#include "playcurve/feature_player.h"
#include "playerdata/last_played.h"
#include "shop/packs/shop_service.h"
#include "social/quests/quest_service.h"
#include "support/files_in_memory.h"
#include "support/fresh_folder.h"
#include "support/sign_in.h"
#include "uikit/feature_gate.h"
#include "uikit/turns.h"
#include "uikit/tutorial_service.h"

namespace fs = std::filesystem;
using namespace CampaignConstant;

namespace {

constexpr double FRAME = 1 / 30.0, HOUR = 3600, DAY = 24 * HOUR;

// Says when a player who has lost to a boss tries again: once he is 8 % stronger, or after 15 minutes, 5 if the boss was nearly beaten.
class BossRetry {
public:
    BossRetry(double now, double left) : _power(Power()), _retryTime(now + (left < 0.05 ? 300 : 900)) {}
    bool IsReady(double now) const { return Power() >= _power * 1.08 || now > _retryTime; }

private:
    static double Power() { return PlayerService::Of<PlayerStatsService>().Power.GetValueInDouble(); }
    double _power, _retryTime;  // the hero's power at the defeat, and the time from which the player tries again in any case
};

struct SimulatedPlayer {
    fs::path folder;  // where his saves are
    fs::path assets;
    uint64_t seed;
    ProgressLog progress;
    double played = 0;  // seconds, in all sittings
};

// One session, from opening the game to closing it. There is no home screen, so this class collects the gold that drops and ends a boss's
// fight when its time is over.
class PlaySession {
public:
    PlaySession(SimulatedPlayer& player, engine::DateTime begin) : _player(player), _secondsPlayedBefore(player.played) {
        auto device = std::make_shared<engine::SimulatedDevice>();
        device->network = false;
        device->clock = begin;
        _game = std::make_unique<engine::Game>(engine::Game::Options{.assets = player.assets,
            .art = BINARY_DIR "/art",
            .saves = player.folder / "saves",
            .cloud = player.folder / "cloud",
            .device = device,
            .seed = player.seed++,
            .watched = false});
        RegisterGame(*_game);
        LocalizeService::Initialize().Forget();
        Finish(SignIn());
        PlayerService::Of<TutorialService>().SetPlayStoryGame();  // the story counts as told, also for whoever opens these saves later
        for (const auto& make : FeaturePlayer::All()) _featurePlayers.push_back(make());
        SubscribeToMessages();
    }
    ~PlaySession() {
        _game->MakeCurrent();
        // Marks all open features as shown, so that their cards don't open when somebody goes on with these saves.
        for (const auto& feature : engine::EnumMembers<FeatureType>())
            PlayerService::Of<TutorialService>().RemoveNewFeature(static_cast<FeatureType>(feature.value));
        if (FeatureGate::IsOpen(FeatureType::first_purchase)) PlayerService::Of<ShopService>().SetShowFirstPurchase(true);
        TrackingService::SavePlayTime();
        Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
        _game->RunQuitSteps();
    }

    void Play(double seconds) {
        const double end = Now() + seconds;
        const double before = Power();
        for (const auto& feature : _featurePlayers) Finish(feature->ClaimAndPlay());
        for (const auto& feature : _featurePlayers) feature->SpendAndEquip();
        const double claimed = Power();  // the player's power after claiming and spending all that had waited
        Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
        while (Now() < end) {
            if (Campaign().CurrentWave == WAVE_BOSS)
                for (const auto& [id, boss] : ManagerModeBase::instance->aliveEnemies)
                    _bossHealthLeft = boss->CharacterStatsBridge->GetCurrentHealthPercent();
            Step();
            if (std::exchange(_shouldPlayFeatures, false)) {  // a feature has just opened, or a quest asks for a dungeon
                for (const auto& feature : _featurePlayers) Finish(feature->ClaimAndPlay());
                Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
            }
            if (Campaign().CurrentWave == WAVE_BOSS && _game->ScaledNow() > _bossFightEnd) {
                _hasBossTimeRunOut = true;
                Pub(this, MessageId::campaign_boss_fight_run_out_of_time);
            }
            if (_wave == WAVE_LOOP && _bossRetry && _bossRetry->IsReady(Now())) Pub(this, MessageId::campaign_click_fight_boss, true);
        }
        _player.progress.AddGrowth(std::log(claimed / before), std::log(Power() / claimed));
    }

    void EndDay(int day) {
        for (const auto& feature : _featurePlayers) {
            if (const std::string text = feature->DescribeProgress(); !text.empty()) fmt::print("          {}\n", text);
            if (day % 30 != 0) continue;
            for (const std::string& goal : feature->FindMissedMonthlyGoals())
                if (FeaturePlayer::person->isSteady &&
                    _player.progress.PlaysUsualHours())  // the monthly checks are only for a player who uses all features
                    _player.progress.ReportMissedGoal(goal);
        }
        if (const std::string places = PlacesWithRedDot(); !places.empty()) fmt::print("          red dots  {}\n", places);
    }

private:
    static CampaignService& Campaign() { return PlayerService::Of<CampaignService>(); }

    // The places where a red dot still shines although the player has just been everywhere. A dot that is listed every day leads to
    // nothing.
    static std::string PlacesWithRedDot() {
        auto& dots = Singleton::Of<NotificationService>();
        const auto places = NotificationService::Places();
        std::string shining;
        for (const auto& place : places)
            if (std::ranges::count(places, place.type, &NotificationService::Place::parent) == 0 &&
                dots.CheckCanShowNotification(place.type) == ShowNotificationType::dot)
                shining += fmt::format("{}{}", shining.empty() ? "" : " ", engine::EnumName(place.type));
        return shining;
    }

    void SubscribeToMessages() {
        Sub(this, MessageId::campaign_gold_drop,
            [](const Message& m) { PlayerService::Of<MoneyService>().AddMoney(MoneyType::gold, m.As<GoldDropMessage>().goldEarn); });
        Sub(this, MessageId::campaign_wave_win, [this](const Message&) {
            Turns::Clear();  // drops the pages that would open by themselves: there is no screen
            for (const auto& feature : _featurePlayers) feature->SpendAndEquip();
        });
        Sub(this, MessageId::campaign_boss_fight_win, [this](const Message&) {
            _player.progress.AddWonStage(Now(), CampaignHelper::GetPreviousCampaignLevel(Campaign().GetCurrentStage()));
        });
        Sub(this, MessageId::campaign_stage_change, [this](const Message& m) {
            if (!m.As<bool>()) _player.progress.AddHeroDeath();
        });
        // The player leaves the campaign to play his features when a new one opens, but not in the first hour. After half an hour he also does so when
        // a new main quest leads to a dungeon.
        Sub(this, MessageId::unlock_feature_has_new_unlocked, [this](const Message&) { _shouldPlayFeatures = Now() > HOUR; });
        Sub(this, MessageId::on_main_quest_new_created, [this](const Message&) {
            QuestService& quests = PlayerService::Of<QuestService>();
            const QuestDataConfig* quest = quests.GetMainQuestDataConfig(quests.GetCurrentMainQuestId());
            _shouldPlayFeatures |= Now() > HOUR / 2 && quest && quest->directionType == DirectionType::dungeon;
        });
        for (const MessageId moved :
            {MessageId::money_use, MessageId::unlock_feature_has_new_unlocked, MessageId::dungeon_clear, MessageId::dungeon_ring_win})
            Sub(this, moved, [this](const Message&) { _player.progress.NoteProgress(Now()); });
        Sub(this, MessageId::campaign_wave_change, [this](const Message& m) {
            const int wave = m.As<int>();
            if (wave == WAVE_LOOP && _wave != WAVE_LOOP) {
                _player.progress.AddLostBoss(Now(), Campaign().GetCurrentStage(), _hasBossTimeRunOut, _bossHealthLeft);
                _bossRetry.emplace(Now(), _bossHealthLeft);
            }
            _hasBossTimeRunOut = false;
            _wave = wave;
            _bossFightEnd = wave == WAVE_BOSS ? _game->ScaledNow() + StatCalculator::CalculateBossTimeBuff(BOSS_FIGHT_TIME) : 1e18;
        });
    }

    // How many seconds the player has played in all, by his own clock. At double speed the game's clock runs faster than his.
    double Now() const { return _secondsPlayedBefore + _game->UnscaledNow(); }
    static double Power() { return PlayerService::Of<PlayerStatsService>().Power.GetValueInDouble(); }
    void Step() {
        _game->Step(FRAME);
        _player.played = Now();
    }
    void Finish(engine::Task<> task) {
        while (!task.IsDone()) {
            outside::Outside::Get().http->Update();
            Step();
        }
        task.await_resume();  // throws the task's error, if it has one
    }

    SimulatedPlayer& _player;
    double _secondsPlayedBefore;
    std::unique_ptr<engine::Game> _game;
    std::vector<std::unique_ptr<FeaturePlayer>> _featurePlayers;
    std::optional<BossRetry> _bossRetry;  // set by the last defeat by a boss; empty before the first
    int _wave = 0;
    double _bossFightEnd = 1e18, _bossHealthLeft = 1;  // when the fight against the boss ends, and the share of his health that is left
    // _shouldPlayFeatures: the player leaves the campaign after this step, to claim and play in all features.
    bool _hasBossTimeRunOut = false, _shouldPlayFeatures = false;
};

constexpr double HABITUAL_HOURS = 2.25;  // the hours a day that the steady player plays

void Copy(const fs::path& from, const fs::path& to) {
    fs::remove_all(to);
    fs::create_directories(to.parent_path());
    fs::copy(from, to, fs::copy_options::recursive);
}

// Simulates one sitting of `hours`, and returns whether the player's progress met all goals of the game's balance.
bool PlayHours(SimulatedPlayer& player, double hours) {
    PlaySession sitting(player, engine::SimulatedDevice().clock);
    sitting.Play(hours * HOUR);
    return player.progress.Finish(player.played, *FeaturePlayer::person);
}

// Simulates the days after `since` up to `days`, and returns whether the player's progress met all goals of the game's balance.
// Leaves copies of his saves in `saves`. If `since` is above 0, the run goes on from the copy of that day. Otherwise its last day is the one
// before the date of a new SimulatedDevice, so that the saves open in the game on the next morning.
bool PlayDays(SimulatedPlayer& player, int days, double hoursADay, const fs::path& saves, int since) {
    engine::DateTime end = engine::SimulatedDevice().clock;
    if (since > 0) {
        Copy(saves / ("day_" + std::to_string(since)), player.folder);
        end = DayAfterLastPlayed(player.folder / "saves") + engine::Duration::FromDays(days - since);
    }
    for (int day = since + 1; day <= days; ++day) {
        const engine::DateTime midnight = end - engine::Duration::FromSeconds((days - day + 1) * DAY);
        const std::vector<Visit> visits = FeaturePlayer::person->visits(day);
        for (const Visit& visit : visits) {
            PlaySession sitting(player, midnight + engine::Duration::FromSeconds(visit.at * HOUR));
            sitting.Play(visit.hours * hoursADay / HABITUAL_HOURS * HOUR);
            if (&visit == &visits.back()) player.progress.EndDay(player.played, day, *FeaturePlayer::person), sitting.EndDay(day);
        }
        if (!saves.empty() && (day == 1 || day == 7 || day % 10 == 0)) Copy(player.folder, saves / ("day_" + std::to_string(day)));
    }
    return player.progress.Finish(player.played, *FeaturePlayer::person);
}

// Simulates the other player of a Person::Comparison at the same time, in a child process: as many hours a day, with the same seed.
class ComparisonPlayer {
public:
    ComparisonPlayer(const Person::Comparison& comparison, const fs::path& assets, uint64_t seed, double hoursADay)
        : _comparison(comparison) {
        int ends[2];
        if (pipe(ends) != 0 || (_process = fork()) < 0) throw std::runtime_error("nobody else can play beside him");
        if (_process > 0) {
            close(ends[1]);
            _resultPipe = ends[0];
            return;
        }
        prctl(PR_SET_PDEATHSIG, SIGKILL);  // ends with its parent
        if (!std::freopen("/dev/null", "w", stdout)) std::_Exit(1);
        FeaturePlayer::person = &*std::ranges::find(PersonEntry::All(), comparison.other, &Person::name);
        int stage = 0;
        {
            KeepFilesInMemory();
            const FreshFolder folder;
            SimulatedPlayer player{folder.path, assets, seed, ProgressLog({true, false, hoursADay == HABITUAL_HOURS})};
            PlayDays(player, comparison.daysPlayedByOther, hoursADay, {}, 0);
            stage = player.progress.StageAfter(comparison.daysPlayedByOther);
        }
        std::_Exit(write(ends[1], &stage, sizeof stage) == sizeof stage ? 0 : 1);
    }
    // Waits until the run of this player has ended. Returns whether he has come to `stage` or is at most about a day's progress behind it.
    bool IsAtMostADayBehind(int stage) const {
        constexpr int kLuck = 14;  // how many stages luck alone can bring a player ahead: about a day's progress
        int his = 0;
        const bool hasAnswered = read(_resultPipe, &his, sizeof his) == sizeof his;
        waitpid(_process, nullptr, 0);
        if (!hasAnswered) throw std::runtime_error(std::string("the ") + _comparison.other + " player has not come to an end");
        fmt::print("{} after {} days; the {} player {} after {}\n", stage, _comparison.days, _comparison.other, his,
            _comparison.daysPlayedByOther);
        const int ahead = CampaignHelper::GetLevelGap(his, stage);
        if (ahead > kLuck) fmt::print("broken: he is no further than that, not {} stages\n", ahead);
        return ahead <= kLuck;
    }

private:
    const Person::Comparison& _comparison;
    pid_t _process = -1;
    int _resultPipe = -1;
};

}  // namespace

int main(int count, char** words) {
    double hours = 0;
    int days = 0, since = 0;
    uint64_t seed = 1;
    fs::path saves, assets = SOURCE_DIR "/assets";
    std::string who = "steady";
    CommandLine line(
        "playcurve [hours]\nplaycurve --days 7 [options]\n"
        "Plays the first hours or days of a sensible player, prints how far he comes, and says which promises are broken.");
    line.Option("--days", "7", "so many days in place of hours", days)
        .Option("--hours", "2.25", "on each of them, in the morning, at noon and in the evening", hours)
        .Option("--saves", "FOLDER",
            "leaves those of days 1, 7, 10, 20, 30 and so on there: ./run --saves FOLDER/day_7/saves --cloud "
            "FOLDER/day_7/cloud",
            saves)
        .Option("--seed", "1", "another one has other luck", seed)
        .Option("--since", "30", "goes on from what such a run of as many days has left there after day 30", since)
        .Option("--who", "twice", "somebody else who plays: tools/playcurve/people says who there is", who)
        .Option("--assets", "FOLDER", "with the tables of a copy, so that several attempts run side by side", assets)
        .SetWordCount(0, 1);
    if (const auto end = line.Read(count, words)) return *end;
    if (!line.words.empty() && (!CommandLine::ReadValue(line.words[0], hours) || hours <= 0))
        return std::fprintf(stderr, "\"%s\" is no number of hours.\n", line.words[0].c_str()), 2;
    const auto person = std::ranges::find(PersonEntry::All(), who, &Person::name);
    if (person == PersonEntry::All().end()) {
        std::fprintf(stderr, "Nobody here is called %s. There are:", who.c_str());
        for (const Person& other : PersonEntry::All()) std::fprintf(stderr, " %s", other.name.c_str());
        std::fprintf(stderr, "\n");
        return 3;
    }
    const double hoursADay = hours > 0 ? hours : HABITUAL_HOURS;
    std::optional<ComparisonPlayer> otherPlayer;
    if (person->progressComparedWith.days > 0 && days >= person->progressComparedWith.days && since == 0)
        otherPlayer.emplace(person->progressComparedWith, assets, seed, hoursADay);
    FeaturePlayer::person = &*person;
    KeepFilesInMemory();
    const FreshFolder folder;
    SimulatedPlayer player{folder.path, assets, seed, ProgressLog({days > 0, since > 0, hours == 0})};
    if (days == 0) return PlayHours(player, hours > 0 ? hours : 20) ? 0 : 1;
    const bool isGood = PlayDays(player, days, hoursADay, saves, since);
    const bool keepsUp = !otherPlayer || otherPlayer->IsAtMostADayBehind(player.progress.StageAfter(person->progressComparedWith.days));
    return isGood && keepsUp ? 0 : 1;
}

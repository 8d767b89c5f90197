// Simulates three new players who tap on the real screen and know nothing but what it shows: they read the dialogs, claim what is ready,
// open what has a red dot, and spend gold on the cheapest stat or on what the main quest asks for. Each has one habit of his own. After an
// hour they must have come about equally far.
//
// By hand: SLOW=1 build/bin/test_lessons --gtest_filter='SlowFirstHour*'. TELL=1 prints what they do, PICTURES=folder keeps pictures of
// every five minutes, ONLY=spends plays one of them, SEEDS="4 5 6" others with other luck, ASSETS=folder other tables, and KEEP=folder
// leaves the saves of the first evening there.
#include <cstdlib>
#include <iostream>
#include <iterator>
#include <numeric>
#include <set>

#include <fmt/ranges.h>

#include "battle/gameplay_mode_controller.h"
#include "campaign/campaign_service.h"
#include "campaign/idle/idle_reward_service.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "foundation/localize_service.h"
#include "foundation/ui/ui_service.h"
#include "heroes/gear/gear_service.h"
#include "home/mainmenu/screen_main_menu.h"
#include "shop/summon/sheet_summon.h"
#include "sidemodes/tower/mini_game_config_data.h"
#include "social/quests/quest_service.h"
#include "social/quests/quest_views.h"
#include "support/game_test.h"
#include "uikit/feature_gate.h"
#include "uikit/tutorial_dialog.h"
#include "uikit/tutorial_hand.h"

namespace {

using engine::Object;

enum class Habit {
    followsTheHand,  // taps what the tutorial's hand points at
    ignoresTheHand,  // does not heed the tutorial's hand, and so never uses the speed button, which only the hand shows
    spendsAtOnce,    // buys the topmost card for gold and the topmost summons for gems at once; otherwise follows the tutorial's hand
};

class Newcomer {
public:
    Newcomer(Habit habit, uint64_t seed) : Newcomer(habit, seed, {}, {}) {}
    // `pace`: the frames a second of the newcomer's machine, empty for the usual one. `player`: a folder with saves to go on with, or empty.
    Newcomer(Habit habit, uint64_t seed, std::vector<double> pace, const std::filesystem::path& player)
        : _habit(habit), _seed(seed), _pace(std::move(pace)) {
        if (!player.empty())
            std::filesystem::copy(
                player, _folder.path, std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
        Open(std::nullopt);
    }

    // Closes the game and opens it again `hours` later.
    void RestartAfter(double hours) {
        const engine::DateTime then = _game->Device().clock + engine::Duration::FromSeconds(hours * 3600);
        _playedMinutes = Minutes();
        _game->Close();
        _game.reset();
        if (const char* keep = std::getenv("KEEP"))
            std::filesystem::copy(
                _folder.path, keep, std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
        _lastVisitMinutes.clear(), _lastDefeatMinutes.clear();
        _defeatedAt = -1;
        Open(then);
    }

    void PlayUntil(double minute) {
        while (Minutes() < minute) {
            _hand->Play(ActOnce() ? 0.1 : 1);
            NoteQuest();
        }
    }

    void PrintProgress(const std::string& who) {
        const double minutes = Minutes() - _questBegan;
        std::cout << fmt::format(
            "{:>5.1f} min  {:<16} stands at {} (best {}), power {}; quest {} \"{}\" for {:.0f} min; longest {:.0f} min \"{}\"\n", Minutes(),
            who, PlayerService::Of<CampaignService>().GetCurrentStage(), Stage(),
            PlayerService::Of<PlayerStatsService>().Power.GetValueTextInNormal(), _questId, QuestText(), minutes, _longestQuest,
            _longestQuestText);
        auto& gear = PlayerService::Of<GearService>();
        std::string lines;
        for (const auto line : {EnhanceStatType::ATTACK_1, EnhanceStatType::HEALTH_1, EnhanceStatType::HEALTH_REGEN_1,
                 EnhanceStatType::CRITICAL_CHANCE, EnhanceStatType::CRITICAL_DAMAGE_1, EnhanceStatType::ATTACK_SPEED})
            lines += fmt::format(", {} {}", engine::EnumName(line), PlayerService::Of<PlayerStatsService>().GetEnhanceStatLevel(line));
        PrintEvent(
            fmt::format("wears weapon {} and armor {}{}", gear.GetEquipped(GearType::weapon), gear.GetEquipped(GearType::armor), lines));
        std::cout.flush();
    }
    int Stage() const { return PlayerService::Of<CampaignService>().GetMaxStage(); }
    int StagesWon() const { return CampaignHelper::GetLevelGap(CampaignHelper::GetFirstDefaultCampaignLevel(), Stage()); }
    Habit GetHabit() const { return _habit; }
    GameTest& Game() { return *_game; }
    double LongestQuestMinutes() const { return _longestQuest; }

private:
    void Open(std::optional<engine::DateTime> clock) {
        _game = std::make_unique<GameTest>(
            GameTest::Options{.saves = _folder / "saves", .cloud = _folder / "cloud", .seed = _seed, .lessons = true, .pace = _pace});
        _hand = &_game->GetSimulatedHand();
        if (clock) _game->Device().clock = *clock;
        _game->Start();
        Sub(this, MessageId::dungeon_clear, [this](const Message&) { ++_wonFights; });
        Sub(this, MessageId::campaign_fight_boss, [this](const Message&) { _bossFightStartMinutes = Minutes(); });
        Sub(this, MessageId::campaign_boss_fight_win, [this](const Message&) { PrintBossFightEnd("falls"); });
        Sub(this, MessageId::campaign_boss_fight_run_out_of_time, [this](const Message&) { PrintBossFightEnd("outlasts him"); });
        Sub(this, MessageId::hero_die, [this](const Message&) { PrintBossFightEnd("or his foes strike the hero down"); });
        _startSecond = _game->Game().UnscaledNow() - _playedMinutes * 60;
    }

    static QuestService& Quests() { return PlayerService::Of<QuestService>(); }
    double Minutes() const { return (engine::Game::Current().UnscaledNow() - _startSecond) / 60; }
    void PrintEvent(const std::string& what) const {
        if (std::getenv("TELL"))
            std::cout << fmt::format(
                "{:>7.2f} {} {:>7}  {}\n", Minutes(), Stage(), PlayerService::Of<PlayerStatsService>().Power.GetValueTextInNormal(), what);
    }

    void PrintBossFightEnd(const std::string& what) {
        PrintEvent(fmt::format("the boss {} after {:.0f} s", what, (Minutes() - _bossFightStartMinutes) * 60));
    }

    // Does the one thing that the player would do next. False if there is nothing to do.
    bool ActOnce() {
        if (_game->IsShown("activity_story/button")) return _hand->Tap("activity_story/button"), _hand->Play(0.5), true;
        if (_hand->Tap("activity_seven_day_login/_closeBtn").empty())
            return _hand->Play(0.6), true;  // the back key does not close this page
        if (IsDialogOpen())
            return PrintEvent("hears \"" + _game->TextOf("activity_tutorial_dialog") + "\""), _hand->Play(1.5),
                   _hand->Tap("activity_tutorial_dialog/closeBtn"), _hand->Play(0.5), true;
        if (_game->IsShown("screen_dungeon_ring")) return LeaveTower(), true;
        if (_game->IsShown("screen_world_land")) return ClaimLandRewards(), true;
        if (IsFighting()) return WatchFight(), true;
        if (_habit == Habit::spendsAtOnce && SpendGemsOrGold()) return true;
        if (_habit != Habit::ignoresTheHand && FollowHand()) return true;
        if (UIService::GetModalCountActive(UiConstant::Modals) > 0 || IsActivityOpen() || IsPageOpen()) return VisitPage(), true;
        return ClaimMainQuest() || ChallengeBoss() || FollowRedDots() || FollowMainQuest() || BuyStatUpgrade();
    }

    static bool IsFighting() { return Singleton::Of<GameplayModeController>().IsFightingForPrize(); }
    static SheetMainMenuController* MenuBar() { return engine::Game::Current().Interface().GetBelow<SheetMainMenuController>(false); }
    static MenuButtonUI* ButtonOfOpenPage() {
        const auto* bar = MenuBar();
        if (!bar) return nullptr;
        const auto open = std::ranges::find_if(bar->buttons, [](const auto& button) { return button->IsButtonActive(); });
        return open == bar->buttons.end() ? nullptr : &**open;
    }
    static bool IsPageOpen() { return ButtonOfOpenPage() != nullptr; }
    // Whether an activity is open that the back key closes.
    static bool IsActivityOpen() {
        const auto* activities = ActivityContainer::TryFind(UiConstant::Activities);
        const std::vector<std::string> keys = activities ? activities->Keys() : std::vector<std::string>();
        return std::ranges::any_of(keys, [](const std::string& key) { return !BackKeyHelper::IsInNotBackKeyActivity(key); });
    }

    // Taps an object and prints the reason, `why`. False: a finger cannot reach the object now. seconds: how long the finger stays down.
    bool Press(const Object& what, const std::string& why, double seconds = 0.05) {
        if (!_hand->WhyCannotTouch(what).empty()) return false;
        PrintEvent(why + " " + NameOf(what));
        const engine::Vec2 at = what.WorldRect().Center();
        _hand->Touch(engine::InputEvent::Kind::Down, at);
        _hand->Play(seconds);
        _hand->Touch(engine::InputEvent::Kind::Up, at);
        _hand->Play(0.9);
        return true;
    }
    static std::string NameOf(const Object& what) {
        std::string name;
        int parts = 0;
        for (const Object* at = &what; at->Parent() && parts < 3; at = at->Parent())
            if (const std::string part(at->Name().empty() ? at->TemplateKey() : at->Name()); !part.empty())
                name = part + (name.empty() ? "" : "/") + name, ++parts;
        return name;
    }

    bool IsDialogOpen() { return TutorialHelper::IsDialogShown() && _game->IsShown("activity_tutorial_dialog/closeBtn"); }
    // Taps what the tutorial's hand points at. False: there is no hand, or nothing that can be tapped.
    bool FollowHand() {
        const Object* there = TutorialHand::PointedWidget();
        return there && Press(*there, "is shown");
    }

    bool ClaimMainQuest() {
        if (!Quests().IsCurrentMainQuestClaimable()) return false;
        const Object* slip = _game->Find("activity_hub_main_menu/mainQuestUI/_claimBtn");
        return slip && Press(*slip, "takes the reward of \"" + QuestText() + "\":");
    }

    // ---- gold

    static std::string CardPath(EnhanceStatType line) {
        std::string key(engine::EnumName(line));
        std::ranges::transform(key, key.begin(), [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
        const std::string name = LocalizeService::GetLocalizedString(key);
        int row = 0;
        for (auto& card : ScreenMainMenu::FindOpen()->_statRowElements) {
            if (!card->Owner().ActiveSelf()) continue;
            if (card->statNameTxt->Get() == name) return fmt::format("screen_main_menu/_content[{}]/upgradeBtn", row);
            ++row;
        }
        return {};
    }
    static bool CanPay(EnhanceStatType line) {
        auto& stats = PlayerService::Of<PlayerStatsService>();
        return stats.IsUnlockStat(line) && !stats.IsMaxLevel(line) &&
               PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::gold, stats.GetCostEnhance(line));
    }
    bool Buy(EnhanceStatType line, double seconds) {
        return CanPay(line) && !IsPageOpen() && UIService::IsInMainMenu() && _hand->Hold(CardPath(line), seconds).empty();
    }
    bool BuyStatUpgrade() {
        const QuestDataConfig* asked = Quests().GetMainQuestDataConfig(Quests().GetCurrentMainQuestId());
        if (asked && !Quests().IsCurrentMainQuestClaimable() && asked->questData.questType == QuestType::enhance &&
            asked->questData.questTarget == QuestTarget::stat)
            return Buy(static_cast<EnhanceStatType>(asked->questData.targetId), 3);
        auto& stats = PlayerService::Of<PlayerStatsService>();
        EnhanceStatType cheapest = EnhanceStatType::NONE;
        for (int i = 1; i < ENHANCE_STAT_TYPE_COUNT; ++i) {
            const auto line = static_cast<EnhanceStatType>(i);
            if (CanPay(line) && (cheapest == EnhanceStatType::NONE || stats.GetCostEnhance(cheapest) > stats.GetCostEnhance(line)))
                cheapest = line;
        }
        return cheapest != EnhanceStatType::NONE && Buy(cheapest, 0.6);
    }

    // Spends gems on the topmost summons, and gold on the topmost card.
    bool SpendGemsOrGold() {
        if (PlayerService::Of<GachaService>().CanGachaNormal() && FeatureGate::IsOpen(FeatureType::shop)) {
            if (auto* page = engine::Game::Current().Interface().GetBelow<SheetSummon>(false);
                page && UIService::GetModalCountActive(UiConstant::Modals) == 0) {
                auto& pool = *page->_gachaElements[0];
                if (Press((PlayerService::Of<GachaService>().CanGachaPremium() ? pool._premiumGachaBtn : pool._normalGachaBtn)->Owner(),
                        "spends gems on"))
                    return true;
            } else if (UIService::IsInMainMenu() && !IsPageOpen()) {
                if (Press(*_game->Find("screen_main_menu/menu_shop"), "goes to spend gems:")) return true;
            }
        }
        return !IsPageOpen() && Buy(EnhanceStatType::ATTACK_1, 3);
    }

    // ---- after a defeat: when to challenge the boss again

    // Challenges the boss again once the power has grown by 8 % or three minutes have passed. Returns whether the button was pressed.
    bool ChallengeBoss() {
        const Object* button = _game->Find("screen_main_menu/_levelProgressUi/bossChallengeBtn");
        if (!button || !button->IsActive()) return _defeatedAt = -1, false;
        const double power = PlayerService::Of<PlayerStatsService>().Power.GetValueInDouble();
        if (_defeatedAt < 0) _defeatedAt = Minutes(), _powerAtDefeat = power;
        if (power < _powerAtDefeat * 1.08 && Minutes() < _defeatedAt + 3) return false;
        _defeatedAt = -1;
        return Press(*button, "challenges");
    }

    // ---- pages

    // Opens what a full idle chest or a red dot invites to, and visits the page. False if there is nothing new to follow.
    bool FollowRedDots() {
        auto& idle = PlayerService::Of<IdleRewardService>();
        if (const auto& chest = ScreenMainMenu::FindOpen()->idleRewardBtn->Owner();
            chest.IsActive() && idle.GetCurrentIdleTime() >= idle.GetIdleTimeMax() && Press(chest, "sees the chest shake:"))
            return VisitPage(), true;
        for (Object* place : Dots()) {
            const auto seen = _lastVisitMinutes.find(NameOf(*place));
            if (seen != _lastVisitMinutes.end() && Minutes() < seen->second + 3) continue;
            _lastVisitMinutes[NameOf(*place)] = Minutes();
            if (!Press(*place, "sees a red dot on")) continue;
            VisitPage();
            if (!_game->IsShown("hubUI/drawer")) return true;
            for (Object* inside : Dots())
                if (IsBelowObjectNamed(*inside, "drawerButtons") && Press(*inside, "  finds a red dot on")) return VisitPage(), true;
            _hand->Back();
            _hand->Play(0.5);
            return true;
        }
        return false;
    }
    // Taps the main quest, which opens the page where it is done. False if it opens no page or was
    // tapped less than two minutes ago.
    bool FollowMainQuest() {
        if (Minutes() < _questFollowedAt + 2) return false;
        const QuestDataConfig* asked = Quests().GetMainQuestDataConfig(Quests().GetCurrentMainQuestId());
        if (!asked || !QuestOpensPage(*asked) || asked->directionType == DirectionType::enhance_stat) return false;
        _questFollowedAt = Minutes();
        if (!Press(*_game->Find("activity_hub_main_menu/mainQuestUI/_claimBtn"), "asks the slip about \"" + QuestText() + "\":"))
            return false;
        if (_habit == Habit::ignoresTheHand) VisitPage();
        return true;
    }
    // The widgets that have a red dot and can be tapped.
    std::vector<Object*> Dots() {
        std::vector<engine::Image*> images;
        _game->Game().Interface().GetAllBelow(images, false);
        std::vector<Object*> found;
        for (const engine::Image* image : images) {
            if (image->sprite != "ui/dot" || !image->Owner().IsActive()) continue;
            for (Object* at = image->Owner().Parent(); at && at->Parent(); at = at->Parent()) {
                auto* button = at->GetBelow<engine::Button>(false);
                if (!button) continue;
                if (button->IsInteractable() && _hand->WhyCannotTouch(button->Owner()).empty()) found.push_back(&button->Owner());
                break;
            }
        }
        return found;
    }
    // The widget that the newcomer presses next on an open page, or null: a button with a known name, or else a widget with a red dot.
    Object* NextButtonOnPage(const std::set<int32_t>& pressed) {
        if (auto* page = engine::Game::Current().Interface().GetBelow<SheetSummon>(false);
            page && UIService::GetModalCountActive(UiConstant::Modals) == 0) {
            auto& gacha = PlayerService::Of<GachaService>();
            const QuestDataConfig* asked = Quests().GetMainQuestDataConfig(Quests().GetCurrentMainQuestId());
            const bool isAsked =
                asked && !Quests().IsCurrentMainQuestClaimable() &&
                (asked->questData.questType == QuestType::summon_event || asked->questData.questType == QuestType::use_currency);
            for (size_t i = 0; i < 3 && (gacha.CanGachaPremium() || (isAsked && gacha.CanGachaNormal())); ++i) {
                auto& pool = *page->_gachaElements[++_pool % 3];
                Object& button = (gacha.CanGachaPremium() ? pool._premiumGachaBtn : pool._normalGachaBtn)->Owner();
                if (_hand->WhyCannotTouch(button).empty()) return &button;
            }
            return nullptr;
        }
        std::vector<engine::Touchable*> buttons;
        _game->Game().Interface().GetAllBelow(buttons, false);
        static const std::set<std::string, std::less<>> kDone{"quickEquipBtn", "equipBtn", "enhanceAllBtn", "enterBtn", "battleBtn",
            "_questButton", "okBtn", "_spinFreeBtn", "receiveFreeBtn", "receiveAllBtn", "_enhanceBtn", "findRelicBtn", "enhanceBtn"};
        for (engine::Touchable* button : buttons) {
            Object& owner = button->Owner();
            if (!kDone.contains(owner.Name()) || !button->IsInteractable() || pressed.contains(owner.InstanceId()) ||
                (owner.Name() == "enterBtn" && HasRecentlyLostInDungeon(NameOf(owner))) || !_hand->WhyCannotTouch(owner).empty())
                continue;
            return &owner;
        }
        Object* tab = nullptr;  // the tab of another page, for when this one has no button left
        for (Object* place : Dots()) {
            if (pressed.contains(place->InstanceId()) || place->Name() == "onClickPreviewBtn" || place->Name() == "heroItem" ||
                place->GetAbove<MenuButtonUI>() || IsOnHomeScreen(*place))
                continue;
            if (!place->GetAbove<ButtonSheetUI>()) return place;
            if (!tab) tab = place;
        }
        return tab;
    }
    // Whether the player has lost a fight in this dungeon in the last five minutes.
    bool HasRecentlyLostInDungeon(const std::string& door) const {
        const auto lost = _lastDefeatMinutes.find(door);
        return lost != _lastDefeatMinutes.end() && Minutes() < lost->second + 5;
    }
    // Leaves the ring tower by its buttons: a whole climb takes too long for a newcomer.
    void LeaveTower() {
        for (const char* button : {"screen_dungeon_ring/claimBtn", "modal_pop_up_warning/_buttonYes", "screen_dungeon_ring/quitDungeonBtn"})
            if (_hand->WhyCannotTouch(button).empty()) {
                _hand->Tap(button);
                break;
            }
        _hand->Play(1);
    }
    void ClaimLandRewards() {
        if (_hand->WhyCannotTouch("screen_world_land/receiveAllBtn").empty()) _hand->Tap("screen_world_land/receiveAllBtn"), _hand->Play(1);
        _hand->Back();  // closes the list of rewards, or leaves the map if there were none
        _hand->Play(1);
    }
    // Waits until the fight is over, and notes whether it was won.
    void WatchFight() {
        const std::string where = std::string(engine::EnumName(Singleton::Of<GameplayModeController>().currentModeActive->gameplayMode));
        const int won = _wonFights;
        _hand->PlayUntil([] { return !IsFighting(); }, 120);
        _hand->Play(3);
        PrintEvent(where + (_wonFights > won ? " won" : " lost"));
        if (_wonFights == won) _lastDefeatMinutes[_enteredDungeon] = Minutes();
    }
    static bool IsBelowObjectNamed(const Object& what, std::string_view place) {
        for (const Object* at = &what; at; at = at->Parent())
            if (at->Name() == place) return true;
        return false;
    }
    static bool IsOnHomeScreen(const Object& what) {
        return IsBelowObjectNamed(what, "hubUI") || IsBelowObjectNamed(what, "mainQuestUI") || IsBelowObjectNamed(what, "expand");
    }
    // In the Fly Tower, touches one patch of the fog after the other.
    void ClearFog(const Object& fog) {
        const engine::Rect all = fog.WorldRect();
        for (int i = 0; i < MiniGameConstant::ROW * MiniGameConstant::COLUMN && _hand->WhyCannotTouch(fog).empty(); ++i) {
            const engine::Vec2 at{all.x + all.w * (static_cast<float>(i % MiniGameConstant::COLUMN) + 0.5f) / MiniGameConstant::COLUMN,
                all.y + all.h * (static_cast<float>(i / MiniGameConstant::COLUMN) + 0.5f) / MiniGameConstant::ROW};
            _hand->Touch(engine::InputEvent::Kind::Down, at);
            _hand->Play(0.05);
            _hand->Touch(engine::InputEvent::Kind::Up, at);
            _hand->Play(0.6);
        }
    }
    // Presses each button of the open page and of the modals above it once, then closes them.
    void VisitPage() {
        std::vector<std::set<int32_t>> pressed;  // buttons pressed on the page, and on each modal above it
        for (int i = 0; i < 30; ++i) {
            if (IsDialogOpen()) return;
            if (IsFighting()) return WatchFight();
            if (UIService::GetModalCountActive(UiConstant::Modals) == 0 && !IsActivityOpen() && !IsPageOpen()) return;
            if (const Object* fog = _game->Find("modal_mini_game/_gameplayMinigame"); fog && fog->IsActive()) ClearFog(*fog);
            pressed.resize(static_cast<size_t>(UIService::GetModalCountActive(UiConstant::Modals)) + 1);
            Object* next = NextButtonOnPage(pressed.back());
            if (next) {
                pressed.back().insert(next->InstanceId());
                if (next->Name() == "enterBtn") _enteredDungeon = NameOf(*next);
                if (IsBelowObjectNamed(*next, "expeditionItems"))
                    _lastDefeatMinutes[_enteredDungeon] = Minutes();  // counts as lost: the player comes back after five minutes
                Press(*next, "  presses", next->Get<ButtonHold>() ? 2 : 0.05);
            } else if (UIService::GetModalCountActive(UiConstant::Modals) > 0 || IsActivityOpen()) {
                _hand->Back();
                _hand->Play(0.6);
            } else {
                break;
            }
        }
        if (auto* open = ButtonOfOpenPage()) Press(open->Owner(), "  closes");
    }

    std::string QuestText() const {
        const auto& quest = Quests().GetCurrentMainQuest();
        return quest.BaseQuest ? quest.BaseQuest->GetDescription(true) : "";
    }
    // Measures the time that the player needs for each main quest, and remembers the longest.
    void NoteQuest() {
        const int now = Quests().GetCurrentMainQuestId();
        if (now != std::exchange(_questId, now)) _questBegan = Minutes();
        if (const double took = Minutes() - _questBegan; took > _longestQuest) _longestQuest = took, _longestQuestText = QuestText();
    }

    const Habit _habit;  // how the player treats the tutorial's hand
    const uint64_t _seed;
    const std::vector<double> _pace;  // frames a second of the player's machine; several take turns, for one that runs unevenly
    FreshFolder _folder;
    std::unique_ptr<GameTest> _game;
    SimulatedHand* _hand = nullptr;
    double _startSecond = 0, _playedMinutes = 0;      // the second from which Minutes() counts, and the minutes played on the days before
    std::map<std::string, double> _lastVisitMinutes;  // by the name of a red dot's button: Minutes() when it was last tapped
    double _defeatedAt = -1, _powerAtDefeat = 0, _questFollowedAt = -9, _questBegan = 0, _longestQuest = 0;  // minutes, but for the power
    std::string _longestQuestText;
    double _bossFightStartMinutes = 0;
    int _questId = 0, _pool = 2, _wonFights = 0;       // _pool: which of the three kinds of summons the player has used last
    std::string _enteredDungeon;                       // the dungeon or other mode that the player entered last
    std::map<std::string, double> _lastDefeatMinutes;  // by dungeon: Minutes() at the latest defeat there
};

const struct {
    const char* name;
    Habit habit;
} kNewcomers[] = {{"follows", Habit::followsTheHand}, {"ignores", Habit::ignoresTheHand}, {"spends", Habit::spendsAtOnce}};

}  // namespace

static constexpr const char* kTwelveSeeds = "1 2 3 4 5 6 7 8 9 10 11 12";

// The random seeds that the environment variable SEEDS lists, or else those in `usual`.
static std::vector<uint64_t> Seeds(const char* usual) {
    const char* chosen = std::getenv("SEEDS");
    std::istringstream numbers(chosen ? chosen : usual);
    return {std::istream_iterator<uint64_t>(numbers), {}};
}

// Calls `play` for each kind of newcomer with each of the seeds. `name` is made of both.
static void ForEachNewcomer(const char* usualSeeds, const std::function<void(const std::string& name, Newcomer&)>& play) {
    const char* only = std::getenv("ONLY");
    for (const uint64_t seed : Seeds(usualSeeds))
        for (const auto& [name, habit] : kNewcomers) {
            if (only && std::string(only).find(name) == std::string::npos) continue;
            Newcomer who(habit, seed);
            play(fmt::format("{} {}", name, seed), who);
        }
}

static double Average(const std::vector<int>& numbers) {
    return std::accumulate(numbers.begin(), numbers.end(), 0.0) / static_cast<double>(numbers.size());
}

// Plays from minute `from` to minute `to`, and prints every ten minutes how far the player has come.
static void PlayAndReport(const std::string& name, Newcomer& who, int from, int to) {
    const char* pictures = std::getenv("PICTURES");
    for (int minute = from + 5; minute <= to; minute += 5) {
        who.PlayUntil(minute);
        if (minute % 10 == 0) who.PrintProgress(name);
        if (pictures) who.Game().SavePicture(fmt::format("{}/{}_{:03}.png", pictures, name, minute));
    }
}

// Luck alone can bring a player nine stages further than another in one evening, so the averages of several evenings are compared.
TEST(SlowFirstHour, LeavesNobodyBehind) {
    constexpr double kLeast = 85.5;  // stages: who ignores the hand wins 87, but only 84 if the quests pay half their gold
    constexpr double kApart = 7;     // stages: usually five, and luck adds up to two
    std::map<Habit, std::vector<int>> stages;
    ForEachNewcomer(kTwelveSeeds, [&](const std::string& name, Newcomer& who) {
        PlayAndReport(name, who, 0, 60);
        stages[who.GetHabit()].push_back(who.StagesWon());
        EXPECT_LE(who.LongestQuestMinutes(), 10) << name << " is told nothing new";
    });
    double least = 1e9, most = 0;
    for (const auto& [name, habit] : kNewcomers) {
        if (!stages.contains(habit)) continue;
        const double average = Average(stages[habit]);
        std::cout << fmt::format("{}: {:.1f} stages\n", name, average);
        least = std::min(least, average), most = std::max(most, average);
    }
    EXPECT_GE(least, kLeast);
    EXPECT_LE(most - least, kApart);
}

// The players come again on the next day, at the same hour.
TEST(SlowFirstHour, IsFollowedByAnotherOne) {
    ForEachNewcomer("1 2 3", [](const std::string& name, Newcomer& who) {
        PlayAndReport(name, who, 0, 60);
        who.RestartAfter(23);
        PlayAndReport(name, who, 60, 120);
        EXPECT_LE(who.LongestQuestMinutes(), 15) << name << " is told nothing new";
    });
}

// Players have to come equally far on slow and on fast machines. Luck makes a difference, too, so several evenings are compared for each machine.
static void PlayOnEveryMachine(Habit habit, const std::filesystem::path& player, int minutes, double maxStageDifference) {
    const std::vector<std::vector<double>> machines{{60}, {10}, {30}, {144}, {60, 12, 100, 25, 8, 60, 60}};  // frames a second
    double least = 1e9, most = 0;
    for (const std::vector<double>& pace : machines) {
        std::vector<int> stages;
        for (const uint64_t seed : Seeds(kTwelveSeeds)) {
            Newcomer who(habit, seed, pace, player);
            PlayAndReport(fmt::format("{} at {}", seed, fmt::join(pace, " ")), who, 0, minutes);
            stages.push_back(who.StagesWon());
        }
        const double average = Average(stages);
        std::cout << fmt::format("{:.1f} stages at {} frames a second\n", average, fmt::join(pace, " "));
        least = std::min(least, average), most = std::max(most, average);
    }
    EXPECT_LE(most - least, maxStageDifference);
}

// The player ignores the hand. Luck hardly changes how far he comes, while one who follows it may end nine stages further than another.
TEST(SlowFirstHour, IsTheSameOnEveryMachine) {
    // Stages: the averages of twelve evenings differ by one through luck alone, and by five if a machine loses a tenth of the time.
    constexpr double kLuck = 2;
    PlayOnEveryMachine(Habit::ignoresTheHand, {}, 60, kLuck);
}

// Goes on from the saves in the folder that the environment variable PLAYER names. Without it, playcurve first makes saves of 30 days.
TEST(SlowLaterEvening, IsTheSameOnEveryMachine) {
    // By how many stages the averages of two machines may differ through luck alone: a lucky find in the first minutes brings one evening ten stages
    // further.
    constexpr double kLuck = 6;
    if (const char* player = std::getenv("PLAYER")) return PlayOnEveryMachine(Habit::followsTheHand, player, 90, kLuck);
    const FreshFolder month;
    [[maybe_unused]] const int promises =
        std::system(fmt::format("'{}/bin/playcurve' --days 30 --saves '{}' > /dev/null", BINARY_DIR, month.path.string()).c_str());
    ASSERT_TRUE(std::filesystem::exists(month / "day_30"));
    PlayOnEveryMachine(Habit::followsTheHand, month / "day_30", 90, kLuck);
}

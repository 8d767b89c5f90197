#include "battle/gameplay_mode.h"
#include "campaign/campaign_service.h"
#include "campaign/idle/idle_reward_service.h"
#include "dungeons/dungeon_service.h"
#include "economy/gacha_type.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "foundation/ui/ui_service.h"
#include "heroes/gear/gear_service.h"
#include "heroes/hero_service.h"
#include "heroes/skills/skill_service.h"
#include "shop/summon/sheet_summon.h"
#include "sidemodes/tower/mini_game_service.h"
#include "social/diary/diary_service.h"
#include "social/quests/quest_views.h"
#include "support/game_test.h"
#include "uikit/preview_service.h"
#include "uikit/tutorial_service.h"
#include "uikit/turns.h"

extern const ModalType modal_daily_quest, modal_mini_game;

namespace {

struct QuestsTest : testing::Test {
    GameTest game;
    QuestService& quests = PlayerService::Of<QuestService>();
    DailyQuestNewService& daily = quests.DailyQuestNewService();
    static double Gems() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem).GetValueInDouble(); }
    void RaiseStat(EnhanceStatType line, int levels) {
        PlayerService::Of<MoneyService>().AddMoney(MoneyType::gold, BigNumber(UnitType::C, 1));
        for (int i = 0; i < levels; ++i) {
            int added = 0;
            PlayerService::Of<PlayerStatsService>().OnStatEnhance(line, 9999, 1, added);
        }
    }
    // Starts the game of a player who is at this main quest and at this stage, and closes all that opens.
    void StartWith(int mainQuest, int stage) {
        game.Start();
        quests.CheatMainQuest(mainQuest);
        PlayerService::Of<CampaignService>().CheatState(stage);
        Pub(this, MessageId::campaign_reach_new_max_stage);
        game.Play(2);
        while (UIService::GetModalCountActive(UiConstant::Modals) > 0) game.Back(), game.Play(0.6);
    }
    void PassDays(int days) { game.Device().clock = game.Device().clock + Duration::FromSeconds(days * 86400.0); }
};

constexpr MessageId kUpdate = MessageId::on_main_quest_update;

}  // namespace

// A new player can't know where heroes are trained: a tap on the quest's banner leads there.
TEST_F(QuestsTest, ASlipAboutHeroLevelsLeadsToTheHeroes) {
    StartWith(20, 10110);
    PlayerService::Of<MoneyService>().AddMoney(MoneyType::exp_shard, BigNumber(UnitType::normal, 5));
    game.Tap("mainQuestUI/_claimBtn");
    ASSERT_TRUE(game.PlayUntil([] { return TutorialHand::PointedWidget() != nullptr; }, 2)) << "the hand shows what for";
    EXPECT_EQ(TutorialHand::PointedWidget()->Name(), "_enhanceBtn");
}

// Quests that are done on a page: the player taps the banner, and then where the hand points. The page of the boosters has a lesson of
// its own.
TEST_F(QuestsTest, WhoeverObeysTheHandGetsOnWithEachSlip) {
    StartWith(1, 30101);
    // So healthy that the hero doesn't lose a stage during the test.
    PlayerService::Of<PlayerStatsService>().CheatStatLevel(EnhanceStatType::HEALTH_4, 100'000);
    for (const QuestDataConfig& slip : Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Quest::MainQuestDataConfig>().quests) {
        using enum QuestType;
        static constexpr std::array kDoneOnPages{
            summon_event, use_currency, clear_mode, earn_currency, enhance, try_any_mode, destroy_tower_fog};
        const QuestData& asked = slip.questData;
        if (slip.id > 130) break;
        if (!QuestOpensPage(slip) || !std::ranges::count(kDoneOnPages, asked.questType) || asked.questTarget == QuestTarget::stat) continue;
        SCOPED_TRACE(fmt::format("slip {}: {} {}", slip.id, EnumName(asked.questType), EnumName(asked.questTarget)));
        for (const auto& [money, much] : {std::pair(MoneyType::gem, 500), {MoneyType::relic, 160}, {MoneyType::exp_shard, 30}})
            PlayerService::Of<MoneyService>().SetMoney(money, BigNumber(UnitType::normal, much));
        while (Turns::IsAnyPageOpen()) game.Back(), game.Play(0.6);
        quests.CheatMainQuest(slip.id);
        game.Play(1);
        game.Tap("mainQuestUI/_claimBtn");
        const auto getsOn = [this] {
            return quests.GetCurrentMainQuest().QuestProgress > 0 ||
                   (TutorialHand::PointedWidget() && TutorialHand::PointedWidget()->Name() == "battleBtn");
        };
        std::string did;
        for (int steps = 0; steps < 4 && !getsOn(); ++steps) {
            game.PlayUntil([] { return TutorialHand::PointedWidget() != nullptr; }, 1);
            did += game.DoNextStep() + "\n";
        }
        EXPECT_TRUE(getsOn()) << did;
    }
}

// An early quest of each kind with which the hand helps: a stat, a dungeon, a summon.
TEST_F(QuestsTest, TheHandPointsAtTheSlipOfWhoHesitates) {
    StartWith(1, 20101);
    for (const int quest : {10, 36, 42}) {
        quests.CheatMainQuest(quest);
        EXPECT_TRUE(game.PlayUntil([] { return TutorialHand::PointedWidget() == nullptr; }, 5));
        const auto isPointedAt = [] { return TutorialHand::PointedWidget() && TutorialHand::PointedWidget()->Name() == "_claimBtn"; };
        EXPECT_TRUE(game.PlayUntil(isPointedAt, 45)) << "quest " << quest;
    }
}

// With the torches of the first visit, a new player opens the chest of the first floor and goes on to the next.
TEST_F(QuestsTest, WhoeverClearsTheTowerComesToItsNextFloor) {
    StartWith(93, 20201);
    UIService::OpenModal(modal_mini_game);
    game.Play(1);
    for (int steps = 0; steps < 60 && game.IsShown("modal_mini_game"); ++steps) game.DoNextStep();
    EXPECT_GT(PlayerService::Of<MiniGameService>().GetFloor(), 1);
    EXPECT_TRUE(quests.IsCurrentMainQuestClaimable()) << "the first torches are enough for the quest";
}

// A tap on a main quest about foes leads to what makes the hero stronger: first to things that the player owns and doesn't use, then to a
// summons that he can pay for, then to the upgrades for gold. The tutorial's hand points at the button to press.
TEST_F(QuestsTest, ASlipAboutFoesLeadsToWhatLiesUnused) {
    StartWith(27, 20101);
    PlayerService::Of<MoneyService>().SetMoney(MoneyType::gem, BigNumber(UnitType::normal, 60));
    PlayerService::Of<SkillService>().OnEarn(101, 1);
    const auto ask = [this] {
        game.Play(1);
        game.Tap("mainQuestUI/_claimBtn");
        game.Play(1);
    };
    const auto isShown = [](std::string_view button) {
        return TutorialHand::PointedWidget() && TutorialHand::PointedWidget()->Name() == button;
    };
    ask();
    EXPECT_TRUE(game.IsShown("sheet_skill"));
    EXPECT_TRUE(isShown("quickEquipBtn"));
    game.Tap("sheet_skill/quickEquipBtn");
    game.Play(0.1);
    EXPECT_FALSE(isShown("quickEquipBtn")) << "he has obeyed";
    ask();
    EXPECT_TRUE(isShown("enhanceAllBtn"));
    game.Tap("sheet_skill/enhanceAllBtn");
    PlayerService::Of<GearService>().OnEarn(GearType::armor, 1, 2);
    ask();
    EXPECT_TRUE(isShown("armorItem"));
    game.Tap("sheet_hero_infor/armorItem");
    for (const char* button : {"quickEquipBtn", "enhanceAllBtn"}) {
        game.Play(1);
        EXPECT_TRUE(isShown(button));
        game.Tap(std::string("modal_gear_armor/") + button);
    }
    game.Play(1);
    while (Turns::IsAnyPageOpen()) game.Back(), game.Play(0.6);
    ask();
    EXPECT_TRUE(game.IsShown("sheet_summon"));
    EXPECT_TRUE(isShown("_normalGachaBtn"));
    PlayerService::Of<MoneyService>().SetMoney(MoneyType::gem, {});
    ask();
    ASSERT_NE(TutorialHand::PointedWidget(), nullptr);
    const engine::Touchable* below = game.Game().GetInput().At(TutorialHand::PointedWidget()->WorldRect().Center());
    EXPECT_TRUE(below && below->Owner().Name() == "upgradeBtn");
    game.Device().clock = game.Device().clock + Duration::FromSeconds(8 * 3600);
    ask();
    EXPECT_TRUE(game.IsShown("modal_idle_rewards")) << "the night has filled the chest";
}

TEST_F(QuestsTest, ASlipAboutTheChestSaysWhenItCanBeEmptied) {
    StartWith(34, 20101);
    auto& chest = PlayerService::Of<IdleRewardService>();
    game.Device().clock = game.Device().clock + Duration::FromHours(1);
    chest.OnClickClaimReward();
    quests.CheatMainQuest(34);
    game.Device().clock = game.Device().clock + Duration::FromSeconds(150);
    game.Tap("mainQuestUI/_claimBtn");
    game.Play(0.5);
    EXPECT_EQ(game.TextOf("activity_toast_notification"), Localized("chest_is_filling", {8}));
    game.Device().clock = game.Device().clock + Duration::FromSeconds(450);
    game.Tap("mainQuestUI/_claimBtn");
    game.Play(1);
    EXPECT_TRUE(game.IsShown("modal_idle_rewards"));
}

// After a lost boss fight, a quest about foes does not point at the boss's button again while the hero is no stronger: the fight brings no gold.
TEST_F(QuestsTest, ASlipAboutFoesCallsNoBossWhoHasJustWon) {
    StartWith(27, 20101);
    PlayerService::Of<TutorialService>().SetFirstTapBossFight();  // the lesson about the boss is over
    for (const int wave : {CampaignConstant::WAVE_BOSS, CampaignConstant::WAVE_LOOP}) Pub(nullptr, MessageId::campaign_wave_change, wave);
    for (const MoneyType money : {MoneyType::gem, MoneyType::gold}) PlayerService::Of<MoneyService>().SetMoney(money, {});
    game.Tap("mainQuestUI/_claimBtn");
    game.Play(0.5);
    EXPECT_TRUE(game.IsShown("bossChallengeBtn"));
    EXPECT_FALSE(game.IsShown("firstTapBossFightTutorial"));
}

TEST_F(QuestsTest, HeIsSentToNoLockedCrate) {
    StartWith(6, 10103);
    std::vector<GachaResourceData> finds;
    PlayerService::Of<MoneyService>().SetMoney(MoneyType::gem, BigNumber(UnitType::normal, 500));
    ASSERT_TRUE(PlayerService::Of<GachaService>().GachaNormal(GachaType::gear, finds).IsSuccess());
    for (const GearType type : {GearType::weapon, GearType::armor}) {
        PlayerService::Of<GearService>().QuickEquip(type);
        PlayerService::Of<GearService>().EnhanceAll(type);
    }
    game.Tap("mainQuestUI/_claimBtn");
    ASSERT_TRUE(game.PlayUntil([] { return TutorialHand::PointedWidget() != nullptr; }, 2));
    const auto* crate = TutorialHand::PointedWidget()->GetAbove<GachaElementViewUI>();
    ASSERT_NE(crate, nullptr);
    EXPECT_EQ(crate->_gachaType, GachaType::gear) << "it has given him the most, but the others are still to come";
}

TEST_F(QuestsTest, TheFirstAsksForAttackAndPaysOnce) {
    const int needed = quests.GetMainQuestDataConfig(1)->questData.requireNumber;
    RaiseStat(EnhanceStatType::ATTACK_1, needed - 1 - quests.GetCurrentMainQuest().QuestProgress);
    EXPECT_EQ(quests.GetCurrentMainQuest().QuestProgress, needed - 1);
    quests.ClaimMainQuest();
    EXPECT_EQ(quests.GetCurrentMainQuestId(), 1) << "it was not met yet";
    RaiseStat(EnhanceStatType::ATTACK_1, 1);
    ASSERT_TRUE(quests.IsCurrentMainQuestClaimable());
    // A listener that reads the current quest while its reward is being paid must not make the player lose the next quest.
    const auto curious = Sub(this, MessageId::money_earn, [this](const Message&) { quests.GetCurrentMainQuest(); });
    const double before = Gems();
    quests.ClaimMainQuest();
    EXPECT_EQ(quests.GetCurrentMainQuestId(), 2);
    EXPECT_GT(Gems(), before);
    quests.ClaimMainQuest();
    EXPECT_EQ(quests.GetCurrentMainQuestId(), 2);
}

TEST_F(QuestsTest, EachKindCountsWhatItSays) {
    Asked().gachaPulls = [](int pool) { return pool == static_cast<int>(GachaType::skill) ? 40 : 7; };
    PlayerService::Of<DungeonService>().OnDungeonWin(GameplayMode::gold_dungeon);  // the quest that asks for this comes much later
    const auto gold = [](UnitType unit, int much) { return MoneyMessage{MoneyType::gold, BigNumber(unit, much)}; };
    struct Case {
        QuestData data;
        std::function<void(QuestsTest&)> triggerEvent;
        int progress;  // of the quest, expected after triggerEvent
        QuestState state;
    };
    const Case cases[] = {
        {{QuestType::defeat_enemy, QuestTarget::enemy_campaign, 0, 2},
            [](auto& t) {
                for (int i = 0; i < 3; ++i) Pub(&t, MessageId::enemy_campaign_die);
            },
            2, QuestState::done_not_claim},
        {{QuestType::summon, QuestTarget::skill, 0, 35}, [](auto&) {}, 40, QuestState::done_not_claim},
        {{QuestType::summon, QuestTarget::pet, 0, 35},
            [](auto& t) {
                Pub(&t, MessageId::on_gacha_success, GachaMessage{GachaType::skill, 11});
            },
            7, QuestState::doing},
        {{QuestType::summon, QuestTarget::none, 0, 10},
            [](auto& t) {
                for (int i = 0; i < 10; ++i) Pub(&t, MessageId::on_gacha_success, GachaMessage{GachaType::pet, 1});
            },
            1, QuestState::doing},
        {{QuestType::summon_event, QuestTarget::item, 0, 11},
            [](auto& t) {
                Pub(&t, MessageId::on_gacha_success, GachaMessage{GachaType::gear, 35});
            },
            11, QuestState::done_not_claim},
        {{QuestType::earn_currency, QuestTarget::money, 0, 500},
            [=](auto& t) { Pub(&t, MessageId::money_earn, gold(UnitType::normal, 200)); }, 200, QuestState::doing},
        {{QuestType::earn_currency, QuestTarget::money, 0, 500}, [=](auto& t) { Pub(&t, MessageId::money_earn, gold(UnitType::Z, 5)); },
            500, QuestState::done_not_claim},
        {{QuestType::clear_any_mode, QuestTarget::dungeon_gem, 0, 2},
            [](auto& t) {
                Pub(&t, MessageId::dungeon_clear, GameplayMode::gem_dungeon);
                Pub(&t, MessageId::dungeon_clear, GameplayMode::gold_dungeon);
            },
            1, QuestState::doing},
        {{QuestType::clear_mode, QuestTarget::dungeon_gold, 1, 1}, [](auto&) {}, 1, QuestState::done_not_claim},
        {{QuestType::clear_mode, QuestTarget::dungeon_gold, 2, 1},
            [](auto&) { PlayerService::Of<DungeonService>().OnDungeonWin(GameplayMode::gold_dungeon); }, 1, QuestState::done_not_claim},
        {{QuestType::weekly_login, QuestTarget::none, 0, 1}, [](auto&) {}, 1, QuestState::done_not_claim},
    };
    for (const Case& c : cases) {
        PlayerQuestBase quest{1};
        BaseQuest::Begin(quest, c.data, kUpdate);
        c.triggerEvent(*this);
        EXPECT_EQ(quest.QuestProgress, c.progress) << quest.BaseQuest->LocalizeKey();
        EXPECT_EQ(quest.QuestState, c.state) << quest.BaseQuest->LocalizeKey();
    }
}

// After each step the quest is saved and loaded again.
TEST_F(QuestsTest, NoKindForgetsWhatHasBeenDone) {
    int cells = 0, buffs = 0, pulls = 0, land = 1;
    Asked().clearedTowerCells = [&] { return cells; };
    Asked().totalResearchLevel = [&] { return buffs; };
    Asked().gachaPulls = [&](int) { return pulls; };
    Asked().landLevel = [&](int) { return std::optional(land); };
    const auto step = [&](const QuestData& d) {
        using M = MessageId;
        for (const M told : {M::enemy_campaign_die, M::campaign_wave_win, M::ring_enhanced, M::relic_enhance_success, M::ring_dismantle,
                 M::idle_reward_obtain, M::booster_receive, M::relic_unlock_new, M::on_claim_daily_quest_new})
            Pub(this, told);
        Pub(this, M::watch_ads_succeed, std::string("moving_ad"));
        ++cells, ++buffs, ++pulls, ++land;
        Pub(this, M::mini_game_destroy_fog);
        Pub(this, M::research_buff_learned);
        Pub(this, M::land_enhanced_success, d.targetId);
        for (const GachaType pool : {GachaType::gear, GachaType::skill, GachaType::pet})
            Pub(this, M::on_gacha_success, GachaMessage{pool, 1});
        for (const M moved : {M::money_earn, M::money_use})
            Pub(this, moved, MoneyMessage{static_cast<MoneyType>(d.targetId), BigNumber(UnitType::normal, 1)});
        for (const GameplayMode mode : {GameplayMode::gem_dungeon, GameplayMode::gold_dungeon, GameplayMode::relic_dungeon,
                 GameplayMode::trait_dungeon, GameplayMode::ring_dungeon}) {
            Pub(this, M::on_enter_game_mode, mode);
            PlayerService::Of<DungeonService>().OnDungeonWin(mode);
            Pub(this, M::dungeon_clear, mode);
        }
        if (d.questTarget == QuestTarget::stat) RaiseStat(static_cast<EnhanceStatType>(d.targetId), 1);
        if (d.questTarget == QuestTarget::campaign) PlayerService::Of<CampaignService>().CheatState(d.targetId + 1);
        PlayerService::Of<MoneyService>().AddMoney(MoneyType::exp_shard, 1);
        PlayerService::Of<HeroService>().OnEnhanceHero(HeroConstant::HERO_DEFAULT);
    };
    std::map<std::pair<QuestType, QuestTarget>, QuestData> kinds;
    auto& tables = Singleton::Of<LoadResourceService>();
    const auto meet = [&kinds](const std::vector<QuestDataConfig>& rows) {
        for (const QuestDataConfig& row : rows) kinds.try_emplace({row.questData.questType, row.questData.questTarget}, row.questData);
    };
    meet(tables.LoadCsvOrEmpty<Quest::MainQuestDataConfig>().quests);
    meet(daily.Table().quests);
    for (const auto& day : tables.LoadCsvOrEmpty<Diary::DiaryDataConfig>().diaryQuests) meet(day.quests);
    for (auto& [kind, data] : kinds) {
        PlayerService::Of<CampaignService>().CheatState(10101);
        if (data.requireNumber > 1) data.requireNumber = 1000;
        PlayerQuestBase quest{1};
        BaseQuest::Begin(quest, data, kUpdate);
        for (int times = 0; times < 10; ++times) {
            const int before = quest.QuestProgress;
            step(data);
            EXPECT_GT(quest.QuestProgress, before - (before >= data.requireNumber)) << quest.BaseQuest->LocalizeKey();
            const PlayerQuestBase left{1, quest.QuestProgress, quest.QuestState, nullptr};
            quest.InitData(left.QuestId, left.QuestProgress, left.QuestState);
            BaseQuest::Begin(quest, data, kUpdate);
            EXPECT_GE(quest.QuestProgress, left.QuestProgress) << quest.BaseQuest->LocalizeKey();
            EXPECT_GE(quest.QuestState, left.QuestState) << quest.BaseQuest->LocalizeKey();
        }
        quest.BaseQuest->Dispose();
    }
}

// An older version of the game has set the quest's progress back to the sum of the heroes' levels. The real progress is found again from their
// experience.
TEST_F(QuestsTest, TheHeroesRememberTheirTraining) {
    quests.CheatMainQuest(20);
    const int begun = quests.GetCurrentMainQuest().QuestProgress;
    PlayerService::Of<MoneyService>().AddMoney(MoneyType::exp_shard, 30);
    for (int i = 0; i < 14; ++i) PlayerService::Of<HeroService>().OnEnhanceHero(HeroConstant::HERO_DEFAULT);
    EXPECT_EQ(quests.GetCurrentMainQuest().QuestProgress, begun + 14);
    auto record = PlayerSaveLoadService::Slot<PlayerQuestCollection>("player_quests").GetSnapshot();
    record->CurrentMainQuest.QuestProgress = PlayerService::Of<HeroService>().GetTotalHeroLevel();
    ASSERT_LT(record->CurrentMainQuest.QuestProgress, begun + 14);
    quests.UpdatePlayerCollection();
    EXPECT_EQ(quests.GetCurrentMainQuest().QuestProgress, begun + 14);
}

// An update may ask for less than the player has already done for a quest.
TEST_F(QuestsTest, WhoHasDoneMoreThanIsAskedForIsPaid) {
    PlayerQuestBase quest;
    quest.InitData(1, 1965, QuestState::doing);
    BaseQuest::Begin(
        quest, {.questType = QuestType::use_currency, .questTarget = QuestTarget::money, .targetId = 1, .requireNumber = 50}, kUpdate);
    EXPECT_EQ(quest.QuestState, QuestState::done_not_claim);
    EXPECT_EQ(quest.QuestProgress, 50) << "nobody reads 1965/50";
    quest.BaseQuest->Dispose();
}

TEST_F(QuestsTest, AQuestMayBeReplacedByWhoHearsOfIt) {
    PlayerQuestBase quest{1};
    int told = 0;
    const auto heard = Sub(this, kUpdate, [&](const Message&) {
        if (++told == 1) quest.InitData(2, 0, QuestState::doing);
    });
    BaseQuest::Begin(quest, {QuestType::defeat_enemy, QuestTarget::enemy_campaign, 0, 5}, kUpdate);
    Pub(this, MessageId::enemy_campaign_die);
    Pub(this, MessageId::enemy_campaign_die);
    EXPECT_EQ(quest.QuestId, 2);
    EXPECT_EQ(quest.QuestProgress, 0) << "the old condition has ended";
}

TEST_F(QuestsTest, TheSheetBeginsAnewEachDayAndItsWeekAfterSeven) {
    const auto claimFirst = [&] {
        for (PlayerQuestBase* quest : daily.GetDailyQuests())
            if (quest->QuestState == QuestState::done_not_claim) return daily.ClaimOneQuest(quest->QuestId).IsSuccess();
        return false;
    };
    using enum DailyQuestNewService::Bar;
    EXPECT_TRUE(claimFirst()) << "to have come is enough for one";
    EXPECT_EQ(daily.GetPoints(Day), 1);
    PassDays(1);
    quests.CheckNewDay(), daily.CheckNewWeekRefresh();
    EXPECT_EQ(daily.GetPoints(Day), 0);
    EXPECT_EQ(daily.GetPoints(Week), 1);
    EXPECT_TRUE(claimFirst()) << "the next day asks again";
    PassDays(6);
    quests.CheckNewDay(), daily.CheckNewWeekRefresh();
    EXPECT_EQ(daily.GetPoints(Week), 0);
    EXPECT_EQ(daily.ClaimOneQuest(9999), ResultCode(LogicCode::DAILY_QUEST_NOT_HAVE_DATA));
}

// The player claims a quest's reward by watching an ad. If the ad ends after midnight, he still gets the reward of the day before.
TEST_F(QuestsTest, AnAdOverMidnightPaysItsQuest) {
    game.Start();
    game.Play(3);
    Turns::Clear();
    UIService::CloseAllModals();
    const QuestDataConfig& row = *std::ranges::find_if(
        daily.Table().quests, [this](const QuestDataConfig& r) { return r.IsQuestAd() && daily.GetPlayerQuest(r.id); });
    daily.GetPlayerQuest(row.id)->QuestState = QuestState::done_not_claim;
    const ResourceItem reward = daily.GetRewards(row, true).front();
    const auto has = [&] {
        return PlayerService::Of<MoneyService>().GetMoney(static_cast<MoneyType>(reward.ResourceId)).GetValueInDouble();
    };
    game.Device().clock = TimeService::NextDayMidNight() - Duration::FromSeconds(4);
    UIService::OpenModal(modal_daily_quest);
    game.Play(1);
    std::vector<QuestItemViewUI*> rows;
    game.Find("modal_daily_quest")->GetAllBelow<QuestItemViewUI>(rows, false);
    for (QuestItemViewUI* shown : rows)
        if (shown->_adBtn->Owner().IsActive() && shown->_adBtn->IsInteractable()) shown->_adBtn->Click();
    game.Play(1);
    ASSERT_TRUE(game.IsShown("local_ad"));
    const double before = has();
    game.Play(10);
    EXPECT_EQ(daily.GetPlayerQuest(row.id)->QuestState, QuestState::doing) << "a new day has begun";
    game.Tap("local_ad/_take");
    game.Play(1);
    EXPECT_DOUBLE_EQ(has(), before + reward.ResourceBigNumber.GetValueInDouble());
    EXPECT_EQ(daily.GetPlayerQuest(row.id)->QuestState, QuestState::doing);
}

TEST_F(QuestsTest, TheButtonOfTheSheetShinesWhenSomethingIsReady) {
    Asked().maxCampaignStage = [] { return 999'999; };
    game.Start();
    game.Play(1);
    const auto shines = [this] { return game.IsShown("dailyQuestBtn/_noti"); };
    EXPECT_TRUE(shines()) << "he has come to the theatre";
    for (const PlayerQuestBase* quest : PlayerService::Of<QuestService>().DailyQuestNewService().GetDailyQuests())
        if (quest->QuestState == QuestState::done_not_claim)
            PlayerService::Of<QuestService>().DailyQuestNewService().ClaimOneQuest(quest->QuestId);
    game.Play(0.1);
    EXPECT_FALSE(shines());
    for (int i = 0; i < 200; ++i) Pub(this, MessageId::enemy_campaign_die);
    game.Play(0.1);
    EXPECT_TRUE(shines());
    UIService::OpenModal(modal_daily_quest);
    game.Play(1);
    EXPECT_TRUE(game.IsShown("modal_daily_quest/_content[0]/_rewardUIs[2]")) << "a quest pays a thing of its own and moves both passes";
}

TEST_F(QuestsTest, WhatIsNotDoneYetLeadsToItsPlaceAndBeItTheStage) {
    game.Start();
    UIService::OpenModal(modal_daily_quest);
    game.Play(1);
    std::vector<QuestItemViewUI*> rows;
    game.Find("modal_daily_quest")->GetAllBelow<QuestItemViewUI>(rows, false);
    const auto listed = daily.GetDailyQuests();
    ASSERT_EQ(rows.size(), listed.size());
    QuestItemViewUI* onStage = nullptr;
    for (size_t i = 0; i < rows.size(); ++i) {
        if (listed[i]->QuestState != QuestState::doing) continue;
        EXPECT_TRUE(rows[i]->_directBtn->Owner().IsActive()) << listed[i]->QuestId;
        EXPECT_FALSE(rows[i]->_questButton->Owner().IsActive()) << listed[i]->QuestId;
        if (!QuestOpensPage(*daily.Table().Find(listed[i]->QuestId))) onStage = rows[i];
    }
    ASSERT_TRUE(onStage);
    onStage->_directBtn->Click();
    game.Play(1);
    EXPECT_FALSE(game.IsShown("modal_daily_quest"));
}

TEST_F(QuestsTest, ATapOnARewardSaysWhatItIs) {
    game.Start();
    UIService::OpenModal(modal_daily_quest);
    game.Play(1);
    game.Tap("modal_daily_quest/_content[0]/reward_cell");
    game.Play(1);
    EXPECT_TRUE(game.IsShown("activity_preview_item"));
    EXPECT_EQ(game.TextOf("activity_preview_item/previewDetail"), LocalizeService::GetLocalizedString("preview_money_exp_shard"));
    game.Tap("activity_preview_item/closeBtn");
    game.Play(1);
    EXPECT_FALSE(game.IsShown("activity_preview_item"));
    EXPECT_FALSE(PreviewService::MakePreviewAction({ResourceType::ring, 1, 1})) << "without a story it is no button";
    for (const auto& [kind, id] : {std::pair(ResourceType::gear_weapon, 1), {ResourceType::gear_armor, 1}, {ResourceType::skill, 101},
             {ResourceType::pet, 1}, {ResourceType::hero, 116}}) {
        const Action show = PreviewService::MakePreviewAction({kind, id, 1});
        ASSERT_TRUE(show) << engine::EnumName(kind);
        show();
        game.Play(1);
        EXPECT_EQ(UIService::GetModalCountActive(UiConstant::ModalPreview), 1) << engine::EnumName(kind);
        game.Back();
        game.Play(1);
    }
}

TEST_F(QuestsTest, AChestPaysOnce) {
    const int first = daily.Chests(DailyQuestNewService::Bar::Day).front().questRequire;
    EXPECT_TRUE(daily.ClaimChest(DailyQuestNewService::Bar::Day, first).empty()) << "no points yet";
    std::vector<PlayerQuestBase*> all = daily.GetDailyQuests();
    ASSERT_GE(static_cast<int>(all.size()), first);
    for (int i = 0; i < first; ++i) {
        all[static_cast<size_t>(i)]->QuestState = QuestState::done_not_claim;
        daily.ClaimOneQuest(all[static_cast<size_t>(i)]->QuestId);
    }
    const double before = Gems();
    EXPECT_FALSE(daily.ClaimChest(DailyQuestNewService::Bar::Day, first).empty());
    EXPECT_TRUE(daily.ClaimChest(DailyQuestNewService::Bar::Day, first).empty());
    EXPECT_GT(Gems(), before);
}

// A kill at any moment leaves the reward and the next quest, or neither.
TEST(QuestsOnDisk, RewardAndNextQuestComeTogether) {
    for (const double played : {0.0, 0.5, 3.2, 8.0}) {
        GameTest game;
        game.Start();
        QuestService& quests = PlayerService::Of<QuestService>();
        PlayerService::Of<MoneyService>().AddMoney(MoneyType::gold, BigNumber(UnitType::C, 1));
        int added = 0;
        PlayerService::Of<PlayerStatsService>().OnStatEnhance(EnhanceStatType::ATTACK_1, 9999, 20, added);
        game.Play(5);
        quests.ClaimMainQuest();
        const double paid = PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem).GetValueInDouble();
        game.Play(played);
        game.Kill();
        GameTest next({.saves = game.Saves(), .cloud = game.Game().GetOptions().cloud});
        next.Start();
        const bool isPaid = PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem).GetValueInDouble() >= paid;
        EXPECT_EQ(PlayerService::Of<QuestService>().GetCurrentMainQuestId(), isPaid ? 2 : 1) << "killed after " << played << " s";
    }
}

TEST(QuestsOnDisk, TodaysProgressIsThereTheNextTime) {
    GameTest game;
    game.Start();
    game.Play(5);
    const auto foes = [] {
        for (const PlayerQuestBase* quest : PlayerService::Of<QuestService>().DailyQuestNewService().GetDailyQuests())
            if (quest->BaseQuest->Data().questType == QuestType::defeat_enemy) return quest->QuestProgress;
        return -1;
    };
    const int before = foes();
    Pub(&game, MessageId::enemy_campaign_die);
    ASSERT_EQ(foes(), before + 1);
    game.Close();
    GameTest next({.saves = game.Saves(), .cloud = game.Game().GetOptions().cloud});
    next.Start();
    EXPECT_GE(foes(), before + 1);
}

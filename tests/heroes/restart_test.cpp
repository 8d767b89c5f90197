#include "economy/player_stats_service.h"
#include "foundation/singleton.h"
#include "heroes/hero_service.h"
#include "playerdata/setting_service.h"
#include "support/game_test.h"

// Levels, gold and power are saved in several collections. The game is killed right after these were written.
TEST(Restart, LevelsGoldAndPowerAreTheSame) {
    const FreshFolder folder;
    const GameTest::Options options{.saves = folder / "saves", .cloud = folder / "cloud"};
    const auto look = [] {
        auto& stats = PlayerService::Of<PlayerStatsService>();
        const PlayerHero hero = PlayerService::Of<HeroService>().GetPlayerHero(103);
        return stats.Power.GetValueTextInNormal() + " " + std::to_string(stats.GetEnhanceStatLevel(EnhanceStatType::ATTACK_1)) + " " +
               PlayerService::Of<MoneyService>().GetMoney(MoneyType::gold).GetValueTextInNormal() + " " +
               std::to_string(hero.Level * 1000 + hero.HeroExpOwned) + " " +
               std::to_string(PlayerService::Of<HeroService>().GetHeroUsing()) +
               (PlayerService::Of<HeroService>().IsGetPreviewHeroGift(104) ? " gift taken" : "") +
               (PlayerService::Of<SettingService>().IsEnableBmg() ? "" : " no music");
    };
    std::string before;
    {
        GameTest game(options);
        game.Start();
        auto& money = PlayerService::Of<MoneyService>();
        auto& heroes = PlayerService::Of<HeroService>();
        heroes.OnEarnNewHero(103);
        heroes.OnEquipHero(103);
        money.AddMoney(MoneyType::exp_shard, 10);
        for (int i = 0; i < 7; ++i) heroes.OnEnhanceHero(103);
        money.AddMoney(MoneyType::gold, BigNumber(UnitType::B, 1.234567));
        int levels = 0;
        PlayerService::Of<PlayerStatsService>().OnStatEnhance(EnhanceStatType::ATTACK_1, 1000, 20, levels);
        heroes.GetPreviewHeroGift(104);
        PlayerService::Of<SettingService>().ChangeBmg(false);
        before = look();
        Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
        game.Kill();
    }
    GameTest game(options);
    game.Start();
    EXPECT_EQ(look(), before);
}

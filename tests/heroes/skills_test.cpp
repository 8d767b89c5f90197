// The player's skills: what a cast is worth, and how they get into their sockets.
#include "battle/character/character_behaviour.h"
#include "battle/character/character_bridge.h"
#include "battle/manager_mode_base.h"
#include "economy/effect_service.h"
#include "foundation/questions.h"
#include "heroes/skills/skill_service.h"
#include "shop/packs/shop_service.h"
#include "support/game_test.h"

namespace {

class SkillsAtHome : public testing::Test {
protected:
    SkillsAtHome() {
        Asked().maxCampaignStage = [] { return 999'999; };
    }
    static SkillService& Skills() { return PlayerService::Of<SkillService>(); }
    static std::vector<int> Sockets() {
        std::vector<int> ids;
        for (const auto& [slot, id] : Skills().Sockets().GetSlots()) ids.push_back(id);
        return ids;
    }
    GameTest game;
};

TEST_F(SkillsAtHome, ACastIsAsStrongAsLevelAndBonusesMakeIt) {
    SkillEffectDataMessage first, risen;
    ASSERT_TRUE(Skills().TryGetSkillEffectDataMessage(119, first));
    Skills().OnEarn(119, 100);
    for (int i = 1; i < 11; ++i) Skills().EnhanceOne(119);
    ASSERT_TRUE(Skills().TryGetSkillEffectDataMessage(119, risen));
    EXPECT_NEAR(risen.skillDamage, first.skillDamage * 1.2f, 0.01f * first.skillDamage) << "2 % a level";
    ASSERT_EQ(risen.effects.size(), 1u);
    EXPECT_NEAR(risen.effects[0].effectValue, first.effects[0].effectValue * 1.2f, 0.001f);

    const EffectList relics{{EffectType::all_skills_cooldown_change, 0.9f, CalculationType::add, EffectTarget::hero, -1, 0, 0},
        {EffectType::skill_damage_change, 0.5f, CalculationType::add, EffectTarget::hero, -1, 0, 119}};
    EffectService::SetSource(EffectSource::RELIC, [&]() -> const EffectList& { return relics; });
    Pub(this, MessageId::relic_enhance_success);
    SkillEffectDataMessage better;
    Skills().TryGetSkillEffectDataMessage(119, better);
    EXPECT_NEAR(better.skillCooldown, first.skillCooldown * 0.2f, 0.01f) << "shorter by 80 % at most";
    EXPECT_NEAR(better.skillDamage, risen.skillDamage * 1.5f, 0.01f);
    EXPECT_FALSE(Skills().TryGetSkillEffectDataMessage(999, better));
    EXPECT_EQ(Skills().GetSkillDescription(999), "");
}

TEST_F(SkillsAtHome, WhoListensHearsOfEverySocketThatChanges) {
    for (const int id : {101, 105, 110}) Skills().OnEarn(id, 1);
    Skills().Equip(101, 6);
    std::vector<std::pair<int, int>> told;
    Sub(this, MessageId::skill_equipped,
        [&](const Message& m) { told.emplace_back(m.As<EquipSkillMessage>().slotId, m.As<EquipSkillMessage>().skillId); });
    Skills().QuickEquip();
    EXPECT_EQ(Sockets(), (std::vector{110, 105, 101, -1, -1, -1}));
    EXPECT_EQ(told, (std::vector<std::pair<int, int>>{{1, 110}, {2, 105}, {3, 101}, {6, 101}})) << "the last one is told whom it has lost";
    for (const int slot : {0, 7, -1}) EXPECT_FALSE(Skills().Equip(101, slot).IsSuccess());
}

TEST_F(SkillsAtHome, ANewOneLiesInItsSocketAfterTwoTaps) {
    game.Start();
    game.Tap("menu_skill");
    ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("sheet_skill/enhanceAllBtn"); }, 5));
    game.Play(1);
    game.Tap("sheet_skill/sockets[0]/touch");
    game.Play(0.5);
    EXPECT_NE(game.TextOf("activity_toast_notification"), "") << "he has none yet, and hears where they are";
    Skills().OnEarn(103, 1);
    game.Play(1);
    game.Tap("sheet_skill/_content[2]/quickEquipBtn");
    EXPECT_EQ(Sockets()[0], 103);
    game.Back();
    game.Play(0.5);
    EXPECT_TRUE(game.IsShown("activity_hub_main_menu/skillElements[0]/skillIcon")) << "and in the one under the stage";
    game.Tap("menu_skill");
    game.Play(0.5);
    game.Tap("sheet_skill/sockets[0]/touch");
    ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("modal_skill_detail/removeBtn"); }, 5));
    EXPECT_EQ(game.TextOf("modal_skill_detail/_title"), "Falling Anvil");
    game.Play(1);
    game.Tap("modal_skill_detail/removeBtn");
    EXPECT_EQ(Sockets()[0], -1);
}

// The switch for automatic casting opens later than the skills. Until then skills are cast automatically.
TEST_F(SkillsAtHome, WhoSwitchesThemOffTapsThem) {
    game.Start();
    PlayerService::Of<ShopService>().SetShowFirstPurchase(true);  // so that the offer for the first purchase doesn't open by itself
    game.Play(1);
    EXPECT_TRUE(Skills().GetAutoSkill());
    game.Tap("activity_hub_main_menu/autoSkillBtn");
    EXPECT_FALSE(Skills().GetAutoSkill());
    std::vector<int> casts;
    Sub(this, MessageId::skill_active, [&](const Message& m) { casts.push_back(m.As<int>()); });
    Skills().OnEarn(101, 1);
    Skills().Equip(101, 1);
    game.Play(3);
    EXPECT_TRUE(casts.empty());
    game.Tap("activity_hub_main_menu/skillElements[0]/activeSkillBtn");
    EXPECT_EQ(casts, std::vector{101});
    game.Play(0.2);
    EXPECT_TRUE(game.IsShown("activity_hub_main_menu/skillElements[0]/coolDownActivateImage"));
    EXPECT_FALSE(game.IsShown("activity_hub_main_menu/skillElements[0]/cooldownImage"));
    game.Play(6);
    EXPECT_TRUE(game.IsShown("activity_hub_main_menu/skillElements[0]/cooldownImage"));
}

TEST_F(SkillsAtHome, ATapOnTheWayToTheNextFoeCastsThere) {
    game.Start();
    PlayerService::Of<ShopService>().SetShowFirstPurchase(true);  // so that the offer for the first purchase doesn't open by itself
    game.Play(1);
    Skills().OnChangeAutoSkill(false);
    Skills().OnEarn(103, 1);
    Skills().Equip(103, 1);
    const auto isNearFoe = [] {
        const CharacterBridge* hero = ManagerModeBase::instance->Player.Get();
        return hero && hero->CharacterBehaviour->CheckIfCurrentEnemyInRange();
    };
    ASSERT_TRUE(game.PlayUntil(isNearFoe, 20));
    ASSERT_TRUE(game.PlayUntil([&] { return !isNearFoe(); }, 20));
    game.Tap("activity_hub_main_menu/skillElements[0]/activeSkillBtn");
    EXPECT_TRUE(game.PlayUntil(MessageId::skill_active, 20));
}

}  // namespace

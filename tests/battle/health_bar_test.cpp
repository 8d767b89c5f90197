#include "battle/fight.h"

TEST_F(Fight, AHealthBarShowsWhatAHitTookAndGoesWithItsFighter) {
    CharacterBridge& foe = Stage().AddFoe(EnemyType::e1, {.distance = 12});
    CharacterBridge& other = Stage().AddFoe(EnemyType::e1, {.distance = 14});
    foe.StopAction(), other.StopAction(), Hero().StopAction();
    const auto change = [](CharacterBridge& who, bool heals, double by) {
        who.CharacterStatsBridge->ChangeHealth(heals, BigNumber(UnitType::normal, by), false);
    };
    const UiHealthBar &bar = *foe.Owner().GetBelow<UiHealthBar>(), &otherBar = *other.Owner().GetBelow<UiHealthBar>();
    const float full = bar.health->Scale().x;
    EXPECT_FALSE(bar.container->IsActive());  // a foe that wasn't hit shows no bar

    change(foe, false, 60);
    game.Play(0.1);
    EXPECT_TRUE(bar.container->IsActive());
    EXPECT_FALSE(otherBar.container->IsActive());
    EXPECT_NEAR(bar.health->Scale().x, 0.4f * full, 0.001f);
    EXPECT_GT(bar.fakeHealth->Scale().x, 0.5f * full);  // the second bar, behind the health, shrinks slowly
    change(foe, true, 20);
    EXPECT_NEAR(bar.fakeHealth->Scale().x, 0.6f * full, 0.001f);  // after healing both bars are equally long at once
    game.Play(0.6);
    EXPECT_NEAR(bar.fakeHealth->Scale().x, 0.6f * full, 0.001f);
    change(foe, false, 100);
    game.Play(0.2);
    EXPECT_TRUE(bar.container->IsActive());
    game.Play(0.4);
    EXPECT_FALSE(bar.container->IsActive());
}

TEST_F(Fight, ABossStandsOnHisHealthUnlessAViewShowsIt) {
    const auto shown = [](CharacterBridge& boss) { return boss.Owner().GetBelow<UiHealthBar>()->Owner().ActiveSelf(); };
    CharacterBridge& boss = Stage().AddFoe(EnemyType::e2, {.distance = 12, .isBoss = true});
    CharacterBridge& other = Stage().AddFoe(EnemyType::e2, {.distance = 14, .isBoss = true});
    EXPECT_LT(boss.Owner().GetBelow<UiHealthBar>()->Owner().Position().y, 0);
    Pub(this, MessageId::boss_instance_id, BossInstanceIdMessage{GameplayMode::campaign, other.InstanceId()});
    EXPECT_TRUE(shown(boss));
    EXPECT_FALSE(shown(other));
    other.ReloadData();  // after a respawn no view has said yet that it shows this foe's health
    EXPECT_TRUE(shown(other));
}

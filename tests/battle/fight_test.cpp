// What a player sees of a fight, and that its numbers are right.
#include "battle/character/bullet.h"
#include "battle/character/custom_utilities.h"
#include "battle/fight.h"
#include "battle/hero/player_behaviour.h"
#include "campaign/hud/gold_drop.h"
#include "economy/money_service.h"

namespace {

TEST_F(Fight, EveryKindOfFoeReachesTheHeroHurtsHimAndFolds) {
    for (const auto& member : engine::EnumMembers<EnemyType>()) {
        SCOPED_TRACE(member.name);
        Hero().ReloadData();
        CharacterBridge& foe = Stage().AddFoe(static_cast<EnemyType>(member.value), {.distance = 6, .health = 400, .attack = 5});
        const double full = Health(Hero());
        EXPECT_TRUE(game.PlayUntil([&] { return Health(Hero()) < full; }, 15)) << "does not hurt the hero";
        if (foe.enemyType == EnemyType::e_trait_dungeon) {  // this boss cannot be killed
            Stage().Manager().ClearAllEnemies();
            continue;
        }
        EXPECT_TRUE(game.PlayUntil(MessageId::character_die, 60)) << "is never beaten";
        EXPECT_FALSE(Hero().CharacterStatsBridge->IsDead());
        EXPECT_TRUE(game.PlayUntil([&] { return !foe.Owner().IsActive(); }, 3)) << "lies there for ever";
    }
}

TEST_F(Fight, EveryHeroFightsInHisOwnWay) {
    for (const auto& [hero, row] : Player::HeroConfigData::Load().heroDetailConfigMap) {
        SCOPED_TRACE(hero);
        Stage().SetHero(hero);
        Stage().AddFoe(EnemyType::e1, {.distance = 8, .health = 50});
        EXPECT_TRUE(game.PlayUntil(MessageId::character_die, 30));
        EXPECT_GT(Hero().Position().x, 1) << "he goes to meet them";
    }
}

TEST_F(Fight, ThreeTimesTheHealthTakesThreeTimesTheHits) {
    const auto hits = [&](double health) {
        int count = 0;
        CharacterBridge& foe = Stage().AddFoe(EnemyType::e1, {.distance = 3, .health = health, .attack = 0});
        foe.CharacterDamageBridge->OnTakenDamageAction.Add(&count, [&count](const DamageTransfer&) { ++count; });
        EXPECT_TRUE(game.PlayUntil(MessageId::character_die, 120));
        foe.CharacterDamageBridge->OnTakenDamageAction.Remove(&count);
        return count;
    };
    const double attack = Stat(Hero(), StatType::attack);
    EXPECT_EQ(hits(10 * attack), 10);
    EXPECT_EQ(hits(30 * attack), 30);
}

TEST_F(Fight, EveryBlowOfAHailIsReadBesideTheOthersAndClearOfTheHerosHealth) {
    const engine::Rect seen = Stage().Camera().VisibleArea();
    Hero().StopAction();
    for (const float distance : {1.5f, seen.Right() - Hero().Position().x}) {  // right in front of the hero, and at the edge of the screen
        SCOPED_TRACE(distance);
        CharacterBridge& foe = Stage().AddFoe(EnemyType::e1, {.distance = distance, .attack = 0});
        foe.StopAction();
        for (int blow = 0; blow < 16; ++blow)
            GamePlayHelper::ShowHpTextInGame(foe.TextPosition(), BigNumber(UnitType::normal, 12'345), blow % 4 == 0);
        game.Play(0.16);  // the numbers have moved to their places
        const auto numbers = All<TextHpInGame>();
        EXPECT_EQ(numbers.size(), 16u);
        int large = 0;
        std::vector<engine::Rect> rooms;
        for (TextHpInGame* number : numbers) {
            const Vec2 size = number->healthTxt->Measure() * number->Owner().Scale() / Object::kUnit, at = number->Owner().Position();
            rooms.push_back({at.x - size.x / 2, at.y - size.y / 4, size.x, size.y / 2});  // letters leave room above and below them
            large += size.y > 0.5f;
            EXPECT_GT(rooms.back().x, Hero().Position().x + 0.63f) << "over the hero's health";
            EXPECT_LE(rooms.back().Right(), seen.Right() + 0.001f);
            for (size_t i = 0; i + 1 < rooms.size(); ++i) EXPECT_FALSE(rooms[i].Overlaps(rooms.back())) << i << " and " << rooms.size() - 1;
        }
        EXPECT_EQ(large, 1) << "the one before makes room";
        game.Play(1);
        EXPECT_TRUE(All<TextHpInGame>().empty());
    }
}

TEST_F(Fight, ATripleShotIsThreeStaggeredBulletsWithANumberEach) {
    PlayerService::Of<PlayerStatsService>().CheatStatLevel(EnhanceStatType::TRIPLE_SHOT, 600);
    Hero().ReloadData();
    CharacterBridge& foe = Stage().AddFoe(EnemyType::e1, {.distance = 3, .health = 10'000, .attack = 0});
    ASSERT_TRUE(game.PlayUntil([&] { return !All<Bullet>().empty(); }, 10));
    const auto bullets = All<Bullet>();
    ASSERT_EQ(bullets.size(), 3u);
    EXPECT_NE(bullets[0]->Owner().Position().y, bullets[1]->Owner().Position().y);
    EXPECT_LT(bullets[2]->Owner().Position().x, bullets[1]->Owner().Position().x);
    const double attack = Stat(Hero(), StatType::attack);
    EXPECT_NEAR(foe.CharacterStatsBridge->GetPredictHealth().GetValueInDouble(), 10'000 - 3 * attack, 0.01);
    ASSERT_TRUE(game.PlayUntil([&] { return All<Bullet>().empty(); }, 2));
    EXPECT_EQ(All<TextHpInGame>().size(), 3u);
    EXPECT_NEAR(Health(foe), 10'000 - 3 * attack, 0.01);
}

// Runs a fight and lists each change of health: the tick, the fighter's id and his new health.
std::vector<std::string> FightLog(double speed) {
    GameTest game;
    Arena arena(game.Game());
    std::vector<std::string> log;
    const auto note = [&](const std::string& what) { log.push_back(std::to_string(game.Game().TickNumber()) + " " + what); };
    Sub(&log, MessageId::character_health_change, [&](const Message& m) {
        note(std::to_string(m.As<HealthBarChangeMessage>().InstanceId) + " " + m.As<HealthBarChangeMessage>().CurrentHealthValueValue);
    });
    for (int i = 0; i < 6; ++i) arena.AddFoe(static_cast<EnemyType>(i), {.distance = 4 + static_cast<float>(i), .health = 60, .attack = 2});
    game.Game().SetSpeed(speed);
    for (double t = 0; t < 20 / speed; t += 1 / 60.0) game.Step(1 / 60.0);
    return log;
}

TEST(FightSpeed, TwiceAsFastIsTheSameFight) {
    auto once = FightLog(1), twice = FightLog(2);
    EXPECT_GT(once.size(), 50u);
    const size_t both = std::min(once.size(), twice.size());
    once.resize(both), twice.resize(both);
    EXPECT_EQ(once, twice);
}

TEST_F(Fight, AtSpeedZeroEverythingStandsStill) {
    CharacterBridge& foe = Stage().AddFoe(EnemyType::e1);
    game.Play(1);
    const Vec2 hero = Hero().Position(), enemy = foe.Position();
    game.Game().SetSpeed(0);
    game.Play(2);
    EXPECT_EQ(Hero().Position(), hero);
    EXPECT_EQ(foe.Position(), enemy);
}

// ---------------------------------------------------------------- bullets

class Bullets : public Fight {
protected:
    Bullet& Shoot(CharacterBridge& target) {
        Object* shot = SingleBehaviour::Of<PoolService>().Spawn("bullet_101");
        shot->JumpTo({});
        auto* bullet = shot->Get<Bullet>();
        bullet->Launch(target.HitPosition(), {BigNumber(UnitType::normal, 10), false, &Hero(), &target, {}}, true);
        return *bullet;
    }
    // Adds a foe to shoot at. Neither the foe nor the hero moves or attacks.
    CharacterBridge& Target() {
        CharacterBridge& foe = Stage().AddFoe(EnemyType::e1, {.distance = 9, .health = 100, .attack = 0});
        foe.StopAction();
        Hero().StopAction();
        return foe;
    }
};

TEST_F(Bullets, OneTakenAwayInFlightStrikesOnce) {
    CharacterBridge& foe = Target();
    Bullet& bullet = Shoot(foe);
    game.Play(0.1);
    SingleBehaviour::Of<PoolService>().DeSpawn(&bullet);
    EXPECT_EQ(Health(foe), 90);
    game.Play(2);
    EXPECT_EQ(Health(foe), 90);
}

TEST_F(Bullets, NoneHurtsTheNextLifeOfItsTarget) {
    CharacterBridge& foe = Target();
    Shoot(foe);
    foe.DeSpawnCharacter();
    CharacterBridge& next = Target();
    ASSERT_EQ(&next, &foe) << "the pool gives the same one again";
    game.Play(3);
    EXPECT_EQ(Health(next), 100);
    EXPECT_TRUE(All<Bullet>().empty()) << "it has ended all the same";
}

TEST_F(Bullets, ThoseOfFoesEndWhenTheHeroIsDead) {
    Stage().AddFoe(EnemyType::e8, {.distance = 4, .health = 1e6, .attack = 1e6});
    ASSERT_TRUE(game.PlayUntil(MessageId::hero_die, 20));
    Object* shot = SingleBehaviour::Of<PoolService>().Spawn("bullet_e8");
    shot->JumpTo({5, 1});
    shot->Get<Bullet>()->Launch({0, 1}, {BigNumber::One(), false, &Hero(), &Hero(), {}}, false);
    game.Play(8);  // the foe may shoot once more
    EXPECT_TRUE(All<Bullet>().empty());
}

TEST_F(Bullets, AnArcWithoutAnyWayToGoHasArrived) {
    CharacterBridge& foe = Target();
    Object* shot = SingleBehaviour::Of<PoolService>().Spawn("bullet_e3");
    shot->JumpTo(foe.HitPosition());
    shot->Get<Bullet>()->Launch(foe.HitPosition(), {BigNumber(UnitType::normal, 10), false, &Hero(), &foe, {}}, false);
    game.Play(0.1);
    EXPECT_EQ(Health(foe), 90);
    EXPECT_TRUE(All<Bullet>().empty());
}

// A bullet that is aimed at a place with no fighter has to end there, in whatever direction it flies.
TEST_F(Bullets, OneThatIsAimedAtAPlaceGoesOffThereWithAllItsDamage) {
    CharacterBridge& first = Target();
    CharacterBridge& second = Target();
    for (const Vec2 from : {Vec2{9, 12}, Vec2{0, 5}, Vec2{20, 0}}) {
        const double before = Health(first);
        Bullet* bullet = GamePlayHelper::Shoot(
            "skill_103_bullet", from, first.SeenPosition(), {BigNumber(UnitType::normal, 10), false, &Hero(), nullptr, {}});
        ASSERT_TRUE(bullet);
        ASSERT_TRUE(game.PlayUntil([&] { return !bullet->Owner().IsActive(); }, 3));
        EXPECT_LT((bullet->Owner().Position() - first.SeenPosition()).Length(), 0.3f);
        game.Play(0.1);
        EXPECT_EQ(Health(first), before - 10);
        EXPECT_EQ(Health(second), before - 10);
        game.Play(1);
        EXPECT_EQ(Health(first), before - 10) << "once";
    }
}

TEST_F(Bullets, WhatSkillsHaveLeftIsClearedAwayWithoutHarm) {
    CharacterBridge& foe = Target();
    GamePlayHelper::Shoot("skill_103_bullet", {0, 5}, foe.SeenPosition(), {BigNumber(UnitType::normal, 10), false, &Hero(), nullptr, {}});
    game.Play(0.05);
    Pub(this, MessageId::skill_remove_all_active_object);
    EXPECT_TRUE(All<Bullet>().empty());
    game.Play(2);
    EXPECT_EQ(Health(foe), 100);
}

// ---------------------------------------------------------------- who may hurt whom

TEST_F(Fight, AHitCountsOnlyAgainstWhomItIsMeantFor) {
    CharacterBridge& foe = Stage().AddFoe(EnemyType::e1, {.health = 100});
    CharacterBridge& other = Stage().AddFoe(EnemyType::e2, {.health = 100});
    struct Case {
        const char* what;
        CharacterBridge *source, *target, *hit;  // target: for whom the hit is meant (null: for anybody); hit: whom it reaches
        bool taken;                              // whether the hit does damage
    };
    const Case cases[] = {
        {"the hero strikes any foe", &Hero(), nullptr, &foe, true},
        {"no foe strikes another", &other, nullptr, &foe, false},
        {"the hero does not strike himself", &Hero(), nullptr, &Hero(), false},
        {"it is meant for this one", &Hero(), &foe, &foe, true},
        {"it is meant for another", &Hero(), &other, &foe, false},
    };
    for (const Case& c : cases) {
        const double before = Health(*c.hit);
        EXPECT_EQ(c.hit->CharacterDamageBridge->TakeDamage({BigNumber::One(), false, c.source, c.target, {}}), c.taken) << c.what;
        EXPECT_EQ(Health(*c.hit) < before, c.taken) << c.what;
    }
    foe.SetImmortal(true);
    const double before = Health(foe);
    EXPECT_TRUE(foe.CharacterDamageBridge->TakeDamage({BigNumber::One(), false, &Hero(), &foe, {}}));
    EXPECT_EQ(Health(foe), before);
}

TEST_F(Fight, HealthIsToldInHundredthsAndNeverZeroWhileAlive) {
    CharacterBridge& foe = Stage().AddFoe(EnemyType::e1, {.health = 1000});
    struct Case {
        double damage;
        float percent;
    };
    for (const Case& c : {Case{455, 0.54f}, Case{544, 0.01f}, Case{5, 0}}) {  // health left: 545 (0.545 is rounded to even), 1, 0
        foe.CharacterStatsBridge->ChangeHealth(false, BigNumber(UnitType::normal, c.damage), false);
        EXPECT_FLOAT_EQ(foe.CharacterStatsBridge->GetCurrentHealthPercent(), c.percent) << c.damage;
    }
}

TEST_F(Fight, TheHeroHealsEverySecondAndNotBeyondHisHealth) {
    Hero().StopAction();
    const double full = Health(Hero()), regen = Stat(Hero(), StatType::health_regen);
    Hero().CharacterStatsBridge->ChangeHealth(false, BigNumber(UnitType::normal, regen * 1.5), false);
    game.Play(0.9);
    EXPECT_NEAR(Health(Hero()), full - regen * 1.5, 0.01);
    game.Play(0.2);
    EXPECT_NEAR(Health(Hero()), full - regen * 0.5, 0.01);
    game.Play(2);
    EXPECT_EQ(Health(Hero()), full);
}

TEST_F(Fight, TheNearestFoeIsStruckAndTheDoomedAreLeftAlone) {
    auto* mind = Hero().GetCharacterBehaviour<PlayerBehaviour>();
    CharacterBridge& far = Stage().AddFoe(EnemyType::e1, {.distance = 5});
    CharacterBridge& near = Stage().AddFoe(EnemyType::e1, {.distance = 2});
    CharacterBridge& beside = Stage().AddFoe(EnemyType::e2, {.distance = 2});
    mind->FindEnemy();
    EXPECT_EQ(mind->Enemy.Get(), &beside) << "of two as near the later one";
    for (CharacterBridge* doomed : {&near, &beside})
        doomed->CharacterStatsBridge->ChangePredictHealth(false, BigNumber(UnitType::normal, 1000));
    mind->FindEnemy();
    EXPECT_EQ(mind->Enemy.Get(), &far);
    far.Owner().JumpTo({1001, 0});
    mind->FindEnemy();
    EXPECT_EQ(mind->Enemy.Get(), nullptr) << "too far away";
}

// Shots on their way were expected to kill this foe. If a little health is left to it, fighters have to aim at it again, or the wave never ends.
TEST_F(Fight, AFoeWhoOutlivesWhatWasShotAtHimIsFoughtAgain) {
    CharacterBridge& foe = Stage().AddFoe(EnemyType::e1, {.distance = 2, .health = 1, .attack = 0});
    foe.CharacterStatsBridge->ChangePredictHealth(false, BigNumber(UnitType::normal, 1));
    game.Play(1);
    EXPECT_GT(Hero().Position().x, foe.Position().x) << "the hero has left him alone";
    EXPECT_TRUE(game.PlayUntil(MessageId::character_die, 10));
}

// The first shot after a pause of 1.5 s resets the foe's predicted health to the real one. Otherwise the hero would shoot only every 1.5 s.
TEST_F(Fight, AFoeWhoOutlivesItByFarIsFoughtLikeAnyOther) {
    const auto fight = [this](bool isDoomed) {
        CharacterBridge& foe = Stage().AddFoe(EnemyType::e1, {.distance = 1, .health = 150, .attack = 0});
        if (isDoomed) foe.CharacterStatsBridge->ChangePredictHealth(false, BigNumber(UnitType::normal, 1000));
        const double began = game.Game().ScaledNow();
        EXPECT_TRUE(game.PlayUntil(MessageId::character_die, 60));
        return game.Game().ScaledNow() - began;
    };
    const double usual = fight(false);
    EXPECT_LT(fight(true), usual + 5);
}

TEST_F(Fight, AFoeWhoHasRunPastTheHeroComesBack) {
    Hero().StopAction();
    CharacterBridge& foe = Stage().AddFoe(EnemyType::e1, {.distance = 3, .attack = 0});
    game.Play(0.2);
    foe.Owner().JumpTo({-5, 0});
    ASSERT_TRUE(game.PlayUntil(
        [&] { return foe.CharacterStateController->CurrentState()->CharacterStateType() == CharacterStateType::Attack; }, 10));
    EXPECT_LT(foe.Position().x, Hero().Position().x);
}

// The hero never turns round: a foe behind him must come within his reach, even if he could shoot from farther away.
TEST_F(Fight, AnArcherBehindTheHeroComesUpToHim) {
    Stage().AddFoe(EnemyType::e8, {.distance = -4, .health = 1, .attack = 0});
    EXPECT_TRUE(game.PlayUntil(MessageId::character_die, 15));
}

TEST_F(Fight, BetweenWavesHeWalksTwiceAsFastUntilHeMeetsAFoe) {
    const float normal = Hero().CharacterStateController->MoveSpeed;
    Stage().Manager().PlayerPassStage();
    EXPECT_FLOAT_EQ(Hero().CharacterStateController->MoveSpeed, 2 * normal);
    Stage().AddFoe(EnemyType::e1, {.distance = 12, .attack = 0});
    ASSERT_TRUE(game.PlayUntil([&] { return Hero().GetCharacterBehaviour<PlayerBehaviour>()->InWave; }, 20));
    EXPECT_FLOAT_EQ(Hero().CharacterStateController->MoveSpeed, normal);
}

// The campaign's foes appear up to 1.5 units above or below the hero.
TEST_F(Fight, FoesOfEveryRowStandOnTheRoadAndFindTheHero) {
    for (const float row : {-1.5f, 0.0f, 1.5f}) {
        SCOPED_TRACE(row);
        CharacterBridge& foe = Stage().AddFoe(EnemyType::e1, {.distance = 6, .health = 1e9, .attack = 0.01});
        foe.Owner().JumpTo(foe.Position() + Vec2{0, row});
        foe.ReloadData();
        const double before = Health(Hero());
        EXPECT_TRUE(game.PlayUntil([&] { return Health(Hero()) < before; }, 15));
        EXPECT_LT(std::abs(foe.CharacterSpineBridge->Owner().WorldPosition().y), 0.5f);
        EXPECT_EQ(foe.Owner().order > 0, row < 0) << "nearer ones are in front of the hero";
        EXPECT_NEAR(
            (foe.CharacterSpineBridge->Owner().WorldPosition() - Hero().Position()).Length(), foe.CharacterBehaviour->AttackDistance, 0.1f);
        foe.DeSpawnCharacter();
        Stage().Manager().aliveEnemies.clear();
        Hero().ReloadData();
    }
}

TEST_F(Fight, TheSecondFoeStandsBehindTheFirstAndTakesHisPlaceWhenHeFalls) {
    CharacterBridge& first = Stage().AddFoe(EnemyType::e1, {.distance = 3, .health = 1e9, .attack = 0});
    CharacterBridge& second = Stage().AddFoe(EnemyType::e1, {.distance = 3, .health = 1e9, .attack = 0});
    const auto seen = [](CharacterBridge& foe) { return foe.CharacterSpineBridge->Owner().WorldPosition(); };
    game.Play(3);
    const Vec2 front = seen(first);
    EXPECT_GT(seen(second).x, front.x + 0.3f);
    first.CharacterStatsBridge->ChangeHealth(false, BigNumber(UnitType::normal, 1e10), false);
    game.Play(1);
    EXPECT_NEAR(seen(second).x, front.x, 0.05f);
    EXPECT_NEAR(seen(second).y, front.y, 0.01f);
}

// ---------------------------------------------------------------- states

TEST_F(Fight, FrozenIsStrongerThanEverythingElse) {
    CharacterBridge& foe = Stage().AddFoe(EnemyType::e1, {.distance = 1});
    const auto state = [&] { return foe.CharacterStateController->CurrentState()->CharacterStateType(); };
    ASSERT_TRUE(game.PlayUntil([&] { return state() == CharacterStateType::Attack; }, 5));
    foe.StopAction();
    game.Play(0.1);
    EXPECT_EQ(state(), CharacterStateType::Freeze);
    foe.CharacterStatsBridge->ChangeHealth(false, BigNumber(UnitType::normal, 1e6), false);
    game.Play(0.1);
    EXPECT_EQ(state(), CharacterStateType::Freeze) << "even dying waits";
    foe.CharacterStateController->characterActions.freeze.value = false;
    game.Play(0.1);
    EXPECT_EQ(state(), CharacterStateType::Die);
}

TEST_F(Fight, AFoeStrikesNoOftenerThanItsAttackSpeedAllows) {
    Hero().StopAction();
    int hits = 0;
    Hero().CharacterDamageBridge->OnTakenDamageAction.Add(&hits, [&](const DamageTransfer&) { ++hits; });
    Stage().AddFoe(EnemyType::e_trait_dungeon, {.distance = 1, .attack = 0.01});  // strikes every 2 s
    game.Play(20);
    EXPECT_GE(hits, 6);
    EXPECT_LE(hits, 10);
    Hero().CharacterDamageBridge->OnTakenDamageAction.Remove(&hits);
}

TEST_F(Fight, AllFightersGoHomeWhenTold) {
    for (int i = 0; i < 5; ++i) Stage().AddFoe(EnemyType::e1);
    Pub(this, MessageId::de_spawn_all_character);
    EXPECT_TRUE(All<CharacterBridge>().empty());
}

TEST_F(Fight, NothingPilesUp) {
    const auto live = [&] { return All<engine::Component>().size(); };
    const auto wave = [&] {
        for (int i = 0; i < 4; ++i)
            Stage().AddFoe(static_cast<EnemyType>(i), {.distance = 4 + static_cast<float>(i), .health = 40, .attack = 0.1});
        EXPECT_TRUE(game.PlayUntil([&] { return Stage().Manager().aliveEnemies.empty(); }, 60));
        game.Play(3);
    };
    const auto all = [&] {
        std::vector<engine::Component*> found;
        game.Game().World().GetAllBelow(found);
        return found.size();
    };
    wave(), wave();
    const size_t before = live(), kept = all();
    for (int i = 0; i < 30; ++i) wave();
    EXPECT_EQ(live(), before);
    EXPECT_LE(all(), kept + kept / 10);  // pools may still grow a little, when more bullets fly at once than ever before
}

TEST_F(Fight, FeetKeepUpWithTheWay) {
    const auto pace = [this] { return Hero().CharacterSpineBridge->View()->Player().TimeScale(); };
    game.Play(0.5);
    EXPECT_FLOAT_EQ(pace(), 1);
    Stage().Manager().PlayerPassStage();
    game.Play(0.1);
    EXPECT_FLOAT_EQ(pace(), 2);
    Stage().AddFoe(EnemyType::e1, {.distance = 1});
    game.Play(0.5);
    EXPECT_FLOAT_EQ(pace(), 1) << "his blows are as fast as ever";
}

TEST_F(Fight, ACoinIsWorthItsGoldOnceWhereverItLands) {
    const auto gold = [] { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::gold).GetValueInDouble(); };
    const double before = gold();
    std::vector<GoldDropFly*> coins;
    for (int i = 0; i < 3; ++i) {
        coins.push_back(Object::Make("coin", &game.Game().Interface())->Add<GoldDropFly>());
        coins.back()->InitData(BigNumber(UnitType::normal, 10), {10, 10}, {100, 100});
    }
    game.Play(2);
    EXPECT_EQ(gold(), before + 30);
    coins[0]->InitData(BigNumber(UnitType::normal, 5), {10, 10}, {100, 100});
    game.Play(0.2);
    for (int i = 0; i < 2; ++i) Pub(this, MessageId::on_enter_game_mode, GameplayMode::mine);
    game.Play(2);
    EXPECT_EQ(gold(), before + 35);
    EXPECT_FALSE(coins[0]->Owner().IsActive());
}

TEST(CustomUtilities, ContactAlongTheWay) {
    EXPECT_TRUE(CustomUtilities::IsContactedByX(5, 4, 1, 0));
    EXPECT_TRUE(CustomUtilities::IsContactedByX(3, 4, -1, 0));
    EXPECT_FALSE(CustomUtilities::IsContactedByX(3, 4, 1, 0.5f));
    EXPECT_TRUE(CustomUtilities::IsContactedByX(3, 4, 0, 1));
}

}  // namespace

// A dying foe is thrown away from the hero. The next one that the pool gives out has to stand upright in its own place.
TEST_F(Fight, AFoeIsThrownOffHisFeetAndTheNextOneStandsUpright) {
    const auto fell = [this](CharacterBridge& foe) {
        const Object& figure = foe.CharacterSpineBridge->Owner();
        foe.CharacterStatsBridge->ChangeHealth(false, BigNumber(UnitType::normal, 1000), false);
        game.Play(0.2);
        EXPECT_GT(figure.Position().y, 0.2f);
        EXPECT_LT(figure.Rotation(), -5);
        game.Play(0.25);
        EXPECT_GT(figure.Position().x, 0.5f);
        EXPECT_NEAR(figure.Position().y, 0, 0.001f);
    };
    CharacterBridge& foe = Stage().AddFoe(EnemyType::e1, {.distance = 12});
    fell(foe);
    game.Play(2);
    EXPECT_FALSE(foe.Owner().IsActive());
    CharacterBridge& next = Stage().AddFoe(EnemyType::e1, {.distance = 12});
    ASSERT_EQ(&next, &foe);
    EXPECT_EQ(next.CharacterSpineBridge->Owner().Position(), Vec2());
    EXPECT_EQ(next.CharacterSpineBridge->Owner().Rotation(), 0);
    EXPECT_EQ(next.stand->Child("shadow")->alpha, 1);
    EXPECT_EQ(next.stand->Child("healthBar")->alpha, 1);
    fell(next);
}

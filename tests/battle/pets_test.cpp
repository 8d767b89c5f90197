// Pets beside the hero: whom they shoot, how often and how hard, where they stand, and when they are taken off the stage.
#include "battle/character/character_effect_bridge.h"
#include "battle/fight.h"
#include "battle/pets/pet_manager.h"
#include "economy/money_service.h"

namespace {

class Pets : public Fight {
protected:
    PetService& Service() { return PlayerService::Of<PetService>(); }
    std::vector<CharacterBridge*> PetsOnStage() {
        std::vector<CharacterBridge*> pets = All<CharacterBridge>();
        std::erase_if(pets, [](const CharacterBridge* who) { return who->characterType != CharacterType::Pet; });
        return pets;
    }
    CharacterBridge& BringPet(int petId) {
        Stage();
        Arena::BringPets({petId});
        return *PetsOnStage().back();
    }
    // Adds a foe that stands still and doesn't die, and notes the damage of each hit by a pet.
    CharacterBridge& AddTarget(float distance = 2) {
        CharacterBridge& foe = Stage().AddFoe(EnemyType::e1, {.distance = distance, .health = 1e9, .attack = 0});
        foe.StopAction();
        foe.CharacterDamageBridge->OnTakenDamageAction.Remove(this);
        foe.CharacterDamageBridge->OnTakenDamageAction.Add(this, [this](const DamageTransfer& hit) {
            if (hit.sourceDamage.GetEvenIfLifeIsOver()->characterType == CharacterType::Pet)
                hits.push_back(hit.damageStat.GetValueInDouble());
        });
        return foe;
    }
    size_t HitsWithin(double seconds) {
        hits.clear();
        game.Play(seconds);
        return hits.size();
    }
    std::vector<double> hits;  // the damage of each hit by a pet
};

TEST_F(Pets, EveryPetShootsInTheSameRhythm) {
    for (const int id : Service().Ladder().GetAll()) {
        BringPet(id);
        Hero().StopAction();
        AddTarget();
        EXPECT_NEAR(static_cast<double>(HitsWithin(23)), 23 / 1.15, 1.5) << "pet " << id;
        Service().UnEquip(id);
        Stage().Manager().ClearAllEnemies();
    }
}

TEST_F(Pets, ReachAsFarAsTheHeroWhoeverHeIs) {
    BringPet(1);
    Hero().StopAction();
    const float reach = Hero().CharacterBehaviour->AttackDistance;
    AddTarget(reach + 0.3f);
    EXPECT_EQ(HitsWithin(5), 0u);
    Stage().SetHero(104);
    Hero().StopAction();
    Hero().Owner().JumpTo({1, 0});
    EXPECT_GT(HitsWithin(5), 0u) << "the new hero stands nearer";
}

TEST_F(Pets, StopWhenTheHeroFallsAndGoOnWithHisNextLife) {
    BringPet(1);
    AddTarget();
    EXPECT_GT(HitsWithin(4), 0u);
    Hero().CharacterStatsBridge->ChangeHealth(false, BigNumber(UnitType::Z, 1), false);
    game.Play(1);  // until the bullets in the air have hit
    EXPECT_EQ(HitsWithin(4), 0u);
    Hero().ReloadData();
    EXPECT_GT(HitsWithin(4), 0u);
}

TEST_F(Pets, GoAlongAndAreCarriedWhereverHeIsPut) {
    CharacterBridge& pet = BringPet(1);
    game.Play(0.1);
    const Vec2 place = pet.Position() - Hero().Position();
    game.Play(2);
    EXPECT_GT(Hero().Position().x, 2);
    EXPECT_LT((pet.Position() - Hero().Position() - place).Length(), 0.1f);
    EXPECT_TRUE(pet.CharacterSpineBridge->IsPlayingAnimation("run", CharacterConstant::ANIM_TRACK_INDEX));
    Hero().Owner().JumpTo({-50, 0});
    game.Play(0.04);
    EXPECT_LT((pet.Position() - Hero().Position() - place).Length(), 0.2f);
}

TEST_F(Pets, TheStageFollowsTheSockets) {
    const auto ids = [this] {
        std::vector<int> who;
        for (const CharacterBridge* pet : PetsOnStage()) who.push_back(pet->petId);
        std::ranges::sort(who);
        return who;
    };
    Stage();
    Arena::BringPets({1, 2});
    EXPECT_EQ(ids(), (std::vector{1, 2}));
    Service().OnEarn(9, 1);
    Service().Equip(9, 1);
    EXPECT_EQ(ids(), (std::vector{2, 9})) << "replaced";
    const CharacterBridge* stays = PetsOnStage().front();
    Service().UnEquip(9);
    EXPECT_EQ(ids(), std::vector{2});
    Service().QuickEquip();
    EXPECT_EQ(ids(), (std::vector{1, 2, 9}));
    EXPECT_EQ(std::ranges::count(PetsOnStage(), stays), 1);
}

TEST_F(Pets, AnotherCopyOfThePlayerBringsItsOwn) {
    BringPet(1);
    PlayerSaveLoadService::Slot<PlayerPetCollection>("player_pets").SaveData(std::make_shared<PlayerPetCollection>());
    Pub(this, MessageId::select_snapshot_finish, true);
    ASSERT_FALSE(Service().IsHavePetEquipped());
    EXPECT_TRUE(PetsOnStage().empty());
}

// A pet that was returned to the pool twice would be given out twice, and two owners would move it.
TEST_F(Pets, WhoTheModeHasTakenBackIsNobodysAnyMore) {
    CharacterBridge& first = BringPet(1);
    Pub(this, MessageId::de_spawn_all_character);
    EXPECT_TRUE(PetsOnStage().empty());
    CharacterBridge* elsewhere = GamePlayHelper::SpawnPet({40, 0}, 1);
    ASSERT_EQ(elsewhere, &first);
    Service().UnEquip(1);
    EXPECT_TRUE(elsewhere->Owner().IsActive());
    game.Play(0.1);
    EXPECT_EQ(elsewhere->Position(), Vec2(40, 0));
}

TEST_F(Pets, PutAwayInItsPauseComesBackReady) {
    BringPet(1);
    Hero().StopAction();
    AddTarget();
    ASSERT_TRUE(game.PlayUntil([&] { return !hits.empty(); }, 5));
    Service().UnEquip(1);
    Service().TryQuickEquip(1);
    EXPECT_EQ(HitsWithin(0.6), 1u);
}

TEST_F(Pets, StrikeHarderWithTheNextShotWhateverMadeThemStronger) {
    CharacterBridge& pet = BringPet(1);
    double attack = Stat(pet, StatType::attack);
    const auto expectMore = [&](const char* what) {
        const double now = Stat(pet, StatType::attack);
        EXPECT_GT(now, attack * 1.001) << what;
        attack = now;
    };
    EXPECT_NEAR(attack, 0.382 * Stat(Hero(), StatType::attack), 0.01 * attack);
    int added = 0;
    PlayerService::Of<MoneyService>().SetMoney(MoneyType::gold, BigNumber(UnitType::A, 100));
    PlayerService::Of<PlayerStatsService>().OnStatEnhance(EnhanceStatType::ATTACK_1, 1000, 5, added);
    expectMore("gold");
    SetBonuses({LastingStatBonus(StatType::critical_chance, -1), LastingStatBonus(StatType::attack, 0.5f)});
    expectMore("a bonus of the hero's");
    Service().OnEarn(1, 5);
    Service().EnhanceOne(1);
    expectMore("its own level");
}

TEST_F(Pets, ARallySpursOnWhoIsThereAndLeavesNothing) {
    CharacterBridge& pet = BringPet(1);
    const double attack = Stat(pet, StatType::attack);
    const auto rally = [](float value) {
        return EffectData{EffectType::pet_stat_change, value, CalculationType::multiply_add, EffectTarget::self, 100, 0,
            static_cast<int>(StatType::attack)};
    };
    CharacterEffectBridge& effects = *Hero().CharacterEffectBridge;
    effects.ActiveEffect(rally(1), {EffectGiver::HeroSkill, 116});
    EXPECT_NEAR(Stat(pet, StatType::attack), 2 * attack, 0.01 * attack);
    Pub(this, MessageId::pet_stat_change);
    EXPECT_NEAR(Stat(pet, StatType::attack), 2 * attack, 0.01 * attack) << "goes on when the stats are read anew";

    Service().UnEquip(1);
    CharacterBridge& late = BringPet(1);
    EXPECT_NEAR(Stat(late, StatType::attack), attack, 0.01 * attack) << "a new life";
    effects.ActiveEffect(rally(0.5f), {EffectGiver::Relic, 1});
    effects.RemoveEffect(EffectType::pet_stat_change, {EffectGiver::HeroSkill, 116});
    EXPECT_NEAR(Stat(late, StatType::attack), 1.5 * attack, 0.01 * attack) << "it gives back only what it was given";
    effects.RemoveAllEffect();
    EXPECT_NEAR(Stat(late, StatType::attack), attack, 0.01 * attack);
}

TEST_F(Pets, WithoutAnyAttackSpeedNobodyShoots) {
    BringPet(1);
    Hero().StopAction();
    AddTarget();
    const EffectData tired{EffectType::pet_stat_change, 1, CalculationType::multiply_sub, EffectTarget::self, 100, 0,
        static_cast<int>(StatType::attack_speed)};
    Hero().CharacterEffectBridge->ActiveEffect(tired, {EffectGiver::Run, 1});
    game.Play(1);
    EXPECT_EQ(HitsWithin(4), 0u);
}

}  // namespace

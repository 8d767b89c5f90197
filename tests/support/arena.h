#pragma once
// A stage to try fights on: a hero and the foes that the test adds. No mode runs there that would send waves or end the fight.
//
//   Arena arena(game.Game(), {.hero = 103, .background = "bg4"});
//   CharacterBridge& foe = arena.AddFoe(EnemyType::e3, {.distance = 3, .health = 100});
#include "battle/enemy/enemy_bridges.h"
#include "battle/game_play_helper.h"
#include "battle/manager_mode_base.h"
#include "engine/camera.h"
#include "engine/templates.h"
#include "foundation/questions.h"
#include "heroes/pets/pet_service.h"

class Arena {
public:
    struct Options {
        int hero = 101;
        std::string background = "bg1";
    };
    explicit Arena(engine::Game& game) : Arena(game, Options{}) {}
    Arena(engine::Game& game, const Options& options) {
        game.MakeCurrent();
        Object* stage = game.GetTemplates().Make("battle_stage", &game.World());
        stage->Find("background")->Get<BackgroundLoop>()->LoadBackground(options.background);
        _camera = stage->Find("camera")->Get<engine::Camera>();
        _manager = Object::Make("arena", &game.World())->Add<ManagerModeBase>();
        SetHero(options.hero);
    }

    // Gives the player these pets and puts them into his sockets, in this order. All sockets are open from then on.
    static void BringPets(const std::vector<int>& pets) {
        Asked().maxCampaignStage = [] { return 999'999; };
        auto& service = PlayerService::Of<PetService>();
        for (const int pet : pets) {
            service.OnEarn(pet, 1);
            service.TryQuickEquip(pet);
        }
    }

    ManagerModeBase& Manager() { return *_manager; }
    CharacterBridge& Hero() { return *_manager->Player; }
    engine::Camera& Camera() { return *_camera; }

    void SetHero(int heroId) {
        if (_manager->Player) _manager->Player->DeSpawnCharacter();
        _manager->SpawnHero(heroId);
    }

    struct Foe {
        float distance = 4;  // from the hero, in units of the world
        double health = 100, attack = 1;
        bool isBoss = false;
    };
    CharacterBridge& AddFoe(EnemyType kind) { return AddFoe(kind, Foe{}); }
    CharacterBridge& AddFoe(EnemyType kind, const Foe& foe) {
        const auto number = [](double value) { return BigNumber(UnitType::normal, value); };
        return *_manager->SpawnFoe({kind, number(foe.health), number(foe.attack), foe.isBoss}, Hero().Position() + Vec2{foe.distance, 0});
    }

private:
    Ref<engine::Camera> _camera;
    Ref<ManagerModeBase> _manager;
};

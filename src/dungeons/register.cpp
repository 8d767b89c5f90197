#include "dungeons/register.h"

#include "dungeons/dungeon_modals.h"
#include "dungeons/dungeon_plans.h"
#include "dungeons/manager_mode_dungeon.h"
#include "dungeons/screen_dungeon.h"
#include "dungeons/sheet_dungeon_select_ui.h"
#include "dungeons/strongman.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/questions.h"

void RegisterDungeons(engine::Game& game) {
    game.GetTemplates().Register<ManagerModeDungeon, EnemyBehaviourDungeonTrait, EnemyDamageBridgeDungeonTrait, ScreenDungeon, SheetDungeonSelectUI, DungeonSelectElement,
                                 ModalDungeonLevelSelect, ModalDungeonTraitLevelSelect, ModalDungeonClearReward>();
    PlayerService::Register<DungeonService>(7);
    MakeDungeonPlans();
    Asked().traitDungeonLevel = [] { return PlayerService::Of<DungeonService>().GetCurrentDungeonLevel(GameplayMode::trait_dungeon); };

    auto& tables = Singleton::Of<LoadResourceService>();
    tables.AddPreload<Gameplay::Dungeon::DungeonGoldConfigData>();
    tables.AddPreload<Gameplay::Dungeon::DungeonGemConfigData>();
    tables.AddPreload<Gameplay::Dungeon::DungeonRelicConfigData>();
    tables.AddPreload<Gameplay::Dungeon::DungeonTraitConfigData>();
}

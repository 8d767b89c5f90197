#include "dungeons/register.h"

#include "battle/gameplay_mode_controller.h"
#include "dungeons/dungeon_modals.h"
#include "dungeons/dungeon_plans.h"
#include "dungeons/manager_mode_dungeon.h"
#include "dungeons/ring_entrance.h"
#include "dungeons/screen_dungeon.h"
#include "dungeons/sheet_dungeon_select_ui.h"
#include "dungeons/strongman.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "uikit/notification_service.h"
#include "uikit/turns.h"

extern const ModalType modal_pop_up_confirm;

// Asks whether an unfinished climb shall go on. Only the "no" button gives the climb up; if the question is closed otherwise, it comes again.
static engine::Task<> OfferToResumeRingTowerClimb() {
    auto& service = PlayerService::Of<DungeonService>();
    const ManagerModeBase* stage = ManagerModeBase::instance;
    if (!service.IsInRingDungeonNotFinish() || (stage && stage->gameplayMode == GameplayMode::ring_dungeon)) co_return;
    ModalConfirmData question{.title = Localized("notice"),
        .content = Localized("continue_ring_dungeon"),
        .textYes = Localized("confirm"),
        .textNo = Localized("no"),
        .callsNoOnlyByButton = true};
    question.onYesClick = [] { Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::ring_dungeon); };
    question.onNoClick = [] { PlayerService::Of<DungeonService>().OnGetOutOfRingDungeon(); };
    co_await Turns::Open(modal_pop_up_confirm, {question});
}

void RegisterDungeons(engine::Game& game) {
    game.GetTemplates()
        .Register<ManagerModeDungeon, EnemyBehaviourDungeonTrait, EnemyDamageBridgeDungeonTrait, ScreenDungeon, FightPrizeUI,
            SheetDungeonSelectUI, DungeonSelectElement, ModalDungeonLevelSelect, ModalDungeonTraitLevelSelect, ModalDungeonClearReward,
            ModalNotEnoughDungeonKey, ManagerModeDungeonRing, ScreenDungeonRing, DungeonRingProcessUI, DungeonRingCardElement,
            RingEffectLines, ModalDungeonRingCreating, ModalDungeonRingLevelSelect, ModalDungeonRingSelectHero, DungeonRingHeroSelectItemUI,
            DungeonRingSelectHeroSlotUI, DungeonRingBuffInfoUI>();
    PlayerService::Register<DungeonService>(7);
    RegisterDungeonPlans();
    Turns::AddDailyStep(ViewQueueTurn::Question, &OfferToResumeRingTowerClimb);
    Turns::AllowOnlyLessonsWhile([] { return Singleton::Of<GameplayModeController>().IsFightingForPrize(); });
    Singleton::Of<NotificationService>().SetTest(
        NotificationType::dungeon, [] { return PlayerService::Of<DungeonService>().GetDungeonNotification(); });
    Asked().dungeonLevel = [](int mode) {
        return PlayerService::Of<DungeonService>().GetCurrentDungeonLevel(static_cast<GameplayMode>(mode));
    };
    Asked().traitDungeonLevel = [] { return PlayerService::Of<DungeonService>().GetCurrentDungeonLevel(GameplayMode::trait_dungeon); };

    auto& tables = Singleton::Of<LoadResourceService>();
    tables.AddTableToPreload<Gameplay::Dungeon::DungeonGoldConfigData>();
    tables.AddTableToPreload<Gameplay::Dungeon::DungeonGemConfigData>();
    tables.AddTableToPreload<Gameplay::Dungeon::DungeonRelicConfigData>();
    tables.AddTableToPreload<Gameplay::Dungeon::DungeonTraitConfigData>();
    tables.AddTableToPreload<Gameplay::Dungeon::DungeonRingConfigData>();
}

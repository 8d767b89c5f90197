#include "events/giant/league_views.h"
#include "events/modal_events.h"
#include "foundation/questions.h"
#include "lessons/lesson_kinds.h"
#include "sidemodes/land/land_modals.h"
#include "sidemodes/land/screen_world_land.h"
#include "sidemodes/mine/modal_mine.h"
#include "sidemodes/tower/modal_mini_game.h"

extern const ModalType modal_event_angry_giant_shop, modal_land_detail, modal_mini_game;

namespace {

template <const ModalType& modal>
bool IsMessageAboutModal(const Message& message, int) {
    return message.As<ModalType>() == modal;
}

// Explains the mine with two dialogs, while the hand points at what each is about.
class TutorialMineInstructionUpdater final : public DialogUpdater {
    bool _claimCrystalTutorial = false, _useCrystalTutorial = false, _isDialogOpen = false;  // the first two: whether these steps are done
    bool TriggerCondition() override {  // points at a button of the mine's page, if that is open
        auto* mine = FindVisible<ModalMine>();
        if (!mine || IsComplete()) return false;
        const bool isFirst = !_claimCrystalTutorial;
        isFirst ? mine->ShowTutorialClaim() : mine->ShowTutorialUseCrystal();
        if (std::exchange(_isDialogOpen, true)) return true;
        ShowDialog(isFirst ? "tutorial_mine_play_dialog" : "tutorial_mine_shop_dialog",
            isFirst ? BoardPosition::middle : BoardPosition::top, [this, isFirst] {
                _isDialogOpen = false;
                (isFirst ? _claimCrystalTutorial : _useCrystalTutorial) = true;
                if (_useCrystalTutorial) UpdateProgress(1);
            });
        return true;
    }
    void TriggerAfterFinish() override {
        if (auto* mine = FindVisible<ModalMine>()) mine->HideTutorialHand();
    }
};

// Points at the giant's shop, and says in a dialog that candy is spent there.
class TutorialAngryGiantEnterShop final : public DialogUpdater {
    bool _isDialogShown = false;
    void RegisterEvents() override {
        Listen(TutorialMessageId::tutorial_modal_opened, [this](const Message& m) {
            if (m.As<ModalType>() == modal_event_angry_giant_shop) UpdateProgress(1);
        });
    }
    bool IsPossible() override { return EventService::IsEventOpen(EventType::event_angry_giant); }
    bool TriggerCondition() override {  // points at the shop, if the league's page is open
        auto* league = FindVisible<ModalEventAngryGiantMain>();
        if (!league || IsComplete()) return false;
        league->ShowTutorialHandShop();
        ShowDialogOnce(_isDialogShown, "tutorial_angry_giant_shop_dialog", BoardPosition::bottom);
        return true;
    }
    void TriggerAfterFinish() override {
        if (auto* league = FindVisible<ModalEventAngryGiantMain>()) league->HideTutorialHand();
    }
};

// Leads the player from the map to the first land's page, and there to sending a hero to that land.
class TutorialWorldLandEquipHeroUpdater final : public DialogUpdater {
    bool _showedSendHeroToLandDialog = false, _showedSelectHeroDialog = false;
    void RegisterEvents() override {
        Listen(MessageId::hero_binding_change_select, [](const Message&) { PlayerService::Of<TutorialService>().UpdateHandSoon(); });
        Listen(TutorialMessageId::world_land_binding_hero_done, [this](const Message&) {
            UpdateProgress(1);
            UIService::CloseAllModals();
        });
    }
    void TriggerAfterInitData() override {
        const PlayerLand* land = PlayerService::Of<WorldLandService>().GetPlayerLand(WorldLandConstant::LAND_ID_UNLOCK_DEFAULT);
        if (land && land->HasHero()) UpdateProgress(1);
    }
    bool TriggerCondition() override {  // points at what to tap next; false if there is nothing to point at
        auto* map = FindVisible<ScreenWorldLand>();
        if (!map || IsComplete()) return false;
        if (auto* heroes = FindVisible<ModalHeroSelect>()) {
            ShowDialogOnce(_showedSelectHeroDialog, "tutorial_world_select_hero_to_land_dialog", BoardPosition::top);
            heroes->IsSelectingValidHero() ? heroes->ShowTutorialConfirmHero() : heroes->ShowTutorialSelectHero();
            return true;
        }
        if (auto* land = FindVisible<ModalLandDetail>()) {
            land->ShowTutorial();
            return true;
        }
        if (IsAnyModalOpen()) {
            map->HideTutorial();
            return false;
        }
        map->ShowTutorialFirstLand();
        ShowDialogOnce(_showedSendHeroToLandDialog, "tutorial_world_send_hero_to_land_dialog", BoardPosition::bottom, [] {
            if (FindVisible<ScreenWorldLand>() && !IsAnyModalOpen())
                UIService::OpenModal(modal_land_detail, {WorldLandConstant::LAND_ID_UNLOCK_DEFAULT},
                    {.playAnimation = false, .closeWhenClickOnBackDrop = true, .backDropAlpha = 0.0f});
        });
        return true;
    }
    void TriggerAfterFinish() override {
        HideMapHand();
        if (auto* heroes = FindVisible<ModalHeroSelect>()) heroes->HideTutorial();
        if (auto* land = FindVisible<ModalLandDetail>()) land->HideTutorial();
    }
};

// Points at the world's experience, while a dialog says what soul is good for, then at the button that claims the soul of all lands.
class TutorialWorldLandReceiveAllUpdater final : public DialogUpdater {
    bool _showedReceiveExpDialog = false, _isDialogRead = false;
    void RegisterEvents() override {
        Listen(MessageId::all_land_idle_reward_claimed, [this](const Message&) { UpdateProgress(1); });
    }
    bool IsPossible() override { return PlayerService::Of<WorldLandService>().GetAllIdleSoul().IsGreaterThanZero(); }
    bool TriggerCondition() override {  // points at what the dialog speaks of, if the map is open
        auto* map = FindVisible<ScreenWorldLand>();
        if (!map || IsComplete()) return false;
        if (IsAnyModalOpen()) {
            map->HideTutorial();
            return false;
        }
        (_isDialogRead ? map->ShowTutorialReceiveAll() : map->ShowTutorialWorldExp()).Forget();
        ShowDialogOnce(_showedReceiveExpDialog, "tutorial_world_receive_soul_gain_exp_dialog", BoardPosition::middle,
            [this] { _isDialogRead = true; });
        return true;
    }
    void TriggerAfterFinish() override { HideMapHand(); }
};

}  // namespace

void AddSideModeAndEventKinds(LessonKinds& kinds) {
    using T = TutorialType;
    using L = TutorialMessageId;
    kinds[T::show_torch_tutorial] = {
        .reached = [](int) -> std::optional<int> { return FindVisible<ModalMiniGame>() || Asked().clearedTowerCells() > 0; },
        .countedMessages = {{L::tutorial_modal_opened,
            IsMessageAboutModal<modal_mini_game>}}};  // without a pointing hand: the tower's page explains itself
    kinds[T::mine_instruction] = MakeDialogKind<TutorialMineInstructionUpdater>();
    kinds[T::angry_giant_enter_battle] = {
        .reached = [](int) -> std::optional<int> { return PlayerService::Of<EventAngryGiantService>().GetPlayerTrophy() > 0; },
        .countedMessages = {{L::event_angry_giant_battle_entered}},
        .isPossible =
            [](int) {
                auto& league = PlayerService::Of<EventAngryGiantService>();
                return league.IsOpen() && (league.CountKeys() > 0 || league.CanWatchAdToGetKey());
            },
        .point =
            [](TutorialUpdater&, int) {
                auto* league = FindVisible<ModalEventAngryGiantMain>();
                return league && (league->ShowTutorialHandBattle(), true);
            },
        .hide =
            [](int) {
                if (auto* league = FindVisible<ModalEventAngryGiantMain>()) league->HideTutorialHand();
            },
    };
    kinds[T::angry_giant_enter_shop] = MakeDialogKind<TutorialAngryGiantEnterShop>();
    kinds[T::world_land_equip_hero] = MakeDialogKind<TutorialWorldLandEquipHeroUpdater>();
    kinds[T::world_land_receive_all] = MakeDialogKind<TutorialWorldLandReceiveAllUpdater>();
    kinds[T::open_event] = {.point =
                                [](TutorialUpdater&, int event) {
                                    auto* board = FindVisible<ModalEvents>();
                                    return board && (board->ShowTutorialHand(static_cast<EventType>(event)), true);
                                },
        .hide =
            [](int) {
                if (auto* board = FindVisible<ModalEvents>()) board->HideTutorialHand();
            }};
}

#include "economy/money_service.h"
#include "growth/boosters/booster_views.h"
#include "growth/relics/artifact_views.h"
#include "growth/relics/relic_views.h"
#include "growth/talents/modal_alchemy_ui.h"
#include "growth/traits/trait_service.h"
#include "growth/traits/trait_views.h"
#include "growth/zodiac/zodiac_views.h"
#include "lessons/lesson_kinds.h"
#include "sidemodes/land/screen_world_land.h"

extern const ModalType modal_zodiac_star;

namespace {

// The goal of a lesson: to begin the research of any talent in the laboratory.
class TutorialResearchLearnBuff final : public DialogUpdater {
    bool _showDialog = false;  // whether the dialog was shown
    void RegisterEvents() override {
        Listen(MessageId::research_buff_start_learn, [this](const Message&) { UpdateProgress(1); });
    }
    void TriggerAfterInitData() override {  // complete at once if the player has already begun some research
        auto& bench = PlayerService::Of<AlchemyService>();
        if (bench.GetTotalLevel() > 0 || bench.IsBusy()) UpdateProgress(1);
    }
    bool TriggerCondition() override {  // points at what to tap, if the laboratory's page is open
        auto* bench = FindVisible<ModalAlchemyUI>();
        return bench && !IsComplete() && (bench->ShowTutorialHand().Forget(), true);
    }
    void TriggerAfterFinish() override {
        auto* bench = FindVisible<ModalAlchemyUI>();
        if (!bench) return;
        bench->HideTutorialHand();
        if (IsComplete()) ShowDialogOnce(_showDialog, "tutorial_alchemy_dialog", BoardPosition::middle, {}, 0.55f);
    }
};

// Points at the button that draws a star, with a dialog. When the player closes the dialog, the draw starts by itself.
class TutorialRollZodiacUpdater final : public DialogUpdater {
    bool _isDialogShown = false;  // whether the dialog has opened already: it opens only once
    void RegisterEvents() override {}
    void TriggerAfterInitData() override {
        if (PlayerService::Of<ZodiacService>().HaveOwnedAnyStar()) UpdateProgress(1);
    }
    bool TriggerCondition() override {  // points at the button that draws a star, if the zodiac's page is open
        auto* cloth = FindVisible<ModalZodiacMain>();
        if (!cloth || IsComplete()) return false;
        if (PlayerService::Of<ZodiacService>().HaveOwnedAnyStar()) {
            UpdateProgress(1);
            return false;
        }
        cloth->ShowTutorialRoll();
        ShowDialogOnce(_isDialogShown, "tutorial_zodiac_roll_dialog", BoardPosition::middle, [this, page = Ref<ModalZodiacMain>(cloth)] {
            if (!page) return void(_isDialogShown = false);
            page->HideTutorialHand();
            page->OnClickZodiacRoll([this, life = Life()] {
                if (!life.expired()) UpdateProgress(1);
            });
        });
        return true;
    }
    void TriggerAfterFinish() override {
        if (auto* cloth = FindVisible<ModalZodiacMain>()) cloth->HideTutorialHand();
    }
};

class TutorialOpenZodiacStarUpdater final : public DialogUpdater {
    bool _showZodiacMainDialog = false, _showZodiacTypeDialog = false;  // whether the dialogs were shown
    void RegisterEvents() override {
        Listen(TutorialMessageId::tutorial_modal_opened, [this](const Message& m) {
            if (m.As<ModalType>() != modal_zodiac_star || IsComplete()) return;
            ShowDialog("tutorial_zodiac_equip_star_dialog", BoardPosition::middle);
            UpdateProgress(1);
        });
    }
    bool TriggerCondition() override {
        if (IsComplete()) return false;
        if (auto* figure = FindVisible<ModalZodiacType>()) {
            ShowDialogOnce(_showZodiacTypeDialog, "tutorial_zodiac_type_effect_dialog", BoardPosition::middle);
            figure->ShowTutorialHandAtStar(TutorialData.targetId);
            return true;
        }
        auto* cloth = FindVisible<ModalZodiacMain>();
        if (!cloth) return false;
        ShowDialogOnce(_showZodiacMainDialog, "tutorial_zodiac_look_star_dialog", BoardPosition::bottom);
        cloth->ShowTutorialZodiacType(TutorialData.targetId);
        return true;
    }
    void TriggerAfterFinish() override {
        if (auto* cloth = FindVisible<ModalZodiacMain>()) cloth->HideTutorialHand();
        if (auto* figure = FindVisible<ModalZodiacType>()) figure->HideTutorialHand();
    }
};

// Leads the player from the map to the artifacts and to the first god whose place is open. There a dialog says what souls buy; the goal is
// reached when he has read it.
class TutorialBuyArtifactUpdater final : public DialogUpdater {
    bool _isDialogShown = false;  // whether the dialog has opened already: it opens only once
    void TriggerAfterInitData() override {
        if (!PlayerService::Of<ArtifactService>().GetAllOwnedId().empty()) UpdateProgress(1);
    }
    bool TriggerCondition() override {
        if (IsComplete()) return false;
        if (auto* bust = FindVisible<ModalArtifactDetail>()) {
            bust->ShowTutorialBuyArtifact();
            ShowDialogOnce(_isDialogShown, "tutorial_artifact_buy_dialog", BoardPosition::top, [this] { UpdateProgress(1); });
            return true;
        }
        if (auto* gallery = FindVisible<ModalArtifactMain>()) {
            gallery->ShowTutorialHandAtArtifact();
            return true;
        }
        auto* map = FindVisible<ScreenWorldLand>();
        return map && (map->ShowTutorialArtifact().Forget(), true);
    }
    void TriggerAfterFinish() override {
        HideMapHand();
        if (auto* gallery = FindVisible<ModalArtifactMain>()) gallery->HideTutorialHand();
        if (auto* bust = FindVisible<ModalArtifactDetail>()) bust->HideTutorial();
    }
};

// 1 when the player has taken the free booster of each kind, or has bought the automatic ones, and so needs no lesson; otherwise 0.
std::optional<int> GetProgressOfTakingFreeBoosters(int) {
    auto& flowers = PlayerService::Of<BoosterService>();
    return flowers.GetAutoBoosterRemainTime() < 0 ||
           std::ranges::none_of(engine::EnumMembers<BoosterType>(), [&](const auto& type) { return flowers.CanGetFree(type.value); });
}
// Whether a booster that is not running now can be started for free.
bool CanGetAnyBoosterForFree(int) {
    auto& flowers = PlayerService::Of<BoosterService>();
    return std::ranges::any_of(engine::EnumMembers<BoosterType>(),
        [&](const auto& type) { return flowers.CanGetFree(type.value) && !flowers.GetPlayerBooster(type.value).IsRunning(); });
}

}  // namespace

void AddGrowthKinds(LessonKinds& kinds) {
    using T = TutorialType;
    using M = MessageId;
    kinds[T::relic_find] = {
        .reached = [](int) -> std::optional<int> { return !PlayerService::Of<RelicService>().GetAllOwnedId().empty(); },
        .countedMessages = {{M::relic_unlock_new}},
        .isPossible =
            [](int) {
                BigNumber cost;
                return PlayerService::Of<RelicService>().GetFindCost(cost) &&
                       PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::relic, cost);
            },
        .point =
            [](TutorialUpdater& goal, int) {
                auto* page = FindVisible<SheetRelicUI>();
                return page && !goal.IsComplete() && (page->ShowTutorialHand(), true);
            },
        .hide =
            [](int) {
                if (auto* page = FindVisible<SheetRelicUI>()) page->HideTutorialHand();
            },
    };
    kinds[T::trait_change] = {
        .reached = [](int) -> std::optional<int> { return PlayerService::Of<TraitService>().IsHaveTrait(); },
        .countedMessages = {{M::trait_buff_change}},
        .isPossible =
            [](int) {
                return PlayerService::Of<MoneyService>().IsHaveEnoughMoney(
                    TraitConstant::TRAIT_MONEY_TYPE, BigNumber(UnitType::normal, PlayerService::Of<TraitService>().TraitPointRequire()));
            },
        .point =
            [](TutorialUpdater& goal, int) {
                auto* page = FindVisible<SheetTraitUI>();
                return page && !goal.IsComplete() && (page->ShowTutorialHandChangeTrait(), true);
            },
        .hide =
            [](int) {
                if (auto* page = FindVisible<SheetTraitUI>()) page->HideTutorialHand();
            },
    };
    kinds[T::research_learn_buff] = MakeDialogKind<TutorialResearchLearnBuff>();
    kinds[T::roll_zodiac] = MakeDialogKind<TutorialRollZodiacUpdater>();
    kinds[T::open_zodiac_star] = MakeDialogKind<TutorialOpenZodiacStarUpdater>();
    kinds[T::buy_artifact] = MakeDialogKind<TutorialBuyArtifactUpdater>();
    kinds[T::booster] = {
        .reached = GetProgressOfTakingFreeBoosters,
        .countedMessages = {{M::booster_receive}},
        .isPossible = CanGetAnyBoosterForFree,
        .point =
            [](TutorialUpdater& goal, int) {
                auto* page = FindVisible<ModalBooster>();
                return page && !goal.IsComplete() && page->PointAtFreeBooster();
            },
    };
}

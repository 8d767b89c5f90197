#pragma once
#include "battle/gameplay_mode.h"
#include "foundation/ui/ui_service.h"
#include "home/mainmenu/expedition_type.h"
#include "uikit/feature_type.h"
#include "uikit/lock_overlay.h"
#include "uikit/tutorial_hand.h"

// A door on the expedition page. It opens a page, or a mode in which the hero fights. It can be tapped once its feature is open, and is hidden
// when the game has no such page.
class ExpeditionItem : public engine::Component {
public:
    ExpeditionType expeditionType = ExpeditionType::tower;
    FeatureType featureType = FeatureType::none;
    std::string page;  // the name of the view that a tap opens
    GameplayMode mode = GameplayMode::coming_soon;
    std::string eventName;  // the name of this feature in the analytics event for a tap
    Ref<Button> enterBtn;
    Ref<UIUnlockFeature> uiUnlock;
    DESCRIBE(ExpeditionItem, expeditionType, featureType, page, mode, eventName, enterBtn, uiUnlock)
    void ReloadData();

protected:
    void Created() override;

private:
    Task<> Enter();
};

// The expedition page: the plan of a house, with a door for each feature.
class SheetExpedition : public Sheet {
public:
    Task<> Initialize(Args args) override;
    Task<> WillEnter(Args args) override;
    void DidEnter(Args args) override { scroll->scrolls = true; }

    // Points the tutorial's hand at the button that opens this expedition.
    Task<> ShowTutorialHand(ExpeditionType expeditionType);
    void HideTutorialHand() { handTutorial->Hide(); }

    Ref<ScrollView> scroll;
    Ref<TutorialHand> handTutorial;
    std::vector<Ref<ExpeditionItem>> expeditionItems;
    DESCRIBE(SheetExpedition, scroll, handTutorial, expeditionItems)
};

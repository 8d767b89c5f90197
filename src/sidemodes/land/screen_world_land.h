#pragma once
#include "foundation/ui/ui_service.h"
#include "sidemodes/land/world_land_service.h"
#include "uikit/buttons.h"
#include "uikit/tutorial_hand.h"

class ManagerModeWorldLand;

// The texts and buttons of one land. They follow the land's model on the map. This class also lights and covers the model.
class LandElement : public engine::Component {
public:
    int32_t landId = 0;
    engine::Vec2 offset;                                              // from the middle of the land's model, in world units
    Ref<Button> claimBtn, lockBtn;                                    // lockBtn: covers a closed land, and says what opens it
    Ref<Image> idleProgress, heroIcon;                                // idleProgress: fills up until the land gathers soul again
    Ref<Text> landUnlockTxt, idleSoulTxt, landNameTxt, landLevelTxt;  // landUnlockTxt: says what opens the land
    Ref<Object> lockObject, emptyObj, fullObj;  // shown on a closed land, on one without a hero, and on one full of soul
    std::vector<Ref<Object>> unlockedObjects;
    DESCRIBE(LandElement, landId, offset, claimBtn, lockBtn, idleProgress, heroIcon, landUnlockTxt, idleSoulTxt, landNameTxt, landLevelTxt,
        lockObject, emptyObj, fullObj, unlockedObjects)

    void InitData(const PlayerLand* playerLand);
    void LoadProgress(const PlayerLand* playerLand);
    void OnLandUpdate();                           // shows the land anew after a change
    bool IsCovered() const { return _isCovered; }  // whether the land is open, but the player has not seen it yet
    Task<> Uncover();                              // draws the cloth off the model

protected:
    void Created() override;
    void Started() override;
    void LateFrame(float seconds) override { MoveToModelOnScreen(); }

private:
    void MoveToModelOnScreen();  // keeps these widgets at the land while the map moves
    Ref<Object> _model;          // the land's figure on the map
    engine::Tween _filling;
    bool _isCovered = false;  // whether a cloth still lies over the land although the land is open
};

// Lets the player drag the map, or move it with the wheel.
class WorldMapPad : public engine::Touchable {
public:
    DESCRIBE(WorldMapPad)
    bool WantsPress() const override { return false; }
    bool WantsDrag() const override { return true; }
    void OnDragBegin(const engine::PointerEvent&) override { _isHeld = true; }
    void OnDrag(const engine::PointerEvent& e) override { Move(e.move); }
    void OnDragEnd(const engine::PointerEvent&) override { _isHeld = false; }
    void OnCancelled() override { _isHeld = false, _speed = {}; }
    void OnWheel(engine::Vec2 amount) override;

protected:
    void LateFrame(float seconds) override;

private:
    void Move(engine::Vec2 way);
    engine::Vec2 _movedDistance, _speed;  // how far the map has moved since the last frame, and how far it moves in a second
    bool _isHeld = false;
};

// The screen over the map: the texts of the lands, the world's level and quest, and the buttons.
class ScreenWorldLand : public Screen {
public:
    Task<> Initialize(Args args) override;

    // For the tutorial: each points at a button.
    Task<> ShowTutorialReceiveAll();  // points at the button that claims the soul of all lands
    Task<> ShowTutorialWorldExp();    // points at the button with the world's level
    Task<> ShowTutorialArtifact();    // points at the button that opens the artifacts
    Task<> ShowTutorialQuit();        // points at the button that leaves the map
    void ShowTutorialFirstLand();     // points at the first land's claim button
    void HideTutorial() { handTutorial->Hide(); }

    Ref<Text> worldLevelTxt, worldExpTxt, questDesTxt, questRewardValueTxt;
    Ref<Image> worldExpProgress, soulIcon;
    Ref<BaseButtonUI> claimQuestBtn, shopBtn, x2Btn, receiveAllBtn, artifactBtn, quitBtn;  // x2Btn: offers more soul for an ad
    Ref<Button> worldLevelBtn, cheatExpBtn, cheatLandsBtn;
    Ref<Object> questClaimableObj;
    Ref<TutorialHand> handTutorial;
    std::vector<Ref<LandElement>> lands;
    DESCRIBE(ScreenWorldLand, worldLevelTxt, worldExpTxt, questDesTxt, questRewardValueTxt, worldExpProgress, soulIcon, claimQuestBtn,
        shopBtn, x2Btn, receiveAllBtn, artifactBtn, quitBtn, worldLevelBtn, cheatExpBtn, cheatLandsBtn, questClaimableObj, handTutorial,
        lands)

protected:
    void Created() override;

private:
    void LoadLevelDetail();  // shows the world's level and experience
    void LoadWorldQuest();   // shows the present quest and its reward
    void OnClickQuest();     // claims the quest if it is done, otherwise opens the page of its land
    void OnClickShop();
    Task<> ShowNewLands();
    Task<> PointAt(const Object& button, TutorialHandDirection direction);
};

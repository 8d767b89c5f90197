#pragma once
#include "battle/manager_mode_base.h"
#include "engine/camera.h"
#include "engine/tween.h"

// The game mode that shows the map of the lands. Nobody fights here. The map has its own camera; the stage's camera takes over again when
// the mode is closed.
class ManagerModeWorldLand : public ManagerModeBase {
public:
    static ManagerModeWorldLand* GetRunning();  // null while another mode runs
    void OnOpenMode() override;
    void OnCloseMode() override;

    void MoveCameraToPosition(Vec2 target);
    void MoveCameraBy(Vec2 way);  // follows a dragging finger, up to the edges of the map
    void ZoomIn(int landId);      // keeps the land in sight above a page in the lower half
    void ZoomOut();
    // The nearest camera position from which nothing past the map's edges is seen.
    Vec2 KeepInsideMap(Vec2 at) const { return KeepInsideMap(at, normalCameraSize); }
    Object* FindLand(int landId) const;
    Vec2 ToScreen(const Object& land, Vec2 offset) const { return camera->ToScreen(land.WorldPosition() + offset); }

    // For the tutorial: points at the first land.
    void ShowTutorialHand();
    void HideTutorial();

    float normalCameraSize = 25, zoomInCameraSize = 15;  // width of the view in world units
    float heightFocus = 0;                               // height of a land above the middle of the screen after ZoomIn, in design units
    Vec2 edgeLow, edgeHigh;                              // the lower left and the upper right corner of the map, in world units
    Ref<engine::Camera> camera;
    std::vector<Ref<Object>> lands;  // the models of the lands, in the order of their ids
    DESCRIBE(ManagerModeWorldLand, normalCameraSize, zoomInCameraSize, heightFocus, edgeLow, edgeHigh, camera, lands)

protected:
    void Created() override;

private:
    void SetViewWidth(float size);
    void AnimateViewWidth(float size);
    float ViewHeightForWidth(float size) const;  // in world units, like the width
    Vec2 KeepInsideMap(Vec2 at, float size) const;
    engine::Tween _zooming, _moving;  // the movements of the camera
    float _size = 0;                  // the present width of the view, in world units
};

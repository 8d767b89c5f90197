#pragma once
#include "battle/manager_mode_base.h"
#include "engine/camera.h"
#include "engine/tween.h"

// The painted map on its table. Nobody fights here; its own camera looks at it, and the stage's takes over again when it goes.
class ManagerModeWorldLand : public ManagerModeBase {
public:
    static ManagerModeWorldLand* Live();  // null while another mode runs
    void OnOpenMode() override;
    void OnCloseMode() override;

    void MoveCameraToPosition(Vec2 target);
    void MoveCameraBy(Vec2 way);  // as a finger goes, up to the edges of the map
    void ZoomIn(int landId);      // the land stays in sight above a page in the lower half
    void ZoomOut();
    Vec2 Inside(Vec2 at) const { return Inside(at, normalCameraSize); }  // the nearest place from which nothing past the edges is seen
    Object* FindLand(int landId) const;
    Vec2 ToScreen(const Object& land, Vec2 offset) const { return camera->ToScreen(land.WorldPosition() + offset); }

    // For the lessons: points at the first land.
    void ShowTutorialHand();
    void HideTutorial();

    float normalCameraSize = 25, zoomInCameraSize = 15;  // units of the world from side to side
    float heightFocus = 0;                               // how far above the middle of the screen a land lies then, in design units
    Vec2 edgeLow, edgeHigh;                              // as far as the map can be moved
    Ref<engine::Camera> camera;
    std::vector<Ref<Object>> lands;  // the models, from the first land on
    DESCRIBE(ManagerModeWorldLand, normalCameraSize, zoomInCameraSize, heightFocus, edgeLow, edgeHigh, camera, lands)

protected:
    void Created() override;

private:
    void SetSize(float size);
    void ChangeSize(float size);
    float SeenHeight(float size) const;
    Vec2 Inside(Vec2 at, float size) const;
    engine::Tween _zooming, _moving;
    float _size = 0;
};

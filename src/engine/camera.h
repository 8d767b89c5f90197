#pragma once
// The camera of the world, and the backgrounds that scroll with it.
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/object.h"

namespace engine {

class BackgroundData;
struct Sprite;

// Decides which part of the world is shown: the part around the camera's object, which follows the middle of the camera's targets. Objects
// below the camera's object move along, such as clouds that hide a change of scene. Of several cameras the one enabled last counts.
class Camera : public Component {
public:
    static Camera* Of(Game& game);  // null while none is switched on

    Vec2 anchor{0.5f, 0.55f};  // where on the screen the camera's position is shown, 0 to 1 from the lower left
    Vec2 shift;                // how far the world is moved on the screen, in design units, for example while the stage shakes
    float zoom = 1;
    float smooth = 0;  // seconds in which the camera goes two thirds of the way to its targets; 0: it follows without delay
    DESCRIBE(Camera, anchor, shift, zoom, smooth)

    // `influence`: how closely the camera follows the target sideways and upwards, 0 to 1. The target gains its
    // full weight among all targets within `seconds`.
    void Follow(Object& target, Vec2 influence = {1, 1}, float seconds = 0, Vec2 offset = {});
    void StopFollowing(Object& target);
    void ClearTargets() { _targets.clear(); }
    void JumpTo(Vec2 position);  // moves the camera at once; a camera with targets goes back to them afterwards
    void JumpToTargets();        // moves the camera to its targets at once, without the delay of `smooth`

    // Convert a point between the world's coordinates and the interface's.
    Vec2 ToScreen(Vec2 world) const;
    Vec2 ToWorld(Vec2 screen) const;
    Rect VisibleArea() const;  // the part of the world that is on the screen
    // The transform from the world, in design units, to the screen. `blend` lies between the last two ticks, 0 to 1.
    Matrix ViewMatrix(float blend) const;

protected:
    void Enabled() override;
    void Disabled() override;
    void LateFrame(float seconds) override;

private:
    struct Target {
        Ref<Object> object;
        // influence: how closely the camera follows the target sideways and upwards, 0 to 1. offset: from `object` to the followed point.
        Vec2 influence, offset;
        // weight: how much the target counts among all targets, 0 to 1; it grows by weightPerSecond, unless that is 0
        float weight = 1, weightPerSecond = 0;
    };
    bool FindWantedPosition(Vec2& position) const;  // the place between the followed objects; false: there are none
    Matrix ViewMatrixAt(Vec2 position) const;
    std::vector<Target> _targets;  // the objects that the camera follows
};

// A background of assets/backgrounds, endless to both sides. Its ground line lies at the object's height. Layers in front of the
// fighters are painted after everything else in the world. In a view it is a small stage of its own: objects below it stand between
// its layers, and a Mask above it cuts it to size.
class Backdrop : public Component {
public:
    std::string background;  // "bg1"
    DESCRIBE(Backdrop, background)
    bool Show(std::string_view key);  // false if the background is missing or damaged: the old one stays
    Color Light() const;              // the colour of the light on the fighters

    void PaintFront(Canvas& canvas);  // paints the layers that lie in front of the fighters

protected:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Frame(float seconds) override;
    void Draw(Canvas& canvas) override;
    void DrawAfterChildren(Canvas& canvas) override;

private:
    void Paint(Canvas& canvas, bool front);
    std::shared_ptr<const BackgroundData> _data;
    std::vector<const Sprite*> _sprites;
    double _time = 0;
};

// The enabled backgrounds of the world. The painter paints their front layers over everything else there.
struct Backdrops {
    std::vector<Ref<Backdrop>> shown;
};

}  // namespace engine

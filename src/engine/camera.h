#pragma once
// What of the world is seen, and the scenery that moves along with it.
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/object.h"

namespace engine {

class BackgroundData;
struct Sprite;

// The eye on the stage. Its object's place is the point it looks at; what hangs below that object moves with it (clouds that
// close over a change of scene). It follows the middle of its targets. Of several that are switched on, the last one sees.
class Camera : public Component {
public:
    static Camera* Of(Game& game);  // null while none is switched on

    Vec2 anchor{0.5f, 0.55f};  // where on the screen the point lies, as a share of it
    Vec2 shift;                // moved on from there, in design units
    float zoom = 1;
    float smooth = 0;  // seconds in which it comes about two thirds closer to its targets; 0 holds them fast
    DESCRIBE(Camera, anchor, shift, zoom, smooth)

    // Influence: how far it goes along sideways and upwards, 0 to 1. Within `seconds` the target wins its full weight.
    void Follow(Object& target, Vec2 influence = {1, 1}, float seconds = 0, Vec2 offset = {});
    void Leave(Object& target);
    void DropTargets() { _targets.clear(); }
    void JumpTo(Vec2 position);  // is there at once, targets and all
    void JumpToTargets();

    // Between the world's units and the interface's.
    Vec2 ToScreen(Vec2 world) const;
    Vec2 ToWorld(Vec2 screen) const;
    Rect Seen() const;  // of the world
    // From the world in design units to the interface, between the last two ticks.
    Matrix Eye(float blend) const;

protected:
    void Enabled() override;
    void Disabled() override;
    void LateFrame(float seconds) override;

private:
    struct Target {
        Ref<Object> object;
        Vec2 influence, offset;
        float weight = 1, gain = 0;
    };
    bool Wanted(Vec2& position) const;
    Matrix EyeAt(Vec2 position) const;
    std::vector<Target> _targets;
};

// A background of assets/backgrounds, endless to both sides. Its ground line lies at the object's height. The layers that belong
// before the fighters are painted when all else of the world is. In a view it is a small stage of its own: what hangs below it
// stands between its layers, and a Mask above it cuts it to size.
class Backdrop : public Component {
public:
    std::string background;  // "bg1"
    DESCRIBE(Backdrop, background)
    bool Show(std::string_view key);  // false, with the old one kept, when there is none
    Color Light() const;              // falls on the fighters

    void PaintFront(Canvas& canvas);

protected:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Frame(float seconds) override;
    void Draw(Canvas& canvas) override;
    void DrawAfter(Canvas& canvas) override;

private:
    void Paint(Canvas& canvas, bool front);
    std::shared_ptr<const BackgroundData> _data;
    std::vector<const Sprite*> _sprites;
    double _time = 0;
};

// Those whose front layers are to be painted.
struct Backdrops {
    std::vector<Ref<Backdrop>> shown;
};

}  // namespace engine

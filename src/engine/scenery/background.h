#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A battle background as its XML file tells it: layers of cut paper, far to near, that pass at their own speeds
// and repeat for ever. It knows where everything stands at any moment, and nothing about textures or the screen:
// whoever draws it says how large the sprites are and gets each visible one by a call.
class BackgroundData {
public:
    // Red, green, blue and opacity as the XML file has them, from 0 to 255. In engine::Color they go from 0 to 1.
    struct Colour {
        uint8_t r = 255, g = 255, b = 255, a = 255;
    };
    // The edges of a sprite at scale 1, seen from its pivot, y up.
    struct Box {
        float left, bottom, right, top;
    };
    using FindSprite = std::function<std::optional<Box>(std::string_view name)>;

    // A movement to and fro along a sine; a period is in seconds. Sprites side by side follow each other like grass in the wind.
    struct Wave {
        float amplitude = 0, period = 1;
    };
    struct Sprite {
        uint16_t name = 0;                                         // index into Names()
        float x = 0, y = 0, scaleX = 1, scaleY = 1, rotation = 0;  // degrees, counter-clockwise
        float left = 0, right = 0;  // the sprite's edges relative to x, as far out as its movement takes them
        bool span = false;          // drawn once, stretched over the whole width of the view: a sky, or plain paper below a hill
        Colour colour;
        Wave sway, drift, bob, twinkle;  // movements of the rotation, x, y and alpha
        float spin = 0;                  // degrees a second
        int steps = 0;                   // how often a second a slow sprite moves on, so that nobody notices the steps; 0: in every frame
    };
    struct Layer {
        double speed = 1, width = 0, height = 0;  // height 0: does not repeat upwards
        double windX = 0, windY = 0;              // how far the layer drifts by itself, in units a second
        bool front = false;                       // whether the layer is in front of the fighters
        std::vector<Sprite> sprites;
    };
    struct PlacedSprite {
        int name;
        float x, y;  // of the pivot; x from the left edge of the view, y up from the ground line
        float scaleX, scaleY, rotation;
        Colour colour;
    };
    enum class Part { behindFighters, inFrontOfFighters };

    // Throws std::runtime_error with file and line when the file is wrong or names an unknown sprite.
    static BackgroundData Load(const std::string& path, const FindSprite& findSprite);
    static BackgroundData Parse(std::string_view xml, const std::string& path, const FindSprite& findSprite);
    // The names of the atlases that contain a background file's sprites. A sprite is taken from the first of them that has it.
    static std::vector<std::string> ReadAtlasNames(const std::string& path);
    // The XML files of a background: one for "bg4", two for "bg4 hard", of which the second is a dressing that AddDressing() adds to the first.
    static std::vector<std::string> Files(const std::string& assets, std::string_view key);
    // Inserts each layer of `with` before the first faster layer, and tints the sprites that were here already with the colour filters of
    // `with`. Its sprites' names are added at the end of Names().
    void AddDressing(const BackgroundData& with);

    const std::string& Title() const { return _title; }
    Colour Light() const { return _light; }  // the colour of the light on the fighters
    float Hour() const { return _hour; }     // the hour of the day that the scenery shows: 19.5 is half past seven in the evening
    const std::vector<std::string>& Names() const { return _spriteNames; }
    const std::vector<Layer>& Layers() const { return _layers; }
    // The shortest way after which every layer shows the same picture again.
    double RepeatDistance() const;

    // How often a second slow sprites are moved on: the slower the sprite, the fewer steps. All of them move at the same moments, so a renderer
    // that only paints what has changed has nothing to do in between.
    static constexpr int kStepsPerSecond[] = {5, 10, 20};
    // Calls draw(const PlacedSprite&) for each sprite in view, in drawing order. Allocates nothing.
    template <class Draw>
    void VisitSprites(Part part, double scroll, float viewWidth, double time, Draw&& draw) const {
        VisitSprites(
            part, scroll, viewWidth, time,
            [](void* to, const PlacedSprite& placed) { (*static_cast<std::remove_reference_t<Draw>*>(to))(placed); },
            const_cast<void*>(static_cast<const void*>(&draw)));
    }

private:
    void VisitSprites(Part part, double scroll, float viewWidth, double time, void (*draw)(void*, const PlacedSprite&), void* to) const;

    std::string _title;
    // _farFilter, _nearFilter: the tints that AddDressing() lays over the farthest and the nearest sprites of the scenery below.
    Colour _light, _farFilter, _nearFilter;
    float _hour = 12;
    std::vector<std::string> _spriteNames;
    std::vector<Layer> _layers;
};

}  // namespace engine

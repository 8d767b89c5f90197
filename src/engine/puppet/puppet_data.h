// A puppet as its file describes it (docs/art.md): bones, the parts that hang on them, skins and clips.
// It never changes once it is read, so all puppets of a kind share one. PuppetPlayer moves it.
#pragma once
#include "engine/draw/geometry.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class PuppetEase : uint8_t { smooth, linear, in, out, over, step };  // over: too far and back

// What a clip can change on a bone. At rest `turn`, `x` and `y` are 0 and all others 1, but `alpha` is 0 for
// a hidden bone. `sx` and `sy` scale the width and height of the bone's own parts. `squash` scales the height of
// the whole branch, and divides its width by the same factor.
enum class PuppetProperty : uint8_t { turn, x, y, sx, sy, squash, fold, alpha };  // fold: like paper; -1 is turned over
constexpr int PuppetPropertyCount = 8;

struct PuppetBone {
    std::string name;
    int parent = -1;       // number of the bone on which this one hangs: always a lower one. -1 for the bone "all", number 0
    Vec2 joint;            // the point about which the bone turns, in the drawing
    Vec2 offset;           // from the parent bone's joint to this one's
    Vec2 tip;              // from the bone's joint to its end
    float swingDelay = 0;  // seconds by which the bone swings behind its parent's movement; 0 is stiff
    bool hidden = false;
};

// A part of the puppet: a sprite that hangs on a bone.
struct PuppetPartInfo {
    std::string name;
    int bone = 0;
    int sprite = -1;  // index in Sprites(); -1: none
    Color tint;
    bool glow = false;
};

// A value that a bone's property has at one moment of a clip.
struct PuppetKey {
    float time = 0;
    float value = 0;
    PuppetEase ease = PuppetEase::smooth;  // how the value changes from the key before to this one
};

struct PuppetClip {
    struct Channel {    // one property of one bone
        uint16_t slot;  // bone * PuppetPropertyCount + property
        uint16_t firstKey, keyCount;
    };
    struct Swap {  // the drawings of one part, one after the other
        struct Key {
            float time;
            int sprite;
        };
        int part;
        std::vector<Key> keys;
    };
    struct Event {
        float time;
        std::string name;
    };

    std::string name;
    float length = 0;
    bool loops = false;  // the clip is a loop: its last key leads over to its first one
    bool adds = false;   // the clip's movement is put on top of what lower tracks do
    std::vector<PuppetKey> keys;
    std::vector<Channel> channels;
    std::vector<Swap> swaps;  // for each part whose drawing changes during the clip: which one it shows when
    std::vector<Event> events;

    float At(const Channel& channel, float time) const;
    int At(const Swap& swap, float time, int otherwise) const;
};

class PuppetData {
public:
    using ReadText = std::function<std::string(const std::filesystem::path&)>;

    // Throws std::runtime_error that names file, line and what is wrong. `read` brings files from elsewhere than the disk.
    static std::shared_ptr<const PuppetData> Load(const std::filesystem::path& file, const ReadText& read = {});

    const std::string& Sheet() const { return _sheet; }                // the atlas that the puppet's sprites are in
    std::span<const std::string> Sprites() const { return _sprites; }  // all sprites that the puppet may ever show, by number
    std::span<const PuppetBone> Bones() const { return _bones; }
    std::span<const PuppetPartInfo> Parts() const { return _parts; }  // from back to front
    std::span<const PuppetClip> Clips() const { return _clips; }
    const PuppetClip* FindClip(std::string_view name) const;
    int FindBone(std::string_view name) const;  // -1 for none

    std::vector<std::string> NeededSprites() const;  // the sprites that the puppet's atlas must contain, for all of its skins

    int SkinCount() const { return int(_skins.size()); }
    int FindSkin(std::string_view name) const;
    // The sprite that this skin shows in place of `sprite`; `sprite` itself if `skin` is -1.
    int SpriteInSkin(int skin, int sprite) const { return skin < 0 || sprite < 0 ? sprite : _skins[skin].wears[sprite]; }

private:
    friend class PuppetReader;
    struct Skin {
        std::string name;
        std::vector<int> wears;  // for each sprite, the one that is shown in its place
    };

    std::string _sheet;  // the name of the atlas with the puppet's sprites
    std::vector<std::string> _sprites;
    std::vector<PuppetBone> _bones;
    std::vector<PuppetPartInfo> _parts;
    std::vector<Skin> _skins;
    std::vector<PuppetClip> _clips;
};

}  // namespace engine

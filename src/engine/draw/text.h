// Letters and texts. A TextLayout knows where every character stands; it needs fonts, but no window.
#pragma once
#include "engine/draw/geometry.h"

#include <filesystem>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Atlases;
struct Sprite;

// The font faces of the game, in the order in which they are searched for a letter.
class Fonts {
public:
    // Skips files that are missing, as a machine may lack the fonts of some scripts. Throws when none can be opened.
    explicit Fonts(std::span<const std::filesystem::path> files, Atlases* sprites = nullptr);
    ~Fonts();
    Fonts(const Fonts&) = delete;

    // Texts of the colour `asked` appear in `printed`, with the alpha that they ask for.
    void SetColorReplacement(Color asked, Color printed) { _colorReplacements.emplace_back(asked, printed); }
    Color GetReplacementColor(Color asked) const;  // the colour in which a text of the colour `asked` appears

    struct Data;
    Data& Get() const { return *_data; }

private:
    std::unique_ptr<Data> _data;
    std::vector<std::pair<Color, Color>> _colorReplacements;  // the colour that a text asks for, and the one in which it appears
};

enum class HorizontalAlign : uint8_t { Left, Center, Right };
enum class VerticalAlign : uint8_t { Top, Middle, Bottom };

// Lengths are units of the design space.
struct TextStyle {
    float size = 40;
    Color color;
    Color outlineColor = Color::FromHex(0x2b2447);
    float outline = 0;  // ink around the letters, 0 for none; 4 suits a size of 46
    Color shadowColor = {0, 0, 0, 0};
    Vec2 shadow;  // where the shadow lies, seen from the letters
    HorizontalAlign align = HorizontalAlign::Center;
    VerticalAlign verticalAlign = VerticalAlign::Middle;
    bool wrap = true;         // break lines at the box's width
    float smallest = 0;       // above 0: shrink down to this size until the text fits its box
    int maxLines = 0;         // above 0: an ellipsis stands for what has no room
    float lineSpacing = 1;    // times the font's own
    float letterSpacing = 0;  // added after each letter
    bool markup = true;       // off: the text stands as it is, with all its brackets

    bool operator==(const TextStyle&) const = default;
};

// Lays out a text with markup: <color=#RRGGBB>, <color=#RRGGBBAA>, <b>, <size=40>, <size=80%>, <sprite name=atlas/name>, <link=id>, <br>,
// nested as one likes. Unknown tags stand as they are. Keep the layout beside the text and call Set before every drawing:
// Set does nothing while text, style and box are the same. Coordinates count from the lower left of the box.
class TextLayout {
public:
    TextLayout();
    ~TextLayout();
    TextLayout(TextLayout&&) noexcept;
    TextLayout& operator=(TextLayout&&) noexcept;

    void Set(const Fonts& fonts, std::string_view text, const TextStyle& style, Vec2 box);

    struct Line {
        int first = 0, end = 0;  // positions in the text, markup included
        float x = 0, baseline = 0, width = 0, top = 0, bottom = 0;
    };
    // One for each byte of the text. Markup has no width and stands where the next letter begins.
    struct Character {
        float x = 0, baseline = 0, advance = 0, size = 0;
        int line = -1;  // -1: not shown
    };
    // A link that is broken over lines has one part on each.
    struct LinkPart {
        int link = 0;  // counted from 0 in the order of the text
        std::string id;
        Rect area;
    };

    Vec2 Size() const;           // what the letters take up
    float UsedFontSize() const;  // the font size after shrinking
    bool IsCut() const;          // an ellipsis stands for the rest
    std::span<const Line> Lines() const;
    std::span<const Character> Characters() const;
    std::span<const LinkPart> Links() const;
    const LinkPart* LinkAt(Vec2 point) const;
    int CharacterAt(Vec2 point) const;  // -1 for none

    struct Data;
    const Data* Get() const { return _data.get(); }

private:
    std::unique_ptr<Data> _data;
};

}  // namespace engine

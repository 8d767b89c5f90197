// The data behind Fonts and TextLayout. Only text.cpp and the classes that paint texts on the canvas include this header.
#pragma once
#include "engine/draw/atlas.h"
#include "engine/draw/text.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb.h>

#include <memory>
#include <string>
#include <vector>

namespace engine {

struct Fonts::Data {
    struct Face {
        FT_Face ftFace = nullptr;
        hb_font_t* hbFont = nullptr;
        float unitsPerEm = 1000;
    };
    FT_Library library = nullptr;
    std::vector<Face> faces;
    hb_buffer_t* buffer = nullptr;
    Atlases* sprites = nullptr;
    // Of the first face, for letters of size 1. All lines are equally high, whatever faces their letters come from.
    float lineHeight = 1.25f, capHeight = 0.7f;

    ~Data();
    uint8_t FaceFor(uint32_t letter) const;
};

struct TextLayout::Data {
    // How a stretch of the text looks. Color and size may be changed by markup.
    struct Look {
        Color color;
        float size = 0;
        bool hasColor = false, bold = false;
        int link = -1;  // place of the link in `linkIds`; -1: none
        const Sprite* sprite = nullptr;
    };
    struct Glyph {
        uint32_t index = 0;  // the glyph's number in its font file
        uint8_t face = 0;
        bool isSpace = false, isNewLine = false, mayBreakAfter = false;
        int look = 0;
        int first = 0, end = 0;             // the bytes of `text` that the glyph shows: from `first` up to, not including, `end`
        float advance = 0, dx = 0, dy = 0;  // in the size that the text asks for, before it is shrunk to fit into its box
        float x = 0, baseline = 0;          // place in the box, with the text shrunk
        int line = -1;
    };
    struct Row {
        int first = 0, end = 0;
        float width = 0, size = 0;
    };

    const Fonts* fonts = nullptr;
    std::string text;
    TextStyle style;
    Vec2 box;
    bool isLaidOut = false;

    std::string plain;        // without markup
    std::vector<int> places;  // where each byte of `plain`, and its end, lies in `text`
    std::vector<Look> looks;
    std::vector<int> lookOfByte;           // for each byte of `plain` its number in `looks`
    std::vector<int> looksBeforeOpenTags;  // for each tag still open, the look that returns when it is closed
    std::vector<uint8_t> openTags;         // the kinds of the tags still open, the outermost first
    std::vector<std::string> linkIds;
    std::vector<Glyph> glyphs;
    std::vector<char> breaks;  // for each byte of `plain` whether a line may end behind it: LINEBREAK_…
    std::vector<Row> rows;

    float factor = 1;  // of the font size: below 1 when the text is shrunk to fit into its box
    Vec2 size;
    // Whether an ellipsis ends the text, whether `breaks` is filled, and whether a line ends inside a word.
    bool isCut = false, areBreaksKnown = false, brokeWord = false;
    std::vector<Line> lines;
    std::vector<LinkPart> links;
    mutable std::vector<Character> characters;
    mutable bool isCharacterListFilled = false;

    // Written by the canvas when it draws the text: the scale of the letters' pictures that it used, and the scale that was wanted.
    mutable float drawnScale = 0, lastWantedScale = 0;
    mutable Vec2 lastOrigin;  // where the text's origin lay when the text was last drawn, in pixels

    class Markup;
    void Read();
    void Shape();
    void ShapeStretch(int from, int to, uint8_t face, int look);
    void FindBreaks();
    void BreakIntoRows(float factor);
    bool Fits() const;
    float Height() const;
    void CutWithEllipsis();
    void Place();
};

}  // namespace engine

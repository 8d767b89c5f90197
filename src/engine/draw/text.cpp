#include "engine/draw/text_data.h"

#include <charconv>
#include <fmt/format.h>
#include <hb-ot.h>
#include <linebreak.h>
#include <stdexcept>

namespace engine {
namespace {

constexpr uint32_t PictureLetter = 0xFFFC;  // stands for a sprite in the text
constexpr uint32_t Ellipsis = 0x2026;
constexpr float SpriteHeight = 1.15f;  // of a sprite in the text, times the letters' size

enum Tag : uint8_t { ColorTag, BoldTag, SizeTag, LinkTag };

// The letter that begins at `at`; broken bytes count as one replacement letter each.
uint32_t ReadLetter(std::string_view text, size_t at, int& length) {
    const auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : 0; };
    const uint8_t lead = byte(at);
    const auto follows = [&](size_t i) { return (byte(at + i) & 0xC0) == 0x80; };
    length = 1;
    if (lead < 0x80) return lead;
    if ((lead & 0xE0) == 0xC0 && follows(1)) return length = 2, (lead & 0x1F) << 6 | (byte(at + 1) & 0x3F);
    if ((lead & 0xF0) == 0xE0 && follows(1) && follows(2))
        return length = 3, (lead & 0x0F) << 12 | (byte(at + 1) & 0x3F) << 6 | (byte(at + 2) & 0x3F);
    if ((lead & 0xF8) == 0xF0 && follows(1) && follows(2) && follows(3))
        return length = 4, (lead & 0x07) << 18 | (byte(at + 1) & 0x3F) << 12 | (byte(at + 2) & 0x3F) << 6 | (byte(at + 3) & 0x3F);
    return 0xFFFD;
}

bool IsBlank(uint32_t letter) { return letter == ' ' || letter == '\t' || letter == 0x200B || letter == 0x3000; }

std::string_view Unquoted(std::string_view value) {
    if (value.size() >= 2 && (value.front() == '"' || value.front() == '\'') && value.back() == value.front())
        return value.substr(1, value.size() - 2);
    return value;
}

}  // namespace

Fonts::Fonts(std::span<const std::filesystem::path> files, Atlases* sprites) : _data(std::make_unique<Data>()) {
    _data->sprites = sprites;
    if (FT_Init_FreeType(&_data->library) != 0) throw std::runtime_error("The font library does not start.");
    _data->buffer = hb_buffer_create();
    std::string tried;
    for (const std::filesystem::path& file : files) {
        Data::Face face;
        tried += (tried.empty() ? "" : ", ") + file.string();
        if (FT_New_Face(_data->library, file.c_str(), 0, &face.ftFace) != 0) continue;
        hb_blob_t* const blob = hb_blob_create_from_file(file.c_str());
        hb_face_t* const shape = hb_face_create(blob, 0);
        face.unitsPerEm = float(hb_face_get_upem(shape));
        face.hbFont = hb_font_create(shape);
        hb_face_destroy(shape);
        hb_blob_destroy(blob);
        _data->faces.push_back(face);
    }
    if (_data->faces.empty()) throw std::runtime_error(fmt::format("None of the game's fonts is there: {}", tried));

    const Data::Face& first = _data->faces.front();
    hb_font_extents_t extents{};
    hb_font_get_h_extents(first.hbFont, &extents);
    _data->lineHeight = float(extents.ascender - extents.descender + extents.line_gap) / first.unitsPerEm;
    hb_position_t cap = 0;
    if (hb_ot_metrics_get_position(first.hbFont, HB_OT_METRICS_TAG_CAP_HEIGHT, &cap) && cap > 0)
        _data->capHeight = float(cap) / first.unitsPerEm;
}

Fonts::~Fonts() = default;

Color Fonts::GetReplacementColor(Color asked) const {
    for (const auto& [color, printed] : _colorReplacements)
        if (color == asked.WithAlpha(color.a)) return printed.WithAlpha(asked.a);
    return asked;
}

Fonts::Data::~Data() {
    for (const Face& face : faces) {
        hb_font_destroy(face.hbFont);
        FT_Done_Face(face.ftFace);
    }
    if (buffer) hb_buffer_destroy(buffer);
    if (library) FT_Done_FreeType(library);
}

uint8_t Fonts::Data::FaceFor(uint32_t letter) const {
    hb_codepoint_t glyph = 0;
    for (size_t i = 0; i < faces.size(); ++i)
        if (hb_font_get_nominal_glyph(faces[i].hbFont, letter, &glyph)) return uint8_t(i);
    return 0;
}

TextLayout::TextLayout() : _data(std::make_unique<Data>()) {}
TextLayout::~TextLayout() = default;
TextLayout::TextLayout(TextLayout&&) noexcept = default;
TextLayout& TextLayout::operator=(TextLayout&&) noexcept = default;

void TextLayout::Set(const Fonts& fonts, std::string_view text, const TextStyle& style, Vec2 box) {
    Data& d = *_data;
    if (d.isLaidOut && d.fonts == &fonts && d.text == text && d.box == box) {
        if (d.style == style) return;
        TextStyle sameColors = style;
        sameColors.color = d.style.color;
        sameColors.outlineColor = d.style.outlineColor;
        sameColors.shadowColor = d.style.shadowColor;
        if (sameColors == d.style) {  // only colours have changed: a fading text keeps its layout
            d.style = style;
            for (Data::Look& look : d.looks)
                if (!look.hasColor) look.color = fonts.GetReplacementColor(style.color);
            return;
        }
    }
    d.fonts = &fonts;
    d.text = text;
    d.style = style;
    d.box = box;
    d.isLaidOut = true;
    d.isCharacterListFilled = false;
    d.Read();
    d.Shape();

    d.BreakIntoRows(1);
    if (style.smallest > 0 && style.smallest < style.size && !d.Fits()) {
        float low = style.smallest / style.size, high = 1;
        for (int i = 0; i < 8; ++i) {
            const float middle = (low + high) / 2;
            d.BreakIntoRows(middle);
            (d.Fits() ? low : high) = middle;
        }
        d.BreakIntoRows(low);
    }
    d.CutWithEllipsis();
    d.Place();
}

// Takes the markup out of a text and notes how each stretch looks. A tag that it does not know is read as text.
class TextLayout::Data::Markup {
public:
    explicit Markup(Data& data) : _layout(data) {}

    void Read() {
        const std::string_view all = _layout.text;
        for (size_t at = 0; at < all.size();) {
            if (_layout.style.markup && all[at] == '<') {
                const size_t end = all.find('>', at);
                if (end != std::string_view::npos && ReadTag(all.substr(at + 1, end - at - 1), at, end + 1)) {
                    at = end + 1;
                    continue;
                }
            }
            const size_t next = _layout.style.markup ? std::min(all.find('<', at + 1), all.size()) : all.size();
            Add(all.substr(at, next - at), at);
            at = next;
        }
        _layout.places.push_back(int(all.size()));
    }

private:
    // Applies a tag: the text between `<` and `>`, which stand at `from` and before `to`. False if the tag is unknown or wrong.
    bool ReadTag(std::string_view tag, size_t from, size_t to) {
        if (tag == "/b") return Close(BoldTag);
        if (tag == "/color") return Close(ColorTag);
        if (tag == "/size") return Close(SizeTag);
        if (tag == "/link") return Close(LinkTag);
        if (tag == "br") return Add("\n", from), true;
        Look next = _layout.looks[_lookIndex];
        if (tag == "b") return next.bold = true, Open(BoldTag, next);
        const size_t equals = tag.find('=');
        if (equals == std::string_view::npos) return false;
        const std::string_view name = tag.substr(0, equals), value = Unquoted(tag.substr(equals + 1));
        if (name == "color") return ReadColor(value, next) && Open(ColorTag, next);
        if (name == "size") return ReadSize(value, next) && Open(SizeTag, next);
        if (name == "link") {
            next.link = int(_layout.linkIds.size());
            _layout.linkIds.emplace_back(value);
            return Open(LinkTag, next);
        }
        return (name == "sprite name" || name == "sprite") && AddSprite(value, next, from, to);
    }

    bool ReadColor(std::string_view value, Look& next) const {
        const auto color = Color::Parse(value);
        if (!color) return false;
        next.color = _layout.fonts->GetReplacementColor(*color);
        return next.hasColor = true;
    }

    // Reads a font size: "40", or "120%" of the present size.
    static bool ReadSize(std::string_view value, Look& next) {
        float number = 0;
        const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
        const std::string_view unit(end, size_t(value.data() + value.size() - end));
        if (error != std::errc() || !(number > 0) || number > 1000 || (!unit.empty() && unit != "%")) return false;
        next.size = unit.empty() ? number : next.size * number / 100;
        return true;
    }

    // Puts a sprite between the letters, or nothing if there is none of that name. Returns true, as the tag is valid in both cases.
    bool AddSprite(std::string_view name, Look& next, size_t from, size_t to) {
        next.sprite = _layout.fonts->Get().sprites ? _layout.fonts->Get().sprites->Find(name) : nullptr;
        if (!next.sprite) return true;  // a missing sprite is left out: the atlases have noted its name
        _layout.looks.push_back(next);
        const int before = std::exchange(_lookIndex, int(_layout.looks.size()) - 1);
        Add("\xEF\xBF\xBC", from);
        for (size_t i = 1; i <= 3; ++i) _layout.places[_layout.places.size() - i] = int(i == 1 ? to - 1 : from);
        _lookIndex = before;
        return true;
    }

    void Add(std::string_view letters, size_t from) {
        for (size_t i = 0; i < letters.size(); ++i) {
            _layout.plain += letters[i];
            _layout.places.push_back(int(from + i));
            _layout.lookOfByte.push_back(_lookIndex);
        }
    }
    bool Open(Tag tag, const Look& next) {
        _layout.looksBeforeOpenTags.push_back(_lookIndex);
        _layout.openTags.push_back(tag);
        _layout.looks.push_back(next);
        _lookIndex = int(_layout.looks.size()) - 1;
        return true;
    }
    bool Close(Tag tag) {
        if (_layout.openTags.empty() || _layout.openTags.back() != tag) return false;
        _lookIndex = _layout.looksBeforeOpenTags.back();
        _layout.looksBeforeOpenTags.pop_back();
        _layout.openTags.pop_back();
        return true;
    }

    Data& _layout;
    int _lookIndex = 0;  // the place in _layout.looks of the colour, size and weight that the next letters get
};

void TextLayout::Data::Read() {
    plain.clear();
    places.clear();
    lookOfByte.clear();
    looks.clear();
    looksBeforeOpenTags.clear();
    openTags.clear();
    linkIds.clear();
    looks.push_back({.color = fonts->GetReplacementColor(style.color), .size = style.size});
    Markup(*this).Read();
}

// Turns the letters into glyphs: one stretch for each face, size and weight, so that kerning works across colours.
void TextLayout::Data::Shape() {
    glyphs.clear();
    areBreaksKnown = false;
    const Fonts::Data& font = fonts->Get();
    int from = 0, length = 0;
    uint8_t face = 0;
    const auto flush = [&](int to) {
        if (to > from) ShapeStretch(from, to, face, lookOfByte[size_t(from)]);
        from = to;
    };
    for (int at = 0; at < int(plain.size()); at += length) {
        const uint32_t letter = ReadLetter(plain, size_t(at), length);
        const Look& look = looks[size_t(lookOfByte[size_t(at)])];
        if (letter == '\n' || letter == '\r' || letter == PictureLetter) {
            flush(at);
            from = at + length;
            if (letter == '\r') continue;
            Glyph glyph;
            glyph.look = lookOfByte[size_t(at)];
            glyph.first = places[size_t(at)];
            glyph.end = places[size_t(at + length - 1)] + 1;
            glyph.isNewLine = letter == '\n';
            if (look.sprite && letter == PictureLetter)
                glyph.advance = look.size * SpriteHeight * look.sprite->size.x / std::max(1.f, look.sprite->size.y);
            glyphs.push_back(glyph);
            continue;
        }
        const bool joins = letter == ' ' || letter == 0x200D || (letter >= 0xFE00 && letter <= 0xFE0F);
        const uint8_t wanted = joins && at > from ? face : font.FaceFor(letter);
        const Look& before = looks[size_t(lookOfByte[size_t(from)])];
        if (wanted != face || look.size != before.size || look.bold != before.bold) flush(at);
        face = wanted;
    }
    flush(int(plain.size()));
}

// Turns the letters from byte `from` to byte `to`, which share a face and a look, into glyphs.
void TextLayout::Data::ShapeStretch(int from, int to, uint8_t faceNumber, int lookIndex) {
    const Fonts::Data& font = fonts->Get();
    const Fonts::Data::Face& face = font.faces[faceNumber];
    const Look& look = looks[size_t(lookIndex)];
    hb_buffer_clear_contents(font.buffer);
    hb_buffer_add_utf8(font.buffer, plain.data(), int(plain.size()), unsigned(from), to - from);
    hb_buffer_guess_segment_properties(font.buffer);
    hb_buffer_set_direction(font.buffer, HB_DIRECTION_LTR);
    // Without ligatures every letter has a place of its own.
    static const hb_feature_t features[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END}};
    hb_shape(face.hbFont, font.buffer, features, 1);

    unsigned count = 0;
    const hb_glyph_info_t* const info = hb_buffer_get_glyph_infos(font.buffer, &count);
    const hb_glyph_position_t* const position = hb_buffer_get_glyph_positions(font.buffer, &count);
    const float scale = look.size / face.unitsPerEm;
    for (unsigned i = 0; i < count; ++i) {
        const size_t cluster = info[i].cluster;
        size_t end = size_t(to);
        for (unsigned k = i + 1; k < count; ++k)
            if (info[k].cluster != cluster) {
                end = info[k].cluster;
                break;
            }
        int length = 0;
        const uint32_t letter = ReadLetter(plain, cluster, length);
        Glyph glyph;
        glyph.index = info[i].codepoint;
        glyph.face = faceNumber;
        glyph.isSpace = IsBlank(letter);
        glyph.look = lookOfByte[cluster];
        glyph.first = places[cluster];
        glyph.end = places[std::max(end, cluster + 1) - 1] + 1;
        const bool isLastOfCluster = i + 1 == count || info[i + 1].cluster != cluster;
        glyph.advance = float(position[i].x_advance) * scale + (isLastOfCluster ? style.letterSpacing : 0);
        glyph.dx = float(position[i].x_offset) * scale;
        glyph.dy = float(position[i].y_offset) * scale;
        glyphs.push_back(glyph);
    }
}

// Finds the places at which a line may end. Only called for a text that is too wide for one line.
void TextLayout::Data::FindBreaks() {
    areBreaksKnown = true;
    breaks.resize(plain.size());
    if (plain.empty()) return;
    static const bool started = (init_linebreak(), true);
    (void)started;
    // libunibreak 1 ends the program when it reads a letter of a flag (U+1F1E6 to U+1F1FF) or U+FFFF, so it gets characters of the same length.
    std::string known = plain;
    for (const auto& [fatal, harmless] : {std::pair{"\xF0\x9F\x87", "\xF0\x9F\x98"}, {"\xEF\xBF\xBF", "\xEF\xBF\xBD"}})
        for (size_t i = 0; (i = known.find(fatal, i)) != known.npos;) known.replace(i, 3, harmless);
    set_linebreaks_utf8(reinterpret_cast<const utf8_t*>(known.data()), known.size(), nullptr, breaks.data());
    size_t at = 0;
    for (Glyph& glyph : glyphs) {
        while (at < plain.size() && places[at] < glyph.end - 1) ++at;
        glyph.mayBreakAfter = at < breaks.size() && breaks[at] == LINEBREAK_ALLOWBREAK;
    }
}

// Breaks the text into rows no wider than the box, with all letters scaled by `by`.
void TextLayout::Data::BreakIntoRows(float by) {
    factor = by;
    rows.clear();
    brokeWord = false;
    const int count = int(glyphs.size());
    const float limit = box.x + 0.01f;
    for (int at = 0; at < count;) {
        Row row{.first = at};
        float width = 0, widthAtBreak = 0;
        int lastBreak = -1, end = at;
        for (; end < count; ++end) {
            const Glyph& glyph = glyphs[size_t(end)];
            if (glyph.isNewLine) {
                ++end;
                break;
            }
            const float advance = glyph.advance * factor;
            if (style.wrap && !glyph.isSpace && width + advance > limit && end > at) {
                if (!areBreaksKnown) {
                    FindBreaks();
                    return BreakIntoRows(by);
                }
                if (lastBreak > at) {
                    end = lastBreak;
                    row.width = widthAtBreak;
                } else {
                    brokeWord = true;
                }
                break;
            }
            width += advance;
            if (!glyph.isSpace) row.width = width;
            if (glyph.mayBreakAfter) {
                lastBreak = end + 1;
                widthAtBreak = row.width;
            }
        }
        row.end = end;
        for (int i = row.first; i < row.end; ++i) row.size = std::max(row.size, looks[size_t(glyphs[size_t(i)].look)].size * factor);
        rows.push_back(row);
        at = end;
    }
    if (count > 0 && glyphs.back().isNewLine) rows.push_back({count, count, 0, style.size * factor});
}

float TextLayout::Data::Height() const {
    float height = 0;
    for (size_t i = 0; i < rows.size(); ++i)
        height += rows[i].size * fonts->Get().lineHeight * (i + 1 < rows.size() ? style.lineSpacing : 1);
    return height;
}

bool TextLayout::Data::Fits() const {
    if (brokeWord || (style.maxLines > 0 && int(rows.size()) > style.maxLines)) return false;
    for (const Row& row : rows)
        if (row.width > box.x + 0.01f) return false;
    // A single line may be higher than its box, as long as its capital letters fit in.
    return rows.size() <= 1 ? rows.empty() || rows[0].size * fonts->Get().capHeight <= box.y : Height() <= box.y + 0.01f;
}

// Ends the last allowed line in an ellipsis when there is more.
void TextLayout::Data::CutWithEllipsis() {
    isCut = false;
    if (style.maxLines <= 0) return;
    const bool tooMany = int(rows.size()) > style.maxLines;
    const bool tooWide = !rows.empty() && !style.wrap && rows[std::min(rows.size(), size_t(style.maxLines)) - 1].width > box.x + 0.01f;
    if (!tooMany && !tooWide) return;
    rows.resize(std::min(rows.size(), size_t(style.maxLines)));
    Row& row = rows.back();
    const int lookNumber = row.first < int(glyphs.size()) ? glyphs[size_t(row.first)].look : 0;
    const Look& look = looks[size_t(lookNumber)];
    const Fonts::Data& font = fonts->Get();

    Glyph dots;
    dots.face = font.FaceFor(Ellipsis);
    const Fonts::Data::Face& face = font.faces[dots.face];
    hb_codepoint_t index = 0;
    hb_font_get_nominal_glyph(face.hbFont, Ellipsis, &index);
    dots.index = index;
    dots.look = lookNumber;
    dots.advance = float(hb_font_get_glyph_h_advance(face.hbFont, index)) * look.size / face.unitsPerEm;

    float width = 0;
    int end = row.first;
    for (; end < int(glyphs.size()) && !glyphs[size_t(end)].isNewLine; ++end) {
        const float next = width + glyphs[size_t(end)].advance * factor;
        if (next + dots.advance * factor > box.x + 0.01f) break;
        width = next;
    }
    while (end > row.first && glyphs[size_t(end) - 1].isSpace) width -= glyphs[size_t(--end)].advance * factor;
    dots.first = dots.end = end < int(glyphs.size()) ? glyphs[size_t(end)].first : int(text.size());
    glyphs.resize(size_t(end));
    glyphs.push_back(dots);
    row.end = end + 1;
    row.width = width + dots.advance * factor;
    isCut = true;
}

void TextLayout::Data::Place() {
    const Fonts::Data& font = fonts->Get();
    lines.clear();
    links.clear();
    size = {0, Height()};
    float top = style.verticalAlign == VerticalAlign::Top      ? box.y
                : style.verticalAlign == VerticalAlign::Bottom ? size.y
                                                               : (box.y + size.y) / 2;
    for (size_t r = 0; r < rows.size(); ++r) {
        const Row& row = rows[r];
        Line line;
        line.first = r == 0 ? 0 : row.first < int(glyphs.size()) ? glyphs[size_t(row.first)].first : int(text.size());
        line.end = int(text.size());
        if (r > 0) lines.back().end = line.first;
        line.width = row.width;
        line.x = style.align == HorizontalAlign::Left    ? 0
                 : style.align == HorizontalAlign::Right ? box.x - row.width
                                                         : (box.x - row.width) / 2;
        line.top = top;
        // Capitals stand in the middle of their line, so a word on a button looks centred.
        const float height = row.size * font.lineHeight;
        line.bottom = top - height;
        line.baseline = top - (height + row.size * font.capHeight) / 2;
        top -= height * style.lineSpacing;
        size.x = std::max(size.x, row.width);

        float x = line.x;
        for (int i = row.first; i < row.end; ++i) {
            Glyph& glyph = glyphs[size_t(i)];
            glyph.x = x;
            glyph.baseline = line.baseline;
            glyph.line = int(r);
            x += glyph.advance * factor;
            const int link = looks[size_t(glyph.look)].link;
            if (link < 0 || glyph.isNewLine) continue;
            if (links.empty() || links.back().link != link || links.back().area.y != line.bottom) {
                if (glyph.isSpace && i + 1 == row.end) continue;
                links.push_back({link, linkIds[size_t(link)], {glyph.x, line.bottom, 0, height}});
            }
            if (!glyph.isSpace || i + 1 < row.end) links.back().area.w = x - links.back().area.x;
        }
        lines.push_back(line);
    }
}

Vec2 TextLayout::Size() const { return _data->size; }
float TextLayout::UsedFontSize() const { return _data->style.size * _data->factor; }
bool TextLayout::IsCut() const { return _data->isCut; }
std::span<const TextLayout::Line> TextLayout::Lines() const { return _data->lines; }
std::span<const TextLayout::LinkPart> TextLayout::Links() const { return _data->links; }

std::span<const TextLayout::Character> TextLayout::Characters() const {
    const Data& d = *_data;
    if (d.isCharacterListFilled) return d.characters;
    d.isCharacterListFilled = true;
    d.characters.assign(d.text.size(), {});
    const auto isLead = [&](int i) { return (uint8_t(d.text[size_t(i)]) & 0xC0) != 0x80; };
    for (const Data::Glyph& glyph : d.glyphs) {
        if (glyph.line < 0 || glyph.first >= glyph.end) continue;
        const bool isTag = d.looks[size_t(glyph.look)].sprite != nullptr;
        // Several letters may share a glyph, and several glyphs a letter.
        int letters = 0;
        for (int i = glyph.first; i < glyph.end; ++i) letters += isLead(i);
        const float each = glyph.advance * d.factor / float(isTag ? 1 : std::max(1, letters));
        const bool isFirst = d.characters[size_t(glyph.first)].line < 0;
        float x = glyph.x;
        for (int i = glyph.first; i < glyph.end; ++i) {
            Character& character = d.characters[size_t(i)];
            const float advance = isTag ? (i == glyph.first ? each : 0) : isLead(i) ? each : 0;
            if (isFirst) character = {x, glyph.baseline, advance, d.looks[size_t(glyph.look)].size * d.factor, glyph.line};
            else character.advance += advance;
            x += advance;
        }
    }
    // Markup gets the place where the next letter begins or, after the last letter, the place where that letter ends.
    Character next;
    for (size_t i = d.characters.size(); i-- > 0;) {
        Character& character = d.characters[i];
        if (character.line >= 0) {
            if (next.line < 0)
                for (size_t k = i + 1; k < d.characters.size() && !d.isCut; ++k) {
                    d.characters[k] = character;
                    d.characters[k].x += character.advance;
                    d.characters[k].advance = 0;
                }
            next = character;
            next.advance = 0;
        } else if (next.line >= 0) {
            character = next;
        }
    }
    return d.characters;
}

const TextLayout::LinkPart* TextLayout::LinkAt(Vec2 point) const {
    for (const LinkPart& part : _data->links)
        if (part.area.Contains(point)) return &part;
    return nullptr;
}

int TextLayout::CharacterAt(Vec2 point) const {
    const std::span<const Character> all = Characters();
    for (size_t i = 0; i < all.size(); ++i) {
        if (all[i].line < 0 || all[i].advance <= 0) continue;
        const Line& line = _data->lines[size_t(all[i].line)];
        if (Rect{all[i].x, line.bottom, all[i].advance, line.top - line.bottom}.Contains(point)) return int(i);
    }
    return -1;
}

}  // namespace engine

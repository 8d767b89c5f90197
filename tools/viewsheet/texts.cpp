#include "viewsheet/texts.h"

#include <fmt/format.h>

#include <cstdio>

#include "engine/widgets.h"
#include "foundation/ui/view.h"

using namespace engine;

namespace {

constexpr float kReadableHeight = 21;  // the least height of letters, in a window that is 1080 wide

struct ShownText {
    Text* text;
    Rect letters, shown;  // letters: their place on the screen; shown: the part of it that no list or mask hides
    float size;
    View* view;
};

std::string PathOf(const Object& o, const Object& top) {
    return &o == &top || !o.Parent() ? o.Name() : PathOf(*o.Parent(), top) + "/" + o.Name();
}

bool IsTransparent(const Object& o) {
    for (const Object* at = &o; at; at = at->Parent())
        if (at->alpha < 0.2f) return true;
    return false;
}

ShownText Measure(Text& text) {
    const Object& o = text.Owner();
    const TextLayout& layout = text.Layout();
    Rect letters;
    for (const TextLayout::Line& line : layout.Lines()) {
        const Rect one{line.x, std::min(line.top, line.bottom), line.width, std::abs(line.top - line.bottom)};
        letters = letters.IsEmpty() ? one : letters.United(one);
    }
    const Matrix place = o.WorldPlace();
    letters = place.Bounds(letters.Moved(o.LocalRect().Low()));
    Rect shown = letters;
    for (const Object* at = &o; at; at = at->Parent())
        if (at->Get<ScrollView>() || at->Get<Mask>()) shown = shown.Intersected(at->WorldPlace().Bounds(at->LocalRect()));
    return {&text, letters, shown, layout.UsedFontSize() * place.MeanScale(), o.GetAbove<View>()};
}

}  // namespace

void PrintTextsWithLayoutFaults(Object& view, const std::string& heading) {
    std::vector<Text*> texts;
    view.GetAllBelow(texts, false);
    std::vector<ShownText> seen;
    for (Text* text : texts)
        if (!text->text.empty() && !IsTransparent(text->Owner()))
            if (const ShownText one = Measure(*text); !one.shown.IsEmpty()) seen.push_back(one);
    const auto say = [&](const ShownText& one, const std::string& what) {
        fmt::print("{}: {} ({}): \"{}\"\n", heading, what, PathOf(one.text->Owner(), view), one.text->text);
    };
    for (size_t i = 0; i < seen.size(); ++i) {
        const ShownText& one = seen[i];
        const Object& o = one.text->Owner();
        const Rect box = o.WorldPlace().Bounds(o.LocalRect()).Grown(3);
        if (one.text->Layout().IsCut()) say(one, "cut");
        if (one.letters.x < box.x || one.letters.Right() > box.Right())
            say(one, fmt::format("{:.0f} wider than its box", std::max(box.x - one.letters.x, one.letters.Right() - box.Right())));
        else if (one.text->wrap && (one.letters.y < box.y || one.letters.Top() > box.Top())) say(one, "higher than its box");
        if (one.size < kReadableHeight) say(one, fmt::format("only {:.0f} high", one.size));
        for (size_t j = 0; j < i; ++j) {
            const Rect both = one.shown.Intersected(seen[j].shown);
            if (one.view != seen[j].view || one.text->text == seen[j].text->text)
                continue;  // texts of different pages may overlap, because a page covers the one below
            if (both.w > 6 && both.h > 0.4f * std::min(one.shown.h, seen[j].shown.h)) say(one, "lies on \"" + seen[j].text->text + "\"");
        }
    }
}

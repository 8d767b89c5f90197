// In a low window everything is drawn small. What stands there can still be read.
#include <set>

#include "engine/draw/window.h"
#include "support/every_page.h"
#include "uikit/turns.h"

class SmallPrint : public testing::TestWithParam<const char*> {};

TEST_P(SmallPrint, CanBeReadInALowWindow) {
    constexpr float kSmallest = 11;  // pixels
    const engine::Fit window = engine::Fit::For(1366, 768);
    GameTest game({.language = GetParam(), .screen = {engine::DesignWidth, window.designHeight}});
    game.Start();
    for (const auto& play : AfterMonths::All()) play();
    Turns::Clear();
    game.Game().SetSpeed(0);
    std::set<std::string> found;
    const auto read = [&](std::string_view page) {
        std::vector<engine::Text*> texts;
        game.Game().Interface().GetAllBelow(texts, false);
        for (engine::Text* text : texts) {
            if (text->text.empty()) continue;
            const engine::TextLayout& letters = text->Layout();
            if (letters.IsCut() || (text->wrap && letters.Size().y > text->Owner().Size().y + letters.UsedSize() / 2))
                if (found.insert(text->text).second) ADD_FAILURE() << page << " cuts off \"" << text->text << '"';
            const float pixels = letters.UsedSize() * text->Owner().WorldPlace().MeanScale() * window.scale;
            if (pixels <= 0 || pixels >= kSmallest) continue;
            if (const std::string name = text->Owner().Parent()->Name() + "/" + text->Owner().Name(); found.insert(name).second)
                ADD_FAILURE() << page << ": \"" << text->text << "\" (" << name << ") is " << pixels << " pixels high";
        }
    };
    game.Play(1);
    read("home");
    OpenEveryPage(game, read);
}

INSTANTIATE_TEST_SUITE_P(Languages, SmallPrint, testing::Values("en-US", "de-DE"));

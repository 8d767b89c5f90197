// In a low window everything is drawn small, and there is little room. These tests check that texts can still be read and buttons can still be
// touched, and that numbers are written as is usual in the player's language.
#include <regex>
#include <set>

#include "engine/draw/window.h"
#include "support/every_page.h"
#include "uikit/turns.h"

namespace {

// Reports texts that are too small or cut off, and buttons that do not lie in the window, on every page in a low window.
class SmallPrint : public testing::TestWithParam<const char*> {
protected:
    // Reports each fault once, with the page that showed it first.
    void ReportOnce(std::string_view page, const std::string& fault) {
        if (_reportedFaults.insert(fault).second) ADD_FAILURE() << page << ": " << fault;
    }

    // Reports a text that is cut off, too small to read, or has a number in the English style on a German page.
    void CheckText(std::string_view page, engine::Text& text) {
        constexpr float kSmallest = 11;  // the least font size that can be read, in pixels of the window
        static const std::regex english(R"(\d\.\d)"), dateOrVersion(R"(\d\.\d+\.)");
        if (text.text.empty()) return;
        const engine::TextLayout& letters = text.Layout();
        if (letters.IsCut() || (text.wrap && letters.Size().y > text.Owner().Size().y + letters.UsedFontSize() / 2))
            ReportOnce(page, "cut off: \"" + text.text + '"');
        if (GetParam() == std::string_view("de-DE") && std::regex_search(text.text, english) &&
            !std::regex_search(text.text, dateOrVersion))
            ReportOnce(page, "an English number: \"" + text.text + '"');
        const float pixels = letters.UsedFontSize() * text.Owner().WorldPlace().MeanScale() * window.scale;
        if (pixels <= 0 || pixels >= kSmallest) return;
        const std::string name = text.Owner().Parent()->Name() + "/" + text.Owner().Name();
        if (_reportedFaults.insert(name).second)
            ADD_FAILURE() << page << ": \"" << text.text << "\" (" << name << ") is " << pixels << " pixels high";
    }

    // Checks that a button lies in the window. Those in lists and rows are left out, since they can be scrolled into sight.
    void CheckButton(std::string_view page, const engine::Button& button) {
        constexpr float kRim = 16;  // pixels of a button that may lie outside the window
        if (button.Owner().GetAbove<engine::ScrollView>() || button.Owner().GetAbove<engine::Mask>()) return;
        const engine::Rect at = button.Owner().WorldRect();
        const bool coversAll = at.x <= 0 && at.y <= 0 && at.Right() >= engine::DesignWidth && at.Top() >= window.designHeight;
        const bool isInside =
            at.x >= -kRim && at.y >= -kRim && at.Right() <= engine::DesignWidth + kRim && at.Top() <= window.designHeight + kRim;
        if (coversAll || isInside) return;
        ReportOnce(page, button.Owner().Parent()->Name() + "/" + button.Owner().Name() + " is not all in the window");
    }

    const engine::Fit window = engine::Fit::For(1366, 768);

private:
    std::set<std::string> _reportedFaults;
};

}  // namespace

TEST_P(SmallPrint, CanBeReadAndTouchedInALowWindow) {
    GameTest game({.language = GetParam(), .screen = {engine::DesignWidth, window.designHeight}});
    game.Start();
    for (const auto& play : SampleProgress::All()) play();
    Turns::Clear();
    game.Game().SetSpeed(0);
    const auto look = [&](std::string_view page) {
        std::vector<engine::Text*> texts;
        game.Game().Interface().GetAllBelow(texts, false);
        for (engine::Text* text : texts) CheckText(page, *text);
        std::vector<engine::Button*> buttons;
        game.Game().Interface().GetAllBelow(buttons, false);
        for (const engine::Button* button : buttons) CheckButton(page, *button);
    };
    game.Play(1);
    look("home");
    OpenEveryPage(game, look);
}

INSTANTIATE_TEST_SUITE_P(
    Languages, SmallPrint, testing::Values("en-US", "de-DE"), [](const auto& language) { return std::string(language.param, 2); });

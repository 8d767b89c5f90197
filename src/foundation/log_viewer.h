#pragma once
// Shows the newest lines of the log over the game, for devices without a console. Touches go through to the game, except on the button in the
// corner, which hides the lines and shows them again.
#include <deque>

#include "engine/log.h"
#include "engine/widgets.h"

// Shows the last lines of the log on the screen.
class LogViewer : public engine::Component {
public:
    int32_t lines = 24;  // how many are shown
    engine::Ref<engine::Text> _text;
    engine::Ref<engine::Object> _page;    // holds the lines; switched off while they are hidden
    engine::Ref<engine::Button> _corner;  // hides the lines, and shows them again
    DESCRIBE(LogViewer, lines, _text, _page, _corner)

protected:
    void Created() override;
    void Destroyed() override;

private:
    void Show(std::string_view line);
    engine::LogSink _previousSink;  // still gets every line; set again when this viewer is destroyed
    std::deque<std::string> _shownLines;
};

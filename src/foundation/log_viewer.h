#pragma once
// The log on the screen of a device that has no console: the newest lines over the game. Fingers go through it, but for the
// corner that folds it away.
#include <deque>

#include "engine/log.h"
#include "engine/widgets.h"

class LogViewer : public engine::Component {
public:
    int32_t lines = 24;
    engine::Ref<engine::Text> _text;
    engine::Ref<engine::Object> _page;
    engine::Ref<engine::Button> _corner;
    DESCRIBE(LogViewer, lines, _text, _page, _corner)

protected:
    void Created() override;
    void Destroyed() override;

private:
    void Show(std::string_view line);
    engine::LogSink _before;
    std::deque<std::string> _shown;
};

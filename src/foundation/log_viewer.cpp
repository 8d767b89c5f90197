#include "foundation/log_viewer.h"

void LogViewer::Created() {
    Owner().order = 2000;
    _corner->onClick = [this] { _page->SetActive(!_page->ActiveSelf()); };
    _previousSink = engine::SetLogSink([this](engine::LogLevel level, std::string_view line) {
        if (_previousSink) _previousSink(level, line);
        Show(line);
    });
}

void LogViewer::Destroyed() { engine::SetLogSink(std::move(_previousSink)); }

// Adds a line without its markup: the viewer shows all lines in one colour.
void LogViewer::Show(std::string_view line) {
    std::string plain;
    bool mark = false;
    for (const char c : line) {
        if (c == '<') mark = true;
        else if (c == '>' && mark) mark = false;
        else if (!mark) plain += c;
    }
    _shownLines.push_back(std::move(plain));
    while (_shownLines.size() > static_cast<size_t>(lines)) _shownLines.pop_front();
    std::string all;
    for (const std::string& one : _shownLines) all += one + '\n';
    _text->Set(all);
}

#pragma once
#include <functional>
#include <string>
#include <vector>

#include "outside/outside.h"

// Replaces the analytics log by a list, to which each event adds what `note` makes of it, unless that is empty.
inline const std::vector<std::string>& RecordEvents(
    std::function<std::string(std::string_view event, const outside::EventLog::Parameters& parameters)> note) {
    struct EventRecorder : outside::EventLog {
        decltype(note) makeNote;
        std::vector<std::string> notes;
        void Log(std::string_view event, const Parameters& parameters) override {
            if (std::string text = makeNote(event, parameters); !text.empty()) notes.push_back(std::move(text));
        }
        void SetUserProperty(std::string_view, const engine::Value&) override {}
    };
    auto recorder = std::make_unique<EventRecorder>();
    recorder->makeNote = std::move(note);
    const auto& notes = recorder->notes;
    outside::Outside::Get().events = std::move(recorder);
    return notes;
}

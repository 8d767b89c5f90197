#include "app/script.h"

#include <cstdio>
#include <fstream>
#include <map>
#include <set>
#include <sstream>

#include <fmt/format.h>

#include "app/hand.h"
#include "app/session.h"
#include "engine/input.h"

namespace {

// One kind of step: the arguments that follow its name, and what it does. `play` gives what went wrong; empty when nothing did.
struct Step {
    const char* usage;
    std::function<std::string(Session&, SimulatedHand&, std::istringstream&)> play;
};

std::string RestOfLine(std::istringstream& line) {
    std::string rest;
    std::getline(line >> std::ws, rest);
    return rest;
}

// Checks a widget: the line holds its name, then "shown", "hidden" or "text" with the text. Returns what is wrong; empty when nothing is.
std::string Expect(SimulatedHand& hand, std::istringstream& line) {
    std::string name, what;
    if (!(line >> name >> what)) return "expect wants a name and what to expect";
    const bool shown = hand.IsShown(name);
    if (what == "shown") return shown ? "" : hand.Find(name) ? "it is hidden" : "it is not there";
    if (what == "hidden") return shown ? "it is shown" : "";
    if (what != "text") return "expect knows shown, hidden and text";
    const std::string wanted = RestOfLine(line), there = hand.TextOf(name);
    return there == wanted ? "" : fmt::format("there stood \"{}\"", there);
}

// Moves the simulated clock by a time such as "+3h", "+90m" or "-2d". A number without a unit is in seconds.
std::string MoveClock(Session& session, const std::string& by) {
    auto* simulated = dynamic_cast<engine::SimulatedDevice*>(&session.Game().GetDevice());
    if (!simulated) return "only offscreen play can move the clock";
    char* end = nullptr;
    double seconds = std::strtod(by.c_str(), &end);
    if (end == by.c_str()) return "clock wants a time such as +3h";
    const std::map<std::string, double> units{{"", 1}, {"s", 1}, {"m", 60}, {"h", 3600}, {"d", 86400}};
    const auto unit = units.find(end);
    if (unit == units.end()) return "clock knows s, m, h and d";
    simulated->clock = simulated->clock + engine::Duration::FromSeconds(seconds * unit->second);
    return {};
}

const std::map<std::string, Step>& Steps() {
    static const std::map<std::string, Step> steps = {
        {"wait", {"SECONDS",
                     [](Session&, SimulatedHand& hand, std::istringstream& line) -> std::string {
                         double seconds = 0;
                         if (!(line >> seconds) || seconds < 0) return "wait wants seconds";
                         hand.Play(seconds);
                         return {};
                     }}},
        {"until", {"MESSAGE SECONDS",
                      [](Session&, SimulatedHand& hand, std::istringstream& line) -> std::string {
                          std::string name;
                          double seconds = 60;
                          line >> name >> seconds;
                          const auto message = engine::EnumValue<MessageId>(name);
                          if (!message) return fmt::format("there is no message \"{}\"", name);
                          return hand.PlayUntil(*message, seconds) ? "" : fmt::format("it did not come within {} seconds", seconds);
                      }}},
        {"tap", {"NAME", [](Session&, SimulatedHand& hand, std::istringstream& line) { return hand.Tap(RestOfLine(line)); }}},
        {"hold", {"NAME SECONDS",
                     [](Session&, SimulatedHand& hand, std::istringstream& line) {
                         std::string name;
                         double seconds = 0.5;
                         line >> name >> seconds;
                         return hand.Hold(name, seconds);
                     }}},
        {"drag", {"NAME X Y",
                     [](Session&, SimulatedHand& hand, std::istringstream& line) -> std::string {
                         std::string name;
                         engine::Vec2 by;
                         if (!(line >> name >> by.x >> by.y)) return "drag wants a name and how far";
                         return hand.Drag(name, by);
                     }}},
        {"touch", {"X Y",
                      [](Session&, SimulatedHand& hand, std::istringstream& line) -> std::string {
                          engine::Vec2 at;
                          if (!(line >> at.x >> at.y)) return "touch wants a place, as names prints it";
                          hand.Touch(engine::InputEvent::Kind::Down, at);
                          hand.Play(1.0 / 60);
                          hand.Touch(engine::InputEvent::Kind::Up, at);
                          hand.Play(1.0 / 60);
                          return {};
                      }}},
        {"type", {"NAME TEXT",
                     [](Session&, SimulatedHand& hand, std::istringstream& line) {
                         std::string name;
                         line >> name;
                         return hand.Type(name, RestOfLine(line));
                     }}},
        {"names", {"",
                      [](Session&, SimulatedHand& hand, std::istringstream&) -> std::string {
                          for (const auto& [widget, name] : hand.FindReachableWidgets()) {
                              const engine::Vec2 at = widget->Owner().WorldRect().Center();
                              std::printf("%5.0f %5.0f  %s%s\n", at.x, at.y, name.c_str(), widget->IsInteractable() ? "" : " (off)");
                          }
                          return {};
                      }}},
        {"follow",
            {"SECONDS [FOLDER]",
                [seen = std::set<std::string>()](Session& session, SimulatedHand& hand, std::istringstream& line) mutable -> std::string {
                    double seconds = 0;
                    if (!(line >> seconds) || seconds < 0) return "follow wants seconds";
                    const std::filesystem::path folder = RestOfLine(line);
                    std::error_code error;
                    if (!folder.empty()) std::filesystem::create_directories(folder, error);
                    const engine::Game& game = session.Game();
                    bool isDrawn = true;
                    const auto Look = [&](const std::string& what) {
                        std::printf("%7.1f  %s\n", game.UnscaledNow(), what.c_str());
                        if (!folder.empty() && seen.insert(what).second)
                            isDrawn = session.SavePicture(folder / fmt::format("{:04.0f}.png", game.UnscaledNow())) && isDrawn;
                    };
                    for (const double end = game.UnscaledNow() + seconds; isDrawn && game.UnscaledNow() < end && !game.IsQuitting();)
                        hand.DoNextStep(Look);
                    return isDrawn ? "" : "a picture was not drawn";
                }}},
        {"back", {"",
                     [](Session&, SimulatedHand& hand, std::istringstream&) -> std::string {
                         hand.Back();
                         return {};
                     }}},
        {"expect", {"NAME shown | hidden | text TEXT",
                       [](Session&, SimulatedHand& hand, std::istringstream& line) { return Expect(hand, line); }}},
        {"speed", {"N",
                      [](Session& session, SimulatedHand&, std::istringstream& line) -> std::string {
                          double speed = 1;
                          if (!(line >> speed) || speed < 0) return "speed wants a number from 0 on";
                          session.Game().SetSpeed(speed);
                          return {};
                      }}},
        {"pace", {"FRAMES…",
                     [](Session&, SimulatedHand& hand, std::istringstream& line) -> std::string {
                         std::vector<double> pace;
                         for (double each = 0; line >> each && each > 0;) pace.push_back(each);
                         if (!line.eof() || pace.empty()) return "pace wants frames a second: 30, or several numbers for uneven ones";
                         hand.SetFrameRates(std::move(pace));
                         return {};
                     }}},
        {"clock", {"+3h", [](Session& session, SimulatedHand&, std::istringstream& line) { return MoveClock(session, RestOfLine(line)); }}},
        {"pause", {"",
                      [](Session& session, SimulatedHand&, std::istringstream&) -> std::string {
                          session.Game().Pause(true);
                          return {};
                      }}},
        {"resume", {"",
                       [](Session& session, SimulatedHand&, std::istringstream&) -> std::string {
                           session.Game().Pause(false);
                           return {};
                       }}},
        {"picture", {"FILE",
                        [](Session& session, SimulatedHand&, std::istringstream& line) -> std::string {
                            return session.SavePicture(RestOfLine(line)) ? "" : "it was not drawn";
                        }}},
        {"film", {"FOLDER SECONDS",
                     [](Session& session, SimulatedHand&, std::istringstream& line) -> std::string {
                         std::string folder;
                         double every = 0;
                         if (!(line >> folder >> every) || every < 0)
                             return "film wants a folder and how many seconds lie between two pictures";
                         std::error_code error;
                         std::filesystem::create_directories(folder, error);
                         session.Film(folder, every);
                         return {};
                     }}},
    };
    return steps;
}

}  // namespace

bool PlayScript(Session& session, const std::filesystem::path& file) {
    std::ifstream in(file);
    if (!in) {
        std::fprintf(stderr, "%s cannot be read.\n", file.c_str());
        return false;
    }
    SimulatedHand hand(session.Game(), [&session](double seconds) { session.Step(seconds); });
    int number = 0;
    for (std::string text; std::getline(in, text);) {
        ++number;
        std::istringstream line(text);
        std::string name;
        if (!(line >> name) || name[0] == '#') continue;
        const bool may = name == "try" && line >> name;
        const auto step = Steps().find(name);
        const std::string wrong =
            step == Steps().end() ? fmt::format("there is no step \"{}\"", name) : step->second.play(session, hand, line);
        if (wrong.empty()) continue;
        std::fprintf(stderr, "%s:%d: %s\n    %s\n", file.c_str(), number, text.c_str(), wrong.c_str());
        if (may) continue;
        return false;
    }
    return true;
}

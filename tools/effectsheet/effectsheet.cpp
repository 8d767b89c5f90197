// effectsheet: draws what appears in a fight, from its first moment to its last, on one picture. --help says how.
#include <algorithm>
#include <cstdio>

#include "app/command_line.h"
#include "app/register.h"
#include "engine/camera.h"
#include "engine/draw/canvas.h"
#include "engine/draw/window.h"
#include "engine/game.h"
#include "engine/painter.h"
#include "engine/templates.h"
#include "engine/widgets.h"
#include "support/fresh_folder.h"

using namespace engine;

namespace {

struct Arguments {
    std::vector<float> ages{0, 0.1f, 0.2f, 0.35f, 0.6f, 1};  // seconds after an effect's start at which it is drawn
    Vec2 cell{5, 4};                                         // width and height of a cell, in units of the world
    float ground = 0.5f, zoom = 0.5f;  // ground: height of the ground line above a cell's lower edge, in units of the world
    int columns = 1;
    std::string beside, out;        // beside: a puppet that is drawn in each cell, to compare sizes
    std::vector<std::string> keys;  // names of the templates that are drawn
};

// Reads the command line. Returns the exit code if the program has to end at once.
std::optional<int> Read(int count, char** arguments, Arguments& w) {
    CommandLine line(
        "effectsheet [options] out.png key…\n"
        "Draws what appears in a fight: a row for each template of assets/objects, a column for each age.");
    line.Option("--ages", "0,0.1,0.3", "of the columns, in seconds", w.ages)
        .Option("--cell", "5x4", "so many units of the world wide and high",
            [&w](const std::string& v) { return CommandLine::ReadSize(v, w.cell.x, w.cell.y); })
        .Option("--ground", "0.5", "so far above the lower edge of a cell", w.ground)
        .Option("--zoom", "0.5", "of the picture", w.zoom)
        .Option("--beside", "character_spine_e1", "a puppet in each cell, to compare sizes", w.beside)
        .Option("--columns", "1", "so many templates beside each other", w.columns)
        .SetWordCount(2);
    if (const auto end = line.Read(count, arguments)) return end;
    w.out = line.words.front();
    w.keys.assign(line.words.begin() + 1, line.words.end());
    w.columns = std::max(1, w.columns);
    return std::nullopt;
}

// Draws the coloured background of a cell, and the puppet that --beside names.
void LayOutCell(Game& game, const Arguments& w, Vec2 at, bool dark) {
    Object* paper = Object::Make("paper", &game.World());
    paper->order = -1000;
    paper->JumpTo(at + Vec2{0, w.cell.y / 2 - w.ground});
    paper->SetSizeDelta(w.cell * (Object::kUnit * 0.98f));
    paper->Add<Shade>()->color = dark ? Color::FromHex(0x5b4a7c) : Color::FromHex(0xcfe3c0);
    if (w.beside.empty()) return;
    Object* figure = Object::Make("beside", &game.World());
    figure->order = -900;
    figure->JumpTo(at);
    auto* view = figure->Add<PuppetView>();
    if (view->SetPuppet(w.beside)) view->Player().Play(0, "idle", true);
}

}  // namespace

int main(int count, char** words) {
    Arguments w;
    if (const auto end = Read(count, words, w)) return *end;
    const int columns = static_cast<int>(w.ages.size()), rows = (static_cast<int>(w.keys.size()) + w.columns - 1) / w.columns;
    const Vec2 whole = {w.cell.x * static_cast<float>(columns * w.columns), w.cell.y * static_cast<float>(rows)};
    Window window({.offscreen = true,
        .width = static_cast<int>(whole.x * Object::kUnit * w.zoom),
        .height = static_cast<int>(whole.y * Object::kUnit * w.zoom)});
    const FreshFolder folder;
    Game game({.assets = SOURCE_DIR "/assets",
        .art = BINARY_DIR "/art",
        .saves = folder / "saves",
        .cloud = folder / "cloud",
        .screen = {DesignWidth, window.GetFit().designHeight}});
    RegisterGame(game);
    auto* const camera = Object::Make("camera", &game.World())->Add<Camera>();
    const Rect everything = window.GetFit().WholeWindow();
    camera->anchor = {};
    camera->shift = {everything.x, everything.y + everything.h};
    camera->zoom = everything.w / (whole.x * Object::kUnit);
    camera->JumpTo({0, 0});
    struct PlannedObject {  // an effect that will be started
        float age;          // how many seconds the effect has been running when the picture is taken
        std::string key;
        Vec2 place;
    };
    std::vector<PlannedObject> coming;
    for (size_t i = 0; i < w.keys.size(); ++i)
        for (int a = 0; a < columns; ++a) {
            const int column = static_cast<int>(i) / rows * columns + a, row = static_cast<int>(i) % rows;
            const Vec2 place = {(static_cast<float>(column) + 0.5f) * w.cell.x, -static_cast<float>(row + 1) * w.cell.y + w.ground};
            LayOutCell(game, w, place, a % 2);
            coming.push_back({w.ages[static_cast<size_t>(a)], w.keys[i], place});
            if (a > 0) continue;
            Object* label = Object::Make("label", &game.World());
            label->order = 1000;
            label->JumpTo(place + Vec2{0, w.cell.y - w.ground - 0.25f});
            label->SetSizeDelta(Vec2{w.cell.x, 0.5f} * Object::kUnit);
            auto* const text = label->Add<Text>();
            text->fontSize = 22 / w.zoom;
            text->Set(w.keys[i]);
        }
    constexpr float step = 1 / 60.0f;
    float left = *std::max_element(w.ages.begin(), w.ages.end());
    for (; left > -step; left -= step) {
        for (PlannedObject& c : coming)
            if (!c.key.empty() && left <= c.age + step / 2) {
                if (Object* o = game.GetTemplates().Make(c.key, &game.World(), false)) o->JumpTo(c.place), o->SetActive(true);
                c.key.clear();
            }
        if (left > 0) game.Step(step);
    }
    game.Step(step);
    Canvas canvas(window, game.GetFonts());
    canvas.Begin();
    Painter(canvas).Paint(game);
    canvas.End();
    std::string error;
    for (const std::string& missing : game.GetAtlases().MissingSprites()) std::fprintf(stderr, "missing: %s\n", missing.c_str());
    if (!canvas.SavePicture(w.out, &error)) return std::fprintf(stderr, "%s\n", error.c_str()), 1;
    return 0;
}

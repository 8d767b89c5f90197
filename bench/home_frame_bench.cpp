// What a frame like the home screen costs the processor: a stage with scenery and four puppets, six skills, four rows with prices,
// a menu. Painting is measured up to the point where the graphics driver takes over.
#include "engine/draw/canvas.h"
#include "engine/puppet/puppet_player.h"
#include "engine/scenery/background.h"

#include <benchmark/benchmark.h>
#include <ctime>

namespace {

using namespace engine;

// Of this thread alone: Mesa's software renderer keeps the other cores busy.
double ProcessorSeconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

struct Puppet {
    Puppet(Atlases& atlases, const std::string& name) : player(PuppetData::Load(std::string(SOURCE_DIR) + "/assets/puppets/" + name + ".puppet")) {
        for (const std::string& sprite : player.Data()->Sprites()) sprites.push_back(atlases.Find(player.Data()->Sheet(), sprite));
        player.Play(0, player.Data()->FindClip("run") ? "run" : player.Data()->Clips()[0].name, true);
    }
    void Draw(Canvas& canvas, Vec2 place, float scale) {
        quads.clear();
        for (const PuppetPart& part : player.Parts())
            if (part.sprite >= 0) quads.push_back({sprites[size_t(part.sprite)], part.matrix, part.color, part.glow});
        canvas.Save();
        canvas.Transform(Matrix::Place(place, 0, {scale, std::abs(scale)}));
        canvas.Draw(quads);
        canvas.Restore();
    }
    PuppetPlayer player;
    std::vector<const Sprite*> sprites;
    std::vector<Quad> quads;
};

class HomeFrame {
public:
    HomeFrame(int width, int height) : window({.offscreen = true, .width = width, .height = height}) {
        const std::string file = std::string(SOURCE_DIR) + "/assets/backgrounds/bg1.xml";
        const std::vector<std::string> sheets = BackgroundData::ReadAtlases(file);
        const auto find = [&](std::string_view name) -> const Sprite* {
            for (const std::string& sheet : sheets)
                if (const Sprite* const s = atlases.FindOrNone(sheet, name)) return s;
            return nullptr;
        };
        background = BackgroundData::Load(file, [&](std::string_view name) -> std::optional<BackgroundData::Box> {
            const Sprite* const s = find(name);
            if (!s) return {};
            return BackgroundData::Box{-s->pivot.x, -s->pivot.y, s->size.x - s->pivot.x, s->size.y - s->pivot.y};
        });
        for (const std::string& name : background.Names()) scenery.push_back(find(name));
        for (const char* const name : {"character_spine_101", "character_spine_e1", "character_spine_e2", "character_spine_e3"}) puppets.emplace_back(atlases, name);
    }

    void Paint() {
        ++frame;
        next = 0;
        Stage();
        Image("ui/menu_bar", {0, 1756, 1080, 164});
        Image("ui/valance", {0, 1660, 1080, 100});
        Write("Lv.128", {160, 1830, 300, 50}, 34, 0xffe9b8, 3.5f, HorizontalAlign::Left);
        Write("3.42C", {160, 1775, 300, 60}, 46, 0xffffff, 4, HorizontalAlign::Left);
        for (int i = 0; i < 2; ++i) {
            Image("ui/pill", {480.f + float(i) * 290, 1800, i ? 210.f : 265.f, 76});
            Image(i ? "icon_currency/gem" : "icon_currency/gold", {470.f + float(i) * 290, 1800, 76, 76});
            Write(i ? "2450" : "18.7B", {560.f + float(i) * 290, 1800, i ? 110.f : 170.f, 76}, 42, 0xffffff, 4, HorizontalAlign::Right);
        }
        Image("ui/ribbon", {250, 1550, 580, 112});
        Write("Whispering Wood 3-7", {250, 1556, 580, 112}, 42, 0x4a2f2a, 0);
        for (int i = 0; i < 5; ++i) Image(i < 2 ? "ui/pip_done" : i < 4 ? "ui/pip" : "ui/pip_boss", {390.f + float(i) * 60, 1500, 56, 56});
        char hit[] = {'1', char('0' + frame / 7 % 10), '.', char('0' + frame % 10), 'A', 0};  // numbers change all the time
        Write(hit, {600, 1280, 220, 80}, 62, 0xffd84a, 5);
        Write("840", {540, 1230, 140, 60}, 40, 0xffffff, 4);
        Image("ui/panel", {0, 160, 1080, 700});
        for (int i = 0; i < 6; ++i) {
            const float x = 70 + float(i) * 161;
            Image("ui/socket", {x, 860, 134, 138});
            ImageStyle cooling{.color = {0, 0, 0, .5f}, .fill = FillMethod::Radial, .amount = float(frame % 100) / 100};
            canvas.Draw(Find("ui/socket_shade"), Rect{x, 860, 134, 138}, cooling);
        }
        const char* const names[] = {"Attack", "Health", "Recovery", "Attack speed"};
        for (int i = 0; i < 4; ++i) {
            const float y = 680 - float(i) * 150;
            Image("ui/card", {24, y, 1032, 140});
            Image("ui/frame_gold", {44, y + 20, 104, 104});
            Image("icon_currency/gold", {56, y + 32, 80, 80});
            Write(names[i], {170, y + 66, 340, 56}, 44, 0x4a2f2a, 0, HorizontalAlign::Left);
            Write("Lv 214", {170, y + 24, 300, 40}, 32, 0x9a7a5c, 0, HorizontalAlign::Left);
            Write("8.41C", {440, y + 40, 200, 60}, 46, 0x3f7f4a, 0, HorizontalAlign::Right);
            Image(i < 3 ? "ui/button_green" : "ui/button_grey", {686, y + 16, 350, 108});
            Image("icon_currency/gold", {710, y + 40, 64, 64});
            Write("640A", {770, y + 24, 250, 100}, 46, i < 3 ? 0xffffff : 0xff9d8a, 4);
        }
        Image("ui/menu_bar", {0, 0, 1080, 168});
        const char* const tabs[] = {"Hero", "Skills", "Pets", "Dungeon", "Journey", "Shop"};
        for (int i = 0; i < 6; ++i) {
            if (i == 0) Image("ui/menu_tab", {4, 0, 172, 200});
            Image("ui/star", {float(i) * 180 + 42, 62, 96, 96});
            Write(tabs[i], {float(i) * 180, 10, 180, 50}, 32, 0xcfc3e8, 3);
        }
    }

    Atlases atlases{std::string(BINARY_DIR) + "/art"};
    Window window;
    std::vector<std::filesystem::path> files{"/usr/share/fonts/opentype/dosis/Dosis-ExtraBold.otf"};
    Fonts fonts{files, &atlases};
    Canvas canvas{window, fonts};
    int frame = 0;

private:
    void Stage() {
        canvas.Save();
        canvas.Transform(Matrix::Move({0, 1058}));
        const auto place = [&](const BackgroundData::Placed& p) {
            const Quad quad{scenery[size_t(p.name)], Matrix::Place({p.x, p.y}, p.rotation, {p.scaleX, p.scaleY}),
                            {float(p.colour.r) / 255, float(p.colour.g) / 255, float(p.colour.b) / 255, float(p.colour.a) / 255}};
            canvas.Draw({&quad, 1});
        };
        background.Visit(BackgroundData::Part::behindFighters, frame * 3, 1080, frame / 60., place);
        for (size_t i = 0; i < puppets.size(); ++i) {
            puppets[i].player.Advance(1 / 60.f);
            const Vec2 at{i == 0 ? 330.f : 560 + 140 * float(i), 0};
            puppets[i].Draw(canvas, at, i == 0 ? 1.f : -1.f);
            Image("ui/thin_track", {at.x - 60, 320, 120, 16});
            Image("ui/thin_green", {at.x - 57, 323, 80, 10});
        }
        background.Visit(BackgroundData::Part::beforeFighters, frame * 3, 1080, frame / 60., place);
        canvas.Restore();
    }
    const Sprite* Find(const char* path) { return atlases.Find(path); }
    void Image(const char* path, const Rect& area) { canvas.Draw(Find(path), area); }
    void Write(std::string_view text, const Rect& area, float size, uint32_t color, float outline, HorizontalAlign align = HorizontalAlign::Center) {
        if (next == texts.size()) texts.emplace_back();
        TextLayout& layout = texts[next++];
        layout.Set(fonts, text, {.size = size, .color = Color::FromHex(color), .outline = outline, .align = align}, area.Size());
        canvas.Draw(layout, area.Low());
    }

    BackgroundData background;
    std::vector<const Sprite*> scenery;
    std::vector<Puppet> puppets;
    std::vector<TextLayout> texts;
    size_t next = 0;
};

void HomeFramePainted(benchmark::State& state) {
    HomeFrame home(1080, 1920);
    for (int i = 0; i < 60; ++i) home.canvas.Begin(), home.Paint(), home.canvas.End();
    if (const char* const file = std::getenv("PICTURE")) home.canvas.SavePicture(file);
    for (auto _ : state) {
        home.canvas.Begin();
        const double start = ProcessorSeconds();
        home.Paint();
        state.SetIterationTime(ProcessorSeconds() - start);
        home.canvas.End();
    }
    state.counters["batches"] = home.canvas.GetStats().batches;
    state.counters["quads"] = home.canvas.GetStats().quads;
}
BENCHMARK(HomeFramePainted)->UseManualTime()->Unit(benchmark::kMillisecond);

void ChangingNumber(benchmark::State& state) {
    const std::vector<std::filesystem::path> files{"/usr/share/fonts/opentype/dosis/Dosis-ExtraBold.otf"};
    const Fonts fonts(files);
    TextLayout text;
    char number[] = "12.5A";
    for (auto _ : state) {
        number[0] = number[0] == '9' ? '1' : char(number[0] + 1);
        text.Set(fonts, number, {.size = 46, .outline = 4}, {300, 60});
        benchmark::DoNotOptimize(text.Size());
    }
}
BENCHMARK(ChangingNumber)->Unit(benchmark::kMicrosecond);

}  // namespace

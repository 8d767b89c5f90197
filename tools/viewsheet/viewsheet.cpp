// viewsheet: draws pages and widgets into pictures, so that nobody has to play until they open. --help lists the options.
#include <SDL.h>
#include <fmt/format.h>

#include <cstdio>
#include <filesystem>
#include <sstream>

#include "app/command_line.h"
#include "app/register.h"
#include "engine/camera.h"
#include "engine/draw/canvas.h"
#include "engine/draw/window.h"
#include "engine/game.h"
#include "engine/painter.h"
#include "engine/templates.h"
#include "engine/widgets.h"
#include "foundation/localize_service.h"
#include "foundation/time_service.h"
#include "foundation/ui/ui_service.h"
#include "outside/outside.h"
#include "support/fresh_folder.h"
#include "support/sign_in.h"
#include "uikit/menu_messages.h"
#include "uikit/sheet_custom_menu_bar_controller.h"
#include "uikit/turns.h"
#include "viewsheet/feature_views.h"
#include "viewsheet/texts.h"

namespace fs = std::filesystem;
using namespace engine;

namespace {

struct Options {
    std::vector<std::string> sizes{"1080x1920"}, languages{"en"}, views;
    std::string background = "bg1", set;  // set: changes to texts and images, for ChangeWidgets()
    double seconds = 0.5;                 // how long a view is open before its picture is taken
    int rewards = 12;                     // sample rewards in each view that shows some
    // end: the player owns everything, at its last level.
    bool hasMonthsOfProgress = false, end = false, printsTextsWithLayoutFaults = false;
    fs::path player;  // a folder with a player's saves and cloud
    fs::path out, assets = SOURCE_DIR "/assets", art = BINARY_DIR "/art";
};

std::vector<std::string> Split(const std::string& text, char at) {
    std::vector<std::string> parts;
    std::istringstream in(text);
    for (std::string part; std::getline(in, part, at);) parts.push_back(part);
    return parts;
}

void PutFighter(Game& game, const std::string& puppet, const std::string& clip, Vec2 position) {
    Object* o = Object::Make(puppet, &game.World());
    o->JumpTo(position);
    o->SetScale(0.75f);
    auto* view = o->Add<PuppetView>();
    view->SetPuppet(puppet);
    view->Player().Play(0, clip, true);
}

// Puts a backdrop, the hero and three foes into the world, to be seen behind the views.
void SetStage(Game& game, const std::string& background) {
    Object* backdrop = Object::Make("backdrop", &game.World());
    backdrop->Add<Backdrop>()->Show(background);
    Object::Make("camera", &game.World())->Add<Camera>()->anchor.x = 0.35f;
    PutFighter(game, "character_spine_101", "idle", {0, 0});
    PutFighter(game, "character_spine_e1", "run", {2.7f, 0.2f});
    PutFighter(game, "character_spine_e2", "run", {4, -0.3f});
    PutFighter(game, "character_spine_e3", "run", {5.2f, 0.1f});
}

// Changes texts and images of the open view, or shows and hides parts: "levelTxt=Lv. 12;dot=off".
void ChangeWidgets(Game& game, const std::string& what) {
    for (const std::string& one : Split(what, ';')) {
        const size_t equals = one.find('=');
        Object* o = game.Interface().Find(one.substr(0, equals));
        if (!o || equals == one.npos) {
            std::fprintf(stderr, "nothing to set with \"%s\"\n", one.c_str());
            continue;
        }
        const std::string value = one.substr(equals + 1);
        if (value == "on" || value == "off") o->SetActive(value == "on");
        else if (Text* text = o->Get<Text>()) text->Set(value);
        else if (Image* image = o->Get<Image>()) image->SetSprite(value);
    }
}

void GiveMonthsOfProgress(Game& game) {
    const auto lookAtTheClock = [&game] {  // research waits for the time server's answer
        TimeService::CheckUpdateSyncTimeServer();
        for (int i = 0; i < 6; ++i) game.Step(1.0 / 60);
    };
    lookAtTheClock();
    for (const auto& play : SampleProgress::All()) play();
    auto& clock = static_cast<SimulatedDevice&>(game.GetDevice()).clock;
    clock = clock + Duration::FromSeconds(3 * 3600);  // three hours pass while the player is away
    lookAtTheClock();
}

void SignInNow(Game& game) {
    Task<> signedIn = SignIn();
    while (!signedIn.IsDone()) {
        outside::Outside::Get().http->Update();
        game.Step(1.0 / 60);
    }
    signedIn.await_resume();  // throws the task's error, if it has one
}

// The arguments to open a view with: those that its feature has registered, else sample rewards for a view that shows rewards, else none.
Args SampleArgs(const std::string& key, int rewards) {
    if (const auto sample = ViewArguments::All().find(key); sample != ViewArguments::All().end()) return sample->second();
    if (key.find("reward") != std::string::npos) return {SampleRewards(rewards)};
    return {};
}

// Goes to a tab of a page that is already open, as in "screen_main_menu sheet_hero sheet_trait". False if no open page has it.
bool OpenTab(Game& game, SheetType page) {
    for (int i = 0; i < 30; ++i) game.Step(1.0 / 60);
    std::vector<SheetCustomMenuBarController*> bars;
    game.Interface().GetAllBelow(bars, false);
    for (SheetCustomMenuBarController* bar : bars)
        if (bar->IsSheetTypeInThis(page)) return bar->GoToSheet(page, -1), true;
    return false;
}

// Opens a view as the game does. Any other template is only created.
void Open(Game& game, const std::string& key, int rewards) {
    if (const auto place = EnumValue<SheetType>(key); place && game.Interface().Find("screen_main_menu")) {
        if (!OpenTab(game, *place)) Pub(nullptr, MessageId::go_to_main_menu_sheet, GotoMainMenuSheet{*place});
        return;
    }
    Object* probe = game.GetTemplates().Make(key, &game.Interface(), false);
    if (!probe) return;
    const bool isModal = probe->Get<Modal>(), isScreen = probe->Get<Screen>(), isActivity = probe->Get<Activity>();
    probe->Destroy();
    const Args args = SampleArgs(key, rewards);
    if (isModal) ModalContainer::Find(UiConstant::Modals)->Push({{key, false}}, args);
    else if (isScreen) ScreenContainer::Find(UiConstant::Screens)->Push({{key, false}}, args);
    else if (isActivity) ActivityContainer::Find(UiConstant::ActivitiesNotification)->Show({key, false}, args);
    else if (Object* made = game.GetTemplates().Make(key, &game.Interface()))
        if (auto* sheet = made->Get<Sheet>()) sheet->Initialize(args).Forget(), sheet->WillEnter(args).Forget();
    if (key == "activity_toast_notification") UIService::ShowToastNotification(LocalizeService::GetLocalizedString("logic_code_6"));
    if (key == "activity_toast_power") UIService::ShowToastPowerChange(BigNumber(UnitType::B, 1.25f));
    if (key == "activity_toast_short_reward") UIService::ShowToastRewards(SampleRewards(std::min(5, rewards)));
}

bool Draw(const Options& options, const std::string& size, const std::string& language, const fs::path& out) {
    int width = 1080, height = 1920;
    std::sscanf(size.c_str(), "%dx%d", &width, &height);
    auto device = std::make_shared<SimulatedDevice>();
    device->culture = language;
    const FreshFolder folder;
    if (!options.player.empty()) fs::copy(options.player, folder.path, fs::copy_options::recursive);
    Window window({.offscreen = true, .width = width, .height = height});
    Game game({.assets = options.assets,
        .art = options.art,
        .saves = folder / "saves",
        .cloud = folder / "cloud",
        .device = device,
        .screen = {DesignWidth, window.GetFit().designHeight}});
    RegisterGame(game);
    LocalizeService::Initialize().Forget();
    Turns::HoldWhile([] { return true; });  // keeps pages of rewards and offers from opening over the view
    if (!options.player.empty()) SignInNow(game);
    SetStage(game, options.background);
    if (options.hasMonthsOfProgress || options.end) GiveMonthsOfProgress(game);
    if (options.end) GiveEverythingAtLastLevel();
    ScreenNavigatorLauncher::Launch();
    game.GetTemplates().Make("window_house", &game.Interface());
    for (const std::string& view : options.views) Open(game, view, options.rewards);
    ChangeWidgets(game, options.set);
    for (double t = 0; t < options.seconds; t += 1.0 / 60) game.Step(1.0 / 60);
    if (options.printsTextsWithLayoutFaults)
        return PrintTextsWithLayoutFaults(game.Interface(), size + " " + language + " " + options.views.back()), true;
    Canvas canvas(window, game.GetFonts());
    std::string error;
    for (int i = 0; i < 2; ++i) {  // the first frame only starts to load the pictures
        canvas.Begin();
        Painter(canvas).Paint(game);
        canvas.End();
        SDL_Delay(100);
    }
    const bool isSaved = canvas.SavePicture(out, &error);
    if (!isSaved) std::fprintf(stderr, "%s\n", error.c_str());
    for (const std::string& missing : game.GetAtlases().MissingSprites()) std::fprintf(stderr, "missing: %s\n", missing.c_str());
    for (const auto& problem : canvas.TakeProblems()) std::fprintf(stderr, "%s\n", problem.c_str());
    return isSaved;
}

}  // namespace

int main(int count, char** values) {
    Options options;
    bool withWidgets = false;
    CommandLine line(
        "viewsheet [options] out.png template…\nviewsheet out.png --widgets\n"
        "Draws views one above the other, over a stage, with sample contents. Of several sizes or languages each gets a picture of its "
        "own.");
    line.Option("--sizes", "1080x1920,1080x2400", "of the window", options.sizes)
        .Option("--languages", "en,de", "of the texts", options.languages)
        .Option("--background", "bg1", "the stage behind them", options.background)
        .Option("--set", "name=text;name=off", "what a text says, an image shows, or whether it is there", options.set)
        .Option("--seconds", "0.5", "how long they have been open", options.seconds)
        .Option("--rewards", "12", "so many in what is shown with rewards", options.rewards)
        .Switch("--late", "as a player sees them after some months", options.hasMonthsOfProgress)
        .Switch("--end", "with everything at its last level", options.end)
        .Option("--player", "FOLDER/day_60", "as somebody sees them whose saves playcurve has left there", options.player)
        .Switch("--texts", "draws nothing, but names the texts that are cut, lie on another or are too small",
            options.printsTextsWithLayoutFaults)
        .Switch("--widgets", "every widget in every state", withWidgets)
        .Option("--assets", "FOLDER", "where the views are", options.assets)
        .Option("--art", "FOLDER", "the built pictures", options.art)
        .SetWordCount(1);
    if (const auto end = line.Read(count, values)) return *end;
    options.out = line.words.front();
    options.views.assign(line.words.begin() + 1, line.words.end());
    if (withWidgets) options.views.emplace_back("developer_widgets");
    if (options.views.empty()) return std::fprintf(stderr, "Which views? --help says more.\n"), 2;
    bool allSaved = true;
    for (const auto& size : options.sizes)
        for (const auto& language : options.languages) {
            fs::path out = options.out;
            if (options.sizes.size() * options.languages.size() > 1)
                out.replace_filename(fmt::format("{}_{}_{}.png", out.stem().string(), size, language));
            allSaved &= Draw(options, size, language, out);
        }
    return allSaved ? 0 : 1;
}

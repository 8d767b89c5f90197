// Draws views and widgets to pictures, without playing up to them:
//
//   widgetsheet out.png modal_pop_up_confirm            one view as it opens, with sample contents
//   widgetsheet out.png --widgets                       every widget in every state
//   widgetsheet out.png --size 1080x2400 --wait 2 --language de-DE sheet_hero
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <map>
#include <string>

#include "app/register.h"
#include "engine/draw/canvas.h"
#include "engine/painter.h"
#include "engine/templates.h"
#include "foundation/localize_service.h"
#include "home/uikit/popups.h"
#include "home/uikit/rewards.h"
#include "home/unlock/feature_type.h"

static std::vector<ResourceItem> SampleRewards(int count) {
    std::vector<ResourceItem> rewards{{MoneyType::gold, BigNumber(UnitType::C, 12.5f)}, {MoneyType::gem, BigNumber(UnitType::normal, 1500)}};
    for (int i = 0; i < count - 2; ++i) {
        constexpr ResourceType kinds[] = {ResourceType::gear_weapon, ResourceType::gear_armor, ResourceType::skill, ResourceType::hero, ResourceType::gacha_chest};
        rewards.emplace_back(kinds[i % 5], i % 5 < 2 ? 1 + i * 3 % 21 : i % 5 == 4 ? 1 : 101 + i / 5, 1 + i * i);
    }
    return rewards;
}

// What a view that needs something gets.
static Args SampleArgs(const std::string& key) {
    const auto text = [](const char* k) { return LocalizeService::GetLocalizedString(k); };
    if (key == "modal_pop_up_confirm") return {ModalConfirmData{text("notice"), "Fold all five blades into one better blade?", {}, {}, text("confirm"), text("no")}};
    if (key == "modal_pop_up_warning") return {ModalConfirmData{text("warning"), text("are_you_sure_to_quit"), {}, {}, text("confirm"), text("cancel")}};
    if (key == "modal_sweep_confirm") return {SweepConfirmData{text("sweep"), "Run through the gold dungeon without a fight.", text("sweep"), {ResourceType::money, static_cast<int>(MoneyType::dungeon_gold_key), 3}, 2, {}}};
    if (key == "modal_on_unlock_feature") return {FeatureType::pet};
    if (key == "modal_show_rewards_roulette") return {SampleRewards(2)[1]};
    if (key.find("reward") != std::string::npos) return {SampleRewards(12)};
    return {};
}

int main(int count, char** words) {
    std::string out, key, language;
    int width = 1080, height = 1920;
    double wait = 1;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        const auto next = [&] { return i + 1 < count ? words[++i] : ""; };
        if (word == "--size") std::sscanf(next(), "%dx%d", &width, &height);
        else if (word == "--wait") wait = std::atof(next());
        else if (word == "--language") language = next();
        else if (word == "--widgets") key = "developer_widgets";
        else if (out.empty()) out = word;
        else key = word;
    }
    if (key.empty()) return std::puts("widgetsheet out.png [--size 1080x1920] [--wait seconds] [--language de-DE] VIEW | --widgets"), 2;

    auto device = std::make_shared<engine::PaperDevice>();
    if (!language.empty()) device->culture = language;
    const auto folder = std::filesystem::temp_directory_path() / "lampfolk_widgetsheet";
    engine::Window window({.offscreen = true, .width = width, .height = height});
    engine::Game game({.assets = SOURCE_DIR "/assets", .art = BINARY_DIR "/art", .saves = folder / "saves", .cloud = folder / "cloud", .device = device,
                       .screen = {engine::DesignWidth, window.GetFit().designHeight}});
    RegisterGame(game);
    LocalizeService::Initialize().Forget();
    ScreenNavigatorLauncher::Launch();
    engine::Canvas canvas(window, game.GetFonts());

    // Shown as the navigator would, wherever it belongs.
    Object* probe = game.GetTemplates().Make(key, &game.Interface(), false);
    if (!probe) return 1;
    const bool isModal = probe->Get<Modal>(), isScreen = probe->Get<Screen>(), isActivity = probe->Get<Activity>();
    probe->Destroy();
    const Args args = SampleArgs(key);
    if (isModal) ModalContainer::Find(UiConstant::Modals)->Push({{key}}, args);
    else if (isScreen) ScreenContainer::Find(UiConstant::Screens)->Push({{key, wait < 0.7}}, args);  // soon enough, the curtain is still seen
    else if (isActivity) ActivityContainer::Find(UiConstant::ActivitiesNotification)->Show({key}, args);
    else {
        Object* made = game.GetTemplates().Make(key, &game.Interface());
        if (auto* sheet = made->Get<Sheet>()) sheet->Initialize(args).Forget();
    }
    if (key == "activity_toast_notification") UIService::ShowToastNotification(LocalizeService::GetLocalizedString("logic_code_6"));
    if (key == "activity_toast_power") UIService::ShowToastPowerChange(BigNumber(UnitType::B, 1.25f));
    if (key == "activity_toast_short_reward") UIService::ShowToastRewards(SampleRewards(5));

    const auto paint = [&] {
        canvas.Begin();
        engine::Painter(canvas).Paint(game);
        canvas.End();
    };
    for (double t = 0; t < wait; t += 1.0 / 60) game.Step(1.0 / 60);
    paint();
    paint();  // pictures that were still being read are there now
    std::string error;
    if (!canvas.SavePicture(out, &error)) return std::fprintf(stderr, "%s\n", error.c_str()), 1;
    for (const std::string& missing : game.GetAtlases().Missing()) std::fprintf(stderr, "missing: %s\n", missing.c_str());
    return 0;
}

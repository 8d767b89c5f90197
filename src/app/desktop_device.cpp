#include "app/desktop_device.h"

#include <SDL.h>
#include <ifaddrs.h>
#include <net/if.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>

#include "engine/dates.h"
#include "engine/game.h"
#include "engine/log.h"
#include "foundation/localize_service.h"

using namespace std::chrono;

engine::DateTime DesktopDevice::UtcNow() {
    return {engine::DateTime::kUnixEpoch +
            duration_cast<duration<int64_t, std::ratio<1, 10'000'000>>>(system_clock::now().time_since_epoch()).count()};
}

engine::DateTime DesktopDevice::LocalNow() { return engine::LocalTime(UtcNow()); }

// Whether any network interface besides the loopback is up and running.
bool DesktopDevice::HasNetwork() {
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return true;
    bool found = false;
    for (const ifaddrs* one = all; one; one = one->ifa_next)
        found = found || (!(one->ifa_flags & IFF_LOOPBACK) && (one->ifa_flags & IFF_UP) && (one->ifa_flags & IFF_RUNNING) &&
                             one->ifa_addr && one->ifa_addr->sa_family != AF_PACKET);
    freeifaddrs(all);
    return found;
}

std::string DesktopDevice::Culture() {
    if (!_language.empty()) return _language;
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(name); value && *value) {
            std::string code(value);
            code.resize(std::min(code.find_first_of(".@"), code.size()));
            for (char& c : code)
                if (c == '_') c = '-';
            if (code != "C" && code != "POSIX") return code;
        }
    return "en-US";
}

float DesktopDevice::BatteryLevel() {
    int percent = -1;
    SDL_GetPowerInfo(nullptr, &percent);
    return percent < 0 ? 1 : static_cast<float>(percent) / 100;
}

bool DesktopDevice::IsCharging() { return SDL_GetPowerInfo(nullptr, nullptr) != SDL_POWERSTATE_ON_BATTERY; }
void DesktopDevice::SetClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

std::string DesktopDevice::Clipboard() {
    char* text = SDL_GetClipboardText();
    std::string result = text ? text : "";
    SDL_free(text);
    return result;
}

// The file of a page of the game's own website, which comes with the game because nobody operates that website. Empty for all other
// addresses.
static std::string LocalPageFile(const std::string& webAddress) {
    constexpr std::string_view kOwn = "https://lampfolk.example/";
    if (!webAddress.starts_with(kOwn)) return {};
    const std::string name = webAddress.substr(kOwn.size());
    if (!std::ranges::all_of(name, [](char c) { return c >= 'a' && c <= 'z'; })) return {};
    const auto file = engine::Game::Current().GetOptions().assets / "pages" / LocalizeService::GetSelectedLocale().code / (name + ".html");
    return std::filesystem::exists(file) ? std::filesystem::absolute(file).string() : std::string();
}

void DesktopDevice::OpenLink(const std::string& webAddress) {
    if (!webAddress.starts_with("https://") && !webAddress.starts_with("http://")) return engine::LogError("only web addresses are opened");
    const std::string own = LocalPageFile(webAddress);
    if (SDL_OpenURL((own.empty() ? webAddress : own).c_str()) != 0) engine::LogError("the browser does not open: {}", SDL_GetError());
}

void DesktopDevice::KeepAwake(bool on) { on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }

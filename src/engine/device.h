#pragma once
// What the game may know of the machine it runs on, and ask of it. The player's build answers with the real machine, tests and
// offscreen play with set values.
#include <functional>
#include <string>

#include "engine/time.h"

namespace engine {

// The phone or computer on which the game runs: its clock, network, battery and clipboard.
class Device {
public:
    virtual ~Device() = default;
    virtual DateTime UtcNow() = 0;                    // the machine's own clock, right or wrong
    virtual DateTime LocalNow() { return UtcNow(); }  // in the player's time zone
    virtual bool HasNetwork() = 0;
    virtual std::string Culture() = 0;          // the player's language and region, such as "de-DE"
    virtual float BatteryLevel() { return 1; }  // 0 to 1
    virtual bool IsCharging() { return true; }
    virtual void SetClipboard(const std::string& text) = 0;
    virtual std::string Clipboard() = 0;
    virtual void OpenLink(const std::string& webAddress) = 0;  // only http and https, checked by the caller too
    virtual void KeepAwake(bool on) {}
};

// A simulated machine for tests and offscreen play. Its clock advances with the steps of the game; everything else is a plain value to set.
class SimulatedDevice : public Device {
public:
    DateTime clock = DateTime::FromUnixSeconds(1'767'225'600);  // 2026-01-01; moved on by the game's steps
    bool network = true;
    std::string culture = "en-US", clipboard, openedLink;
    float battery = 1;  // 0 to 1
    bool charging = true;

    DateTime UtcNow() override { return clock; }
    bool HasNetwork() override { return network; }
    std::string Culture() override { return culture; }
    float BatteryLevel() override { return battery; }
    bool IsCharging() override { return charging; }
    void SetClipboard(const std::string& text) override { clipboard = text; }
    std::string Clipboard() override { return clipboard; }
    void OpenLink(const std::string& webAddress) override { openedLink = webAddress; }
};

}  // namespace engine

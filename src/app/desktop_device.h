#pragma once
// The real machine: its clock, network, language, clipboard and browser.
#include "engine/device.h"

class DesktopDevice : public engine::Device {
public:
    explicit DesktopDevice(std::string language = {}) : _language(std::move(language)) {}
    engine::DateTime UtcNow() override;
    engine::DateTime LocalNow() override;
    bool HasNetwork() override;
    std::string Culture() override;  // the player's language and region, such as "de-DE"
    float BatteryLevel() override;
    bool IsCharging() override;
    void SetClipboard(const std::string& text) override;
    std::string Clipboard() override;
    void OpenLink(const std::string& webAddress) override;
    void KeepAwake(bool on) override;

private:
    std::string _language;  // used in place of the system's language; empty: the system's counts
};

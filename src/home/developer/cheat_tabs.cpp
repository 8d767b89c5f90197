#include "home/developer/cheat_tabs.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "economy/resource_service.h"
#include "foundation/ui/ui_service.h"

// ---------------------------------------------------------------- what was typed

const std::string& CheatInputs::Text(std::string_view field) const {
    static const std::string none;
    const auto found = _texts.find(field);
    return found == _texts.end() ? none : found->second;
}

std::optional<int> CheatInputs::GetInteger(std::string_view field, std::string_view toast) const {
    std::string_view text = Text(field);
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
    if (text.starts_with('+')) text.remove_prefix(1);
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error == std::errc() && end == text.data() + text.size() && !text.empty()) return number;
    if (!toast.empty()) UIService::ShowToastNotification(std::string(toast));
    return std::nullopt;
}

double CheatInputs::GetRealOr1(std::string_view field) const {
    const std::string& text = Text(field);
    char* end = nullptr;
    const double number = std::strtod(text.c_str(), &end);
    return end == text.c_str() || *end || !std::isfinite(number) ? 1.0 : number;
}

// ---------------------------------------------------------------- the tabs

CheatTab::Field CheatTab::MakeChoiceField(const char* name, std::span<const engine::EnumInfo::Member> all) {
    std::vector<engine::EnumInfo::Member> members(all.begin(), all.end());
    std::ranges::stable_sort(members, {}, [](const auto& member) { return static_cast<uint32_t>(member.value); });
    Field field{name};
    for (const auto& member : members) field.options.emplace_back(member.name);
    return field;
}

void CheatTab::Give(const std::vector<ResourceItem>& rewards) {
    const auto opened = ResourceService::GetRewardConverted(rewards);
    ResourceService::AddAll(opened, EarnSource::cheat, "", ResourceFromType::cheat);
    UIService::ShowRewards(opened);
}

const std::vector<CheatTab>& GetCheatTabs() {
    struct Tabs {
        std::vector<CheatTab> all;
        Tabs() {
            for (const auto& tabs :
                {EconomyTabs, HeroesTabs, GrowthTabs, CampaignTabs, SidemodesTabs, EventsTabs, ShopTabs, QuestsTabs, PlayerTabs})
                for (CheatTab& tab : tabs()) all.push_back(std::move(tab));
        }
    };
    return Singleton::Of<Tabs>().all;
}

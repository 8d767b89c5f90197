#pragma once
// What the developers' panel can do: a row for each tab, with its fields and what its buttons call. Scripts find a button or field by the names
// in these rows, for example as modal_cheat/CheatMoney/addMoneyBtn.
#include <functional>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/describe.h"

struct ResourceItem;

// What stands in a tab's fields when a button is pressed.
class CheatInputs {
public:
    using Texts = std::map<std::string, std::string, std::less<>>;
    explicit CheatInputs(Texts texts) : _texts(std::move(texts)) {}
    const std::string& Text(std::string_view field) const;
    // The field as a whole number of 32 bits. Nothing if it is not one; then `toast` is shown, unless it is empty.
    std::optional<int> GetInteger(std::string_view field, std::string_view toast = {}) const;
    int GetIntegerOr1(std::string_view field) const { return GetInteger(field).value_or(1); }
    double GetRealOr1(std::string_view field) const;
    bool IsOn(std::string_view toggle) const { return Text(toggle) == "on"; }
    template <class E>
    E GetChoice(std::string_view field) const {
        return engine::EnumValue<E>(Text(field)).value_or(E{});
    }

private:
    Texts _texts;  // the text in each field, by the field's name
};

struct CheatTab {
    struct Field {
        std::string name;
        std::vector<std::string> options;  // the choices of a drop-down list; empty: the field is typed into
    };
    struct Button {
        std::string name, label;
        std::function<void(const CheatInputs&)> press;
    };
    std::string name;
    std::vector<Field> fields;
    std::vector<Button> buttons;

    template <class E>
    static Field MakeChoiceField(const char* name) {
        return MakeChoiceField(name, engine::EnumMembers<E>());
    }
    static Field MakeChoiceField(const char* name, std::span<const engine::EnumInfo::Member> all);
    static void Give(const std::vector<ResourceItem>& rewards);
};

// The tabs of each part of the game. Each function has a file of its own in tabs/.
std::vector<CheatTab> EconomyTabs(), HeroesTabs(), GrowthTabs(), CampaignTabs(), SidemodesTabs(), EventsTabs(), ShopTabs(), QuestsTabs(),
    PlayerTabs();

const std::vector<CheatTab>& GetCheatTabs();

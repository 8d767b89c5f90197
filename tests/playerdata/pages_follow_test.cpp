// A page that is open shows what is, whatever happens meanwhile: the stage above it wins and pays quests, and midnight comes. So it
// reads as if it had been opened a moment ago.
#include <regex>

#include "economy/resource_service.h"
#include "support/every_page.h"
#include "uikit/turns.h"

namespace {

void PaySomeOfEverything() {
    std::vector<ResourceItem> rewards;
    for (const auto& money : engine::EnumMembers<MoneyType>())
        if (money.value >= 0) rewards.emplace_back(static_cast<MoneyType>(money.value), BigNumber(UnitType::normal, 500));
    for (const ResourceType kind : {ResourceType::skill, ResourceType::pet}) rewards.emplace_back(kind, 101, 200);
    for (const ResourceType kind : {ResourceType::gear_weapon, ResourceType::gear_armor}) rewards.emplace_back(kind, 1, 200);
    ResourceService::AddAll(ResourceService::GetRewardConverted(rewards), EarnSource::quest, "");
}

struct Widget {
    std::string name, says;
    friend bool operator==(const Widget&, const Widget&) = default;
};

// All that is written there, and which buttons answer. Countdowns and shares of a moment go on by themselves.
std::vector<Widget> Read(engine::Object& page) {
    static const std::regex clocks("[0-9]+(:[0-9]{2})+|[0-9]+[.][0-9]{2}%");
    std::vector<Widget> all;
    std::vector<engine::Text*> texts;
    page.GetAllBelow(texts, false);
    for (const engine::Text* text : texts)
        if (text->Owner().IsActive())
            all.push_back({text->Owner().Parent()->Name() + "/" + text->Owner().Name(), std::regex_replace(text->Get(), clocks, "…")});
    std::vector<engine::Button*> buttons;
    page.GetAllBelow(buttons, false);
    for (const engine::Button* button : buttons)
        if (button->Owner().IsActive()) all.push_back({button->Owner().Name(), button->interactable ? "answers" : "rests"});
    return all;
}

using Pages = std::map<std::string, std::vector<Widget>>;

// What each page shows after one more of these has happened: while it was open, or before.
Pages ReadPages(bool isOpen, const std::function<void(GameTest&)>& happen) {
    GameTest game;
    game.Start();
    for (const auto& play : AfterMonths::All()) play();
    Turns::Clear();
    game.Game().SetSpeed(0);
    game.Play(1);
    Pages pages;
    if (!isOpen) happen(game);
    OpenEveryPage(game, [&](std::string_view name) {
        if (isOpen) happen(game);
        game.Play(1);
        if (engine::Object* const page = game.Find(name)) pages[std::string(name)] = Read(*page);
        if (!isOpen) happen(game);
        game.Play(1);
    });
    return pages;
}

void ExpectThatPagesFollow(const std::function<void(GameTest&)>& happen) {
    const Pages open = ReadPages(true, happen), fresh = ReadPages(false, happen);
    EXPECT_GT(fresh.size(), 60u);
    for (const auto& [page, expected] : fresh) {
        if (!open.contains(page)) {
            ADD_FAILURE() << page << " went";
            continue;
        }
        const auto& shown = open.at(page);
        for (size_t i = 0; i < std::max(shown.size(), expected.size()); ++i) {
            const Widget is = i < shown.size() ? shown[i] : Widget(), should = i < expected.size() ? expected[i] : Widget();
            if (is == should) continue;
            ADD_FAILURE() << page << ": " << is.name << " shows \"" << is.says << "\" and not " << should.name << " \"" << should.says
                          << '"';
            break;
        }
    }
}

}  // namespace

TEST(OpenPages, ShowWhatHasJustCome) {
    ExpectThatPagesFollow([](GameTest&) { PaySomeOfEverything(); });
}

TEST(OpenPages, ShowTheNewDay) {
    ExpectThatPagesFollow([](GameTest& game) {
        engine::DateTime& clock = game.Device().clock;
        clock = clock.Midnight() + Duration::FromDays(1);
    });
}

// An open page follows what happens meanwhile: fights are won, quests are paid, midnight comes. It has to read as if it had just been opened.
#include <regex>
#include <set>

#include "economy/resource_service.h"
#include "support/every_page.h"
#include "uikit/turns.h"

namespace {

void GiveSomeOfEverything() {
    std::vector<ResourceItem> rewards;
    for (const auto& money : engine::EnumMembers<MoneyType>())
        if (money.value >= 0) rewards.emplace_back(static_cast<MoneyType>(money.value), BigNumber(UnitType::normal, 500));
    for (const ResourceType kind : {ResourceType::skill, ResourceType::pet}) rewards.emplace_back(kind, 101, 200);
    for (const ResourceType kind : {ResourceType::gear_weapon, ResourceType::gear_armor}) rewards.emplace_back(kind, 1, 200);
    ResourceService::AddAll(ResourceService::GetRewardConverted(rewards), EarnSource::main_quest, "");
}

// A text or a button of a page. `says` is the text, or for a button "answers" if it can be pressed, otherwise "rests".
struct Widget {
    std::string name, says;
    friend bool operator==(const Widget&, const Widget&) = default;
};

// All texts of a page, and which buttons can be pressed. Countdowns and percentages that change all the time are left out.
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

std::vector<Widget> ReadAfterReopening(GameTest& game, std::string_view name) {
    const auto modal = engine::EnumValue<ModalType>(name);
    if (!modal) {
        game.Find(name)->Get<Sheet>()->WillEnter({}).Forget();
        game.Play(0.5);
        return Read(*game.Find(name));
    }
    const auto sample = ViewArguments::All().find(std::string(name));
    UIService::OpenModal(*modal, sample == ViewArguments::All().end() ? Args() : sample->second(), {.playAnimation = false});
    game.Play(0.5);
    const engine::Object* const opened = game.Find(name);
    const auto all = opened ? Read(*game.Find(name)) : std::vector<Widget>();
    UIService::CloseModal(false);
    game.Play(0.2);
    return all;
}

// Lets something happen while a page is open, and then compares it with the same page opened anew. Does so with every page.
void ExpectOpenPagesToUpdate(const std::function<void(GameTest&)>& happen) {
    GameTest game;
    game.Start();
    for (const auto& play : SampleProgress::All()) play();
    Turns::Clear();
    game.Game().SetSpeed(0);
    game.Play(1);
    // Left out: pages that show a single moment, and two that change by being opened again, for research begins or the diary's month is over.
    const std::set<std::string_view> others{"modal_idle_rewards", "modal_gacha_show_rewards", "modal_leaderboard",
        "modal_relic_description_detail", "modal_alchemy", "modal_diary"};
    int pages = 0;
    OpenEveryPage(game, [&](std::string_view name) {
        happen(game);
        game.Play(1.5);
        const engine::Object* const page = game.Find(name);
        if (!page || !page->IsActive() || others.contains(name)) return;
        ++pages;
        const auto shown = Read(*game.Find(name)), expected = ReadAfterReopening(game, name);
        for (size_t i = 0; i < std::max(shown.size(), expected.size()); ++i) {
            const Widget is = i < shown.size() ? shown[i] : Widget(), should = i < expected.size() ? expected[i] : Widget();
            if (is == should) continue;
            ADD_FAILURE() << name << ": " << is.name << " shows \"" << is.says << "\" and not " << should.name << " \"" << should.says
                          << '"';
            break;
        }
    });
    EXPECT_GT(pages, 60);
}

}  // namespace

TEST(OpenPages, ShowWhatHasJustCome) {
    ExpectOpenPagesToUpdate([](GameTest&) { GiveSomeOfEverything(); });
}

TEST(OpenPages, ShowTheNewDay) {
    ExpectOpenPagesToUpdate([](GameTest& game) {
        engine::DateTime& clock = game.Device().clock;
        clock = clock.Midnight() + Duration::FromDays(1);
        ASSERT_TRUE(game.PlayUntil(MessageId::new_day, 20));
    });
}

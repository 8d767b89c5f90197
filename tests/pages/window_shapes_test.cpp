// The player changes the shape of the window while a page opens. The page must lie where it would lie if it had been opened in the new shape.
#include "support/every_page.h"
#include "uikit/turns.h"

TEST(WindowShapes, APageLiesTheSameHoweverTheWindowGotItsShape) {
    constexpr engine::Vec2 kTall{engine::DesignWidth, 1920}, kLow{engine::DesignWidth, engine::LowestDesignHeight};
    GameTest game;
    game.Start();
    for (const auto& play : SampleProgress::All()) play();
    Turns::Clear();
    game.Game().SetSpeed(0);
    const auto open = [&](ModalType type, const std::function<void()>& meanwhile) {
        const auto sample = ViewArguments::All().find(std::string(EnumName(type)));
        UIService::OpenModal(type, sample == ViewArguments::All().end() ? Args() : sample->second());
        game.Play(0.12);
        meanwhile();
        game.Play(1);
        const engine::Object* page = game.Find(EnumName(type));
        const engine::Rect at = page ? page->WorldRect() : engine::Rect();
        if (page) UIService::CloseModal(false);
        game.Play(0.1);
        return at;
    };
    int pages = 0;
    for (const auto& modal : engine::EnumMembers<ModalType>()) {
        // modal_idle_rewards closes at once if its chest is empty.
        if (!game.Game().GetTemplates().Has(modal.name) || modal.name == "modal_idle_rewards") continue;
        const auto type = static_cast<ModalType>(modal.value);
        const auto pullAt = [&](engine::Vec2 shape) { return [&game, shape] { game.Game().SetScreen(shape); }; };
        game.Game().SetScreen(kTall);
        const engine::Rect pulled = open(type, pullAt(kLow)), low = open(type, [] {}), tall = open(type, pullAt(kTall));
        const engine::Rect opened = open(type, [] {});
        for (const auto& [is, wanted] : {std::pair{pulled, low}, {tall, opened}}) {
            EXPECT_NEAR(is.y, wanted.y, 1) << modal.name;
            EXPECT_NEAR(is.Top(), wanted.Top(), 1) << modal.name;
        }
        ++pages;
    }
    EXPECT_GT(pages, 80);
}

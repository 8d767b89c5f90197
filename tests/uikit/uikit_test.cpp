#include "uikit/buttons.h"

#include "economy/money_service.h"
#include "engine/templates.h"
#include "foundation/hide_me.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "foundation/ui/clickable_text.h"
#include "foundation/ui/helpers.h"
#include "foundation/utility_game.h"
#include "support/game_test.h"
#include "uikit/countdown.h"
#include "uikit/feature_type.h"
#include "uikit/popups.h"
#include "uikit/progress.h"
#include "uikit/purse.h"
#include "uikit/rewards.h"
#include "uikit/small_widgets.h"
#include "uikit/texts.h"
#include "uikit/toasts.h"

extern const ModalType modal_show_rewards, modal_preview_rewards, modal_show_rewards_roulette, modal_on_unlock_feature;

using engine::Vec2;
using Kind = engine::InputEvent::Kind;

namespace {

class UiKit : public testing::Test {
protected:
    GameTest game;
    void SetUp() override {
        ScreenNavigatorLauncher::Launch();
        LocalizeService::Initialize().Forget();
    }

    template <class T>
    T& Make(const char* key, const char* name = "widget") {
        Object* o = game.Game().GetTemplates().Make(key, &game.Game().Interface());
        o->SetName(name);
        return *o->Get<T>();
    }
};

TEST_F(UiKit, HoldingPressesThreeTimesInPointFiveEightSeconds) {
    auto& hold = Make<ButtonHold>("button_step");
    int presses = 0, released = 0;
    hold.onClick = [&] { ++presses; };
    hold.onPointerUp = [&] { ++released; };
    game.Hold("widget", 0.58);
    EXPECT_EQ(presses, 3);
    game.Play(1);
    EXPECT_EQ(presses, 3);
    EXPECT_EQ(released, 1);
    game.Tap("widget");
    EXPECT_EQ(presses, 4);
    game.Game().SetSpeed(0);
    game.Hold("widget", 2);
    EXPECT_EQ(presses, 5) << "game time stands still";
}

TEST_F(UiKit, AThumbMayDriftOnAHeldButtonOfAList) {
    Object* view = Object::Make("list", &game.Game().Interface());
    view->SetSizeDelta({600, 600});
    auto& list = *view->Add<ScrollView>();
    Object* content = Object::Make("content", view);
    content->SetSizeDelta({600, 2000});
    list._content = content;
    auto& hold = Make<ButtonHold>("button_step");
    hold.Owner().SetParent(content);
    game.Play(0.1);
    hold.Owner().SetWorldPosition(view->WorldPosition());
    int presses = 0, released = 0;
    hold.onClick = [&] { ++presses; };
    hold.onPointerUp = [&] { ++released; };
    const Vec2 at = hold.Owner().WorldRect().Center(), place = content->Position();
    game.Touch(Kind::Down, at);
    game.Play(0.12);
    game.Touch(Kind::Move, at + Vec2{0, 20});
    game.Play(0.46);
    EXPECT_EQ(presses, 3);
    EXPECT_EQ(content->Position(), place);
    game.Touch(Kind::Move, at + Vec2{0, 250});
    game.Play(0.5);
    EXPECT_EQ(presses, 3);
    game.Touch(Kind::Up, at + Vec2{0, 250});
    EXPECT_EQ(released, 1);

    game.Touch(Kind::Down, at);  // a finger that moves at once scrolls the list and presses nothing
    for (int i = 1; i <= 5; ++i) game.Touch(Kind::Move, at + Vec2{0, 20.0f * static_cast<float>(i)});
    game.Play(1);
    game.Touch(Kind::Up, at + Vec2{0, 100});
    EXPECT_NE(content->Position(), place);
    EXPECT_EQ(presses, 3);
    EXPECT_EQ(released, 1);
}

TEST_F(UiKit, AHeldButtonPressesTwentyTimesASecondHoweverSlowTheMachine) {
    auto& hold = Make<ButtonHold>("button_step");
    int presses = 0;
    hold.onClick = [&] { ++presses; };
    const Vec2 at = hold.Owner().WorldRect().Center();
    game.Touch(Kind::Down, at);
    for (int frame = 0; frame < 23; ++frame) game.Step(1 / 15.0);
    game.Touch(Kind::Up, at);
    EXPECT_NEAR(presses, 1 + 21, 1);
}

TEST_F(UiKit, ATapInALongFrameIsOne) {
    auto& hold = Make<ButtonHold>("button_step");
    int presses = 0;
    hold.onClick = [&] { ++presses; };
    game.Game().SetSpeed(2);
    const Vec2 at = hold.Owner().WorldRect().Center();
    game.Touch(Kind::Down, at);  // the long step below counts as time before the touch: the finger has not held yet
    game.Step(0.25);
    EXPECT_EQ(presses, 0) << "the finger may still set off";
    game.Touch(Kind::Up, at);
    game.Step(0.25);
    EXPECT_EQ(presses, 1);
}

TEST_F(UiKit, WhatAHeldButtonChangedIsKeptWhenItIsHidden) {
    auto& hold = Make<ButtonHold>("button_step");
    int released = 0;
    hold.onClick = [&] { hold.Owner().SetActive(false); };
    hold.onPointerUp = [&] { ++released; };
    game.Hold("widget", 0.2);
    EXPECT_EQ(released, 1);
}

TEST_F(UiKit, NothingIsClaimedInAViewThatIsClosing) {
    Object* view = Object::Make("view", &game.Game().Interface());
    auto& button = *Object::Make("claim", view)->Add<QuestButtonUI>();
    int claims = 0;
    button.SetData(true, [&] { ++claims; });
    view->interactable = false;  // the view begins to close while a finger is on the button
    button.Click();
    EXPECT_EQ(claims, 0);
    view->interactable = true;
    button.Click();
    EXPECT_EQ(claims, 1);
}

TEST_F(UiKit, APriceThatIsTooHighIsRedAndStillAnswers) {
    auto& button = Make<SpentButtonUI>("button_cost");
    int clicks = 0;
    button.onClick = [&] { ++clicks; };
    const engine::Color before = button._quantity->color;
    button.SetData(BigNumber(UnitType::A, 2.5f), false, true);
    EXPECT_NE(button._quantity->color, before);
    EXPECT_EQ(button.Get<Image>()->sprite, "ui/button_grey");
    game.Tap("widget");
    EXPECT_EQ(clicks, 1);
    button.SetInteractable(false);
    game.Tap("widget");
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(TextCost(BigNumber(UnitType::normal, 5), BigNumber(UnitType::normal, 10)), "<color=#ff0000>5</color>/10");
    EXPECT_EQ(TextCost(BigNumber(UnitType::normal, 10), BigNumber(UnitType::normal, 10)), "10/10");
}

TEST_F(UiKit, ACountdownGoesOnInTheBackgroundAndEndsOnce) {
    auto& countdown = Make<TimeRemainUI>("countdown");
    int ends = 0;
    countdown.SetData(Duration::FromSeconds(10), [&] { ++ends; });
    game.Play(2);
    game.Game().Pause(true);
    game.Device().clock = game.Device().clock + Duration::FromSeconds(30);
    game.Game().Pause(false);
    EXPECT_EQ(ends, 0);
    game.Play(3);
    EXPECT_EQ(ends, 1);
}

// A tick comes a little late each time; that must not add up.
TEST_F(UiKit, ACountdownTakesAsLongAsItSays) {
    auto& real = Make<TimeRemainUI>("countdown");
    auto& played = Make<TimeRemainUiGameTime>("countdown_game");
    int ends = 0;
    real.SetData(Duration::FromSeconds(600), [&] { ++ends; });
    played.SetData(Duration::FromSeconds(600), [&] { ++ends; });
    game.Play(599);
    EXPECT_EQ(ends, 0);
    game.Play(2.5);
    EXPECT_EQ(ends, 2);
}

TEST_F(UiKit, ACountdownMayStartItselfAnew) {
    auto& countdown = Make<TimeRemainUI>("countdown");
    int rounds = 0;
    std::function<void()> again = [&] {
        if (++rounds < 3) countdown.SetData(Duration::FromSeconds(2), again);
    };
    again();
    game.Play(12);
    EXPECT_EQ(rounds, 3);
}

TEST_F(UiKit, AGameCountdownStandsStillWithTheGame) {
    auto& countdown = Make<TimeRemainUiGameTime>("countdown_game");
    int ends = 0;
    countdown.SetData(Duration::FromSeconds(3), [&] { ++ends; });
    game.Game().SetSpeed(0);
    game.Play(5);
    EXPECT_EQ(ends, 0);
    game.Game().SetSpeed(2);
    game.Play(2);
    EXPECT_EQ(ends, 1);
}

TEST_F(UiKit, AGameCountdownWarnsOnceNearItsEnd) {
    auto& countdown = Make<TimeRemainUiGameTime>("countdown_game");
    const engine::Color calm;
    countdown.SetData(Duration::FromSeconds(17), {}, false, {}, true);
    game.Play(0.5);
    EXPECT_EQ(countdown._timeRemain->color, calm);
    game.Play(1.5);
    EXPECT_NE(countdown._timeRemain->color, calm);
    countdown.DisplayTimeOnly(Duration::FromSeconds(90));
    game.Play(2);
    EXPECT_EQ(countdown._timeRemain->Get(), "01:30");
    EXPECT_EQ(countdown._timeRemain->color, calm);
}

TEST_F(UiKit, APopupAnswersWhenItHasGone) {
    std::string answer;
    const auto ask = [&] {
        UIService::OpenModalPopupConfirm([&] { answer = UIService::GetModalCountActive(UiConstant::Modals) ? "too early" : "yes"; },
            "Really?", {}, {}, [&] { answer = "no"; })
            .Forget();
        game.Play(1);
    };
    ask();
    game.Tap("modal_pop_up_confirm/_buttonYes");
    EXPECT_EQ(answer, "");
    game.Play(1);
    EXPECT_EQ(answer, "yes");
    ask();
    game.Tap("modal_pop_up_confirm/_buttonNo");
    game.Play(1);
    EXPECT_EQ(answer, "no");
    ask();
    answer.clear();
    game.Back();
    game.Play(1);
    EXPECT_EQ(answer, "no");
    ask();
    answer.clear();
    const Vec2 beside = game.Find("modal_pop_up_confirm/_buttonYes")->WorldRect().Center() - Vec2{0, 500};
    for (const auto kind : {Kind::Down, Kind::Up}) {
        game.Touch(kind, beside);
        game.Play(0.1);
    }
    game.Play(1);
    EXPECT_EQ(answer, "no");
}

TEST_F(UiKit, BackClosesWhatLiesInFront) {
    UIService::OpenModalPopupConfirm({}, "below").Forget();
    game.Play(1);
    UIService::OpenModalPopupConfirm({}, "above", {}, {}, {}, true, true, false, UiConstant::ModalPreview).Forget();
    game.Play(1);
    game.Back();
    game.Play(1);
    EXPECT_EQ(UIService::GetModalCountActive(UiConstant::ModalPreview), 0);
    EXPECT_EQ(UIService::GetModalCountActive(UiConstant::Modals), 1);
    game.Back();
    game.Play(1);
    EXPECT_EQ(UIService::GetModalCountActive(UiConstant::Modals), 0);
    bool tabIsOpen = true;
    UIService::AddBackKeyStep([&] { return std::exchange(tabIsOpen, false); });
    game.Back();
    EXPECT_FALSE(tabIsOpen);
    game.Back();
    game.Play(1);
    game.Tap("modal_pop_up_warning/_buttonYes");
    game.Play(1);
    EXPECT_TRUE(game.Game().IsQuitting());
}

TEST_F(UiKit, ASweepCountsKeysAndAds) {
    int runs = -1;
    UIService::OpenModalSweepConfirm(
        [&](int n) { runs = n; }, {MoneyType::dungeon_gold_key, BigNumber(UnitType::normal, 3)}, 2, "t", "d", "b")
        .Forget();
    game.Play(1);
    EXPECT_EQ(game.TextOf("modal_sweep_confirm/numberUseTxt"), "5/5");
    game.Tap("modal_sweep_confirm/minBtn");
    EXPECT_FALSE(game.Find<BaseButtonUI>("modal_sweep_confirm/sweepBtn")->IsInteractable()) << "no run is nothing to confirm";
    game.Tap("modal_sweep_confirm/maxBtn");
    for (int i = 0; i < 4; ++i) game.Tap("modal_sweep_confirm/subBtn");
    EXPECT_EQ(game.TextOf("modal_sweep_confirm/numberUseTxt"), "1/5");
    game.Tap("modal_sweep_confirm/sweepBtn");
    game.Play(1);
    EXPECT_EQ(runs, 1);
}

TEST_F(UiKit, ThreeToastsWithinASecondShowOne) {
    for (const char* text : {"first", "second", "third"}) {
        UIService::ShowToastNotification(text);
        game.Play(0.3);
    }
    EXPECT_EQ(game.TextOf("activity_toast_notification"), "first");
    game.Play(1);
    UIService::ShowToastNotification("fourth");
    game.Play(3);
    EXPECT_EQ(game.TextOf("activity_toast_notification"), "");
}

TEST_F(UiKit, AToastStaysAsLongAtDoubleSpeed) {
    for (const double speed : {1, 2}) {
        game.Game().SetSpeed(speed);
        UIService::ShowToastNotification("read me");
        game.Play(1);
        const auto* toast = game.Game().Interface().GetBelow<ToastNotificationItem>(false);
        ASSERT_NE(toast, nullptr);
        EXPECT_EQ(toast->Owner().alpha, 1) << speed;
        game.Play(2);
        EXPECT_EQ(game.TextOf("activity_toast_notification"), "") << speed;
    }
}

TEST_F(UiKit, ANewPowerIsSeenEvenWhileTheLastOneFades) {
    UIService::OpenActivityAsync(ActivityType::activity_toast_power, false, UiConstant::ActivitiesNotification).Forget();
    std::vector<std::string> told;
    Sub(this, MessageId::on_update_power, [&](const Message& m) { told.push_back(m.As<BigNumber>().GetValueTextInNormal()); });
    Object& toast = *game.Find("activity_toast_power/_powerChangeUI");
    const auto show = [](int power) { UIService::ShowToastPowerChange(BigNumber(UnitType::normal, power)); };
    show(500'000);
    game.Play(1.1);
    EXPECT_LT(toast.alpha, 1) << "it fades";
    show(400'000);
    show(400'000);
    game.Play(0.6);
    EXPECT_FLOAT_EQ(toast.alpha, 1);
    EXPECT_EQ(game.TextOf("activity_toast_power/_deltaPowerTxt"), "-100A");
    EXPECT_EQ(told.size(), 2u);
    game.Play(0.6);
    EXPECT_FLOAT_EQ(toast.alpha, 0);
    for (const int power : {450'000, 500'000, 650'000}) show(power);
    EXPECT_EQ(game.TextOf("activity_toast_power/_deltaPowerTxt"), "+250A") << "one sum while a button is held";
}

TEST_F(UiKit, RewardCellsAreUsedAgainAndForgetWhatTheyShowed) {
    auto& list = Make<ModuleShowItemRewards>("reward_list");
    list.InitData({{ResourceType::hero, 111, 1}});
    Object& heroCard = *list.Items()[0]->Owner().Find("heroItem");
    EXPECT_TRUE(heroCard.IsActive());
    EXPECT_FALSE(heroCard.Find("lockObj")->IsActive());  // a hero in a list of rewards has no lock, although the player doesn't own him
    EXPECT_EQ(heroCard.Find("icon")->Get<Image>()->GetSprite(), LoadSpriteService::LoadHeroIcon(111));
    list.InitData(std::vector<ResourceItem>(8, {ResourceType::gear_weapon, 7, 1}));
    EXPECT_FALSE(heroCard.IsActive());
    list.InitData({{MoneyType::gem, BigNumber(UnitType::normal, 1500)}, {ResourceType::ring, 1, -1},
        {MoneyType::gold, BigNumber(UnitType::A, 1.5f)}});
    ASSERT_EQ(list.Items().size(), 8u);
    int shown = 0;
    for (const auto& cell : list.Items()) shown += cell->IsActive();
    EXPECT_EQ(shown, 3);
    EXPECT_EQ(list.Items()[0]->valueTxt->Get(), "1500");
    EXPECT_EQ(list.Items()[1]->valueTxt->Get(), "∞");
    EXPECT_EQ(list.Items()[2]->valueTxt->Get(), "1.5A");
    EXPECT_TRUE(list.Items()[1]->holderImage->IsActive());
    EXPECT_FALSE(list.Items()[0]->iconType->IsActive());
}

TEST_F(UiKit, EveryRewardViewTellsThatItHasClosed) {
    int closed = 0;
    Sub(this, MessageId::on_close_pop_up_show_reward, [&](const Message&) { ++closed; });
    const ResourceItem gems(MoneyType::gem, BigNumber(UnitType::normal, 5));
    UIService::ShowRewards({gems, gems});
    game.Play(1);
    ASSERT_TRUE(game.IsShown("modal_show_rewards"));
    game.Back();
    game.Play(1);
    EXPECT_EQ(closed, 1);
    UIService::OpenActivity(ActivityType::activity_show_rewards, {std::vector<ResourceItem>(21, gems)});
    game.Play(1);
    game.Back();
    game.Play(1);
    EXPECT_EQ(closed, 2);
    UIService::OpenActivityAsync(ActivityType::activity_toast_short_reward, false, UiConstant::ActivitiesNotification).Forget();
    UIService::ShowRewards({gems});
    game.Play(1);
    EXPECT_EQ(closed, 3);
    EXPECT_FALSE(game.IsShown("modal_show_rewards"));
}

// A single reward is shown large, many are smaller, and those that have no room can be scrolled to.
TEST_F(UiKit, ACardOfRewardsIsAsLargeAsWhatLiesInIt) {
    const ResourceItem gems(MoneyType::gem, BigNumber(UnitType::normal, 5));
    float only = 0;
    for (const size_t count : {1, 3, 20, 26, 70}) {
        SCOPED_TRACE(count);
        UIService::OpenModal(modal_show_rewards, {std::vector<ResourceItem>(count, gems)});
        game.Play(1.5);
        auto& modal = *game.Find<ModalShowRewardUI>("modal_show_rewards");
        const auto& cells = modal.moduleShowItemRewards->Items();
        const engine::Rect view = modal.scrollRect->Owner().WorldRect();
        const auto isInside = [&view](const ModuleUiItemReward& cell) {
            const engine::Rect place = cell.Owner().WorldRect();
            return place.x >= view.x - 1 && place.Right() <= view.Right() + 1 && place.y >= view.y - 1 && place.Top() <= view.Top() + 1;
        };
        EXPECT_TRUE(isInside(*cells.front()));
        if (count == 1) only = cells.front()->Owner().WorldRect().w;
        else EXPECT_GT(only, cells.front()->Owner().WorldRect().w);
        EXPECT_EQ(modal.scrollRect->scrolls, count > 20);
        if (count > 20) modal.scrollRect->SetNormalized({0, 0});
        EXPECT_TRUE(isInside(*cells[count - 1]));
        EXPECT_LE(modal.Owner().Size().y, game.Game().GetOptions().screen.y);
        game.Back();
        game.Play(1);
    }
}

TEST_F(UiKit, WhereItSaysTapToCloseATapCloses) {
    const ResourceItem gems(MoneyType::gem, BigNumber(UnitType::normal, 5));
    const std::pair<ModalType, Args> views[] = {{modal_show_rewards, {std::vector<ResourceItem>(3, gems)}},
        {modal_preview_rewards, {std::vector<ResourceItem>(3, gems)}}, {modal_show_rewards_roulette, {gems}},
        {modal_on_unlock_feature, {FeatureType::pet}}};
    for (const auto& [view, args] : views)
        for (const char* where : {"a prize or the scene", "the words", "the ribbon"}) {
            const std::string name(EnumName(view));
            UIService::OpenModal(view, args);
            game.Play(2);
            ASSERT_TRUE(game.IsShown(name));
            const auto card = game.Find(name)->WorldRect();
            Vec2 at = card.Center();
            if (where == std::string("the words")) at.y = card.y + 74;
            if (where == std::string("the ribbon")) at.y = card.Top() + 20;
            game.Touch(Kind::Down, at);
            game.Play(0.05);
            game.Touch(Kind::Up, at);
            game.Play(1.5);
            EXPECT_FALSE(game.IsShown(name)) << name << ", on " << where;
            if (game.IsShown(name)) game.Back(), game.Play(1);
        }
}

// Rewards may come one after the other, so a tap closes a card that is still opening.
TEST_F(UiKit, ATapClosesRewardsThatStillUnfold) {
    const ResourceItem gems(MoneyType::gem, BigNumber(UnitType::normal, 5));
    UIService::ShowRewards({gems, gems});
    ASSERT_TRUE(game.PlayUntil([this] { return game.Find("modal_show_rewards") != nullptr; }, 1));
    game.Play(0.21);
    ASSERT_TRUE(game.Find<ModalShowRewardUI>("modal_show_rewards")->IsTransitioning());
    game.Touch(Kind::Down, {60, 60});
    game.Touch(Kind::Up, {60, 60});
    game.Play(0.6);
    EXPECT_FALSE(game.IsShown("modal_show_rewards"));
}

TEST_F(UiKit, ThePurseGrowsWithEveryGemThatLands) {
    Make<MainCurrencyUI>("currencies", "purse").Initilize();
    UIService::OpenActivityAsync(ActivityType::activity_toast_short_reward, false, UiConstant::ActivitiesNotification).Forget();
    const ResourceItem gems(MoneyType::gem, BigNumber(UnitType::normal, 20));
    PlayerService::Of<MoneyService>().AddMoney(MoneyType::gem, gems.ResourceBigNumber);
    UIService::ShowToastRewards({gems});
    std::vector<std::string> seen;
    for (int i = 0; i < 120; ++i, game.Play(1 / 60.))
        if (const std::string now = game.TextOf("purse/_gemNumberTxt"); seen.empty() || seen.back() != now) seen.push_back(now);
    EXPECT_EQ(seen, (std::vector<std::string>{"0", "3", "6", "9", "12", "15", "20"}));
    PlayerService::Of<MoneyService>().SubMoney(MoneyType::gem, gems.ResourceBigNumber, SpendSource::none);
    UIService::ShowToastRewards({gems});
    EXPECT_EQ(game.TextOf("purse/_gemNumberTxt"), "0") << "spent before it was seen";
}

TEST_F(UiKit, AListIsMovedToOneOfItsRows) {
    Object* view = Object::Make("list", &game.Game().Interface());
    view->SetSizeDelta({400, 500});
    auto& list = *view->Add<ScrollView>();
    Object* content = Object::Make("content", view);
    content->SetAnchors({0, 1}, {1, 1});  // hangs from the top, as lists do
    content->SetPivot({0.5f, 1});
    content->SetSizeDelta({0, 3000});
    list._content = content;
    Object* row = Object::Make("row", content);
    row->JumpTo({0, 200});
    const auto way = [&] { return view->WorldPosition() - row->WorldPosition(); };
    content->JumpTo(ScrollRectService::GetAnchoredPosition(list, *row));
    EXPECT_NEAR(way().Length(), 0, 0.1f);
    content->JumpTo({});
    UtilityGame::ScrollToCenter(list, *row);
    game.Play(0.6);
    EXPECT_NEAR(way().Length(), 0, 1);
    Object* before = Object::Make("the row before", content);
    before->JumpTo({0, 430});
    ScrollRectService::BringIntoView(list, *row, 0);
    EXPECT_NEAR(before->WorldRect().Top(), view->WorldRect().Top(), 1) << "the first row in sight is cut";
}

TEST_F(UiKit, ALinkOverTwoLinesIsUnderlinedTwiceAndBothHalvesAnswer) {
    Object* o = Object::Make("text", &game.Game().Interface());
    o->SetAnchors({0, 0}, {0, 0});
    o->SetSizeDelta({300, 300});
    o->JumpTo({500, 500});
    auto& clickable = *o->Add<ClickableText>();
    auto& text = *o->Add<Text>();
    text.wrap = true;
    text.align = engine::TextAlign::TopLeft;
    clickable.textTarget = &text;
    std::vector<std::pair<int, int>> taps;
    clickable.InitData({3, "Read <color=#ff0000>our long policy of privacy</color> and <color=#00ff00>nothing</color>",
                           {{"our long policy of privacy", 7}}},
        [&](int id, int link) { taps.emplace_back(id, link); });
    game.Play(0.05);
    std::vector<Object*> lines;
    for (Object* child : o->Children())
        if (child->ActiveSelf()) lines.push_back(child);
    ASSERT_GE(lines.size(), 2u);
    for (Object* line : lines) {
        const Vec2 letter = line->WorldRect().Center() + Vec2{0, 14};
        for (const auto kind : {Kind::Down, Kind::Up}) game.Touch(kind, letter);
    }
    EXPECT_EQ(taps, (std::vector<std::pair<int, int>>(lines.size(), {3, 7})));
}

TEST_F(UiKit, ANameInAnyScriptHasItsLetters) {
    engine::TextLayout layout;
    const auto width = [&](const char* letter) {
        layout.Set(game.Game().GetFonts(), letter, {.size = 100}, {500, 200});
        return layout.Size().x;
    };
    const float missing = width("\uE000");
    for (const char* letter : {"李", "龙", "ひ", "カ", "한", "Ж", "Ω", "ß", "ă"}) EXPECT_NE(width(letter), missing) << letter;
}

TEST_F(UiKit, OnlyWebAddressesAreOpened) {
    for (const char* address : {"file:///etc/passwd", "javascript:alert(1)", "https://example.org/a b", "/bin/sh"}) OpenWebAddress(address);
    EXPECT_EQ(game.Device().openedLink, "");
    OpenWebAddress("https://example.org/rules");
    EXPECT_EQ(game.Device().openedLink, "https://example.org/rules");
}

TEST_F(UiKit, PicturesAreFoundByWhatTheyStandFor) {
    const auto name = [](const Sprite* s) { return s ? s->name : "none"; };
    EXPECT_EQ(name(LoadSpriteService::LoadCurrencyIcon(MoneyType::gem)), "gem");
    EXPECT_EQ(name(LoadSpriteService::LoadIcon(ResourceType::money, 1)), "gem");
    EXPECT_EQ(name(LoadSpriteService::LoadIcon(ResourceType::gear_weapon, 7)), "7");
    EXPECT_EQ(name(LoadSpriteService::LoadIcon(ResourceType::gacha_chest, 2)), "mega");
    EXPECT_EQ(name(LoadSpriteService::LoadIcon(ResourceType::mini_game_chest, 0)), "wooden");
    EXPECT_EQ(name(LoadSpriteService::LoadIcon(ResourceType::ring, 7)), "none");
    EXPECT_EQ(name(LoadSpriteService::LoadPowerUpIcon(false)), "power_down_icon");
    EXPECT_EQ(name(LoadSpriteService::LoadSkillIconCircle(101)), "skill_icon_circle_101");
    EXPECT_EQ(LoadSpriteService::LoadLeaderboardHolderRank(9), LoadSpriteService::LoadLeaderboardHolderRank(4));
    EXPECT_EQ(RarityService::GetColorHexCode(RarityEnum::none), "#ffffff");
    EXPECT_EQ(RarityService::GetColorHexCode(RarityEnum::epic), "#c141d7");
}

TEST_F(UiKit, ASelfHidingThingWaitsAnewEachTime) {
    Object* o = Object::Make("spark", &game.Game().Interface());
    o->Add<DisableMe>();
    game.Play(0.5);
    o->SetActive(false);
    o->SetActive(true);
    game.Play(0.8);
    EXPECT_TRUE(o->IsActive());
    game.Play(0.4);
    EXPECT_FALSE(o->IsActive());
}

}  // namespace

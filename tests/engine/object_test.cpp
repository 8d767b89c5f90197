#include <gtest/gtest.h>

#include "engine/log.h"
#include "engine/physics.h"
#include "engine/templates.h"
#include "engine/widgets.h"
#include "support/game_test.h"
#include "support/bare_assets.h"

using engine::Object;
using engine::Vec2;

namespace {
std::vector<std::string> s_log;

class HookLogger : public engine::Component {
public:
    std::string label;
    DESCRIBE(HookLogger, label)

protected:
    void Created() override { s_log.push_back(label + " created"); }
    void Enabled() override { s_log.push_back(label + " enabled"); }
    void Started() override { s_log.push_back(label + " started"); }
    void Disabled() override { s_log.push_back(label + " disabled"); }
    void Destroyed() override { s_log.push_back(label + " destroyed"); }
};

class ContactRecorder : public engine::Component {
public:
    std::vector<engine::Contact::Kind> seen;
    DESCRIBE(ContactRecorder)

protected:
    void Touched(const engine::Contact& contact) override { seen.push_back(contact.kind); }
};
}  // namespace

TEST(Objects, HooksComeInOrder) {
    GameTest game;
    s_log.clear();
    Object* o = Object::Make("a", &game.Game().World());
    o->SetActive(false);
    o->Add<HookLogger>();
    EXPECT_EQ(s_log, (std::vector<std::string>{" created"}));
    o->SetActive(true);
    game.Step(0.02);
    engine::Ref<Object> reference = o;
    game.Game().World().SetActive(false);
    game.Game().World().SetActive(true);
    o->Destroy();
    EXPECT_FALSE(reference);
    EXPECT_EQ(s_log, (std::vector<std::string>{" created", " enabled", " started", " disabled", " enabled", " disabled", " destroyed"}));
}

TEST(Objects, KeepTheirPlaceOnTheScreenWhenMovedToAnotherParent) {
    GameTest game;
    Object* a = Object::Make("a", &game.Game().Interface());
    a->SetSize({400, 200});
    a->JumpTo({100, 50});
    a->SetScale(2);
    Object* b = Object::Make("b", a);
    b->SetAnchors({1, 1}, {1, 1});
    b->JumpTo({-10, -10});
    EXPECT_EQ(b->WorldPosition(), (Vec2{540 + 100 + 380, 960 + 50 + 180}));
    const Vec2 before = b->WorldPosition();
    b->SetParent(&game.Game().Interface(), true);
    EXPECT_EQ(b->WorldPosition(), before);
    b->Fill();
    EXPECT_EQ(b->Size(), (Vec2{1080, 1920}));
}

TEST(Contacts, TellWhoEntersStaysAndLeavesAlsoWhenSwitchedOnInside) {
    GameTest game;
    const auto make = [&](const char* name, Vec2 at) {
        Object* o = Object::Make(name, &game.Game().World());
        o->JumpTo(at);
        o->Add<engine::ContactArea>()->radius = 1;
        return o;
    };
    Object* still = make("still", {0, 0});
    ContactRecorder* bouncer = still->Add<ContactRecorder>();
    Object* moving = make("moving", {-3, 0});
    moving->Add<engine::Body>()->velocity = {10, 0};
    game.Play(1);
    using Kind = engine::Contact::Kind;
    EXPECT_EQ(bouncer->seen, (std::vector<Kind>{Kind::Enter, Kind::Exit}));
    bouncer->seen.clear();
    moving->Get<engine::Body>()->still = true;
    moving->SetActive(false);
    moving->JumpTo({0.5f, 0});
    game.Play(0.1);
    moving->SetActive(true);
    game.Play(0.1);
    EXPECT_EQ(bouncer->seen, (std::vector<Kind>{Kind::Enter}));
}

TEST(Game, IsTheCurrentOneAgainWhenALaterOneHasEnded) {
    const FreshFolder folder;
    const engine::Game first({.assets = MakeBareAssets(folder.path), .art = folder.path});
    {
        const engine::Game second({.assets = MakeBareAssets(folder.path), .art = folder.path});
        EXPECT_EQ(engine::Game::CurrentOrNone(), &second);
    }
    EXPECT_EQ(engine::Game::CurrentOrNone(), &first);
}

// Templates that use a list can change the list's sample row with <set>. Copies of the row need these changes, too.
TEST(Templates, ACopyIsLikeItsSample) {
    const FreshFolder folder;
    folder.Write("views/row.xml", R"(<object> <object name="box"> <Text name="words" text="sample"/> </object> </object>)");
    folder.Write(
        "views/list.xml", R"(<object> <use template="row" name="item"/> <object name="other"> <Text name="words"/> </object> </object>)");
    folder.Write("views/page.xml",
        R"(<use template="list"> <set at="item" alpha="0.5"/> <set at="item/words" text="inner"/> <set at="other/words" text="no"/> </use>)");
    folder.Write("views/book.xml", R"(<use template="page"> <set at="item/words" text="outer" fontSize="7"/> </use>)");
    engine::Game game({.assets = MakeBareAssets(folder.path), .art = folder.path});
    engine::RegisterWidgets(game.GetTemplates());
    Object* book = game.GetTemplates().Make("book", &game.Interface());
    ASSERT_TRUE(book);
    Object* copy = game.GetTemplates().Copy(*book->Find("item"), book);
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->alpha, 0.5f);
    const auto* words = copy->Find("words")->Get<engine::Text>();
    EXPECT_EQ(words->Get(), "outer");
    EXPECT_EQ(words->fontSize, 7);
}

// What an editor of the assets gets wrong is named once with its place, and the game goes on without it.
TEST(Templates, NameWhatIsMissingAndGoOn) {
    const FreshFolder folder;
    folder.Write("views/lamp.xml", "<object>\n<Image sprite=\"ui/no_such\"/>\n<Imgae/>\n<Text text=\"@no_such\"/>\n</object>\n");
    engine::Game game({.assets = MakeBareAssets(folder.path), .art = folder.path});
    engine::RegisterWidgets(game.GetTemplates());
    game.GetTemplates().translate = [](std::string_view, std::string&) { return false; };
    std::vector<std::string> log;
    const auto before =
        engine::SetLogSink([&](engine::LogLevel, std::string_view line) { log.emplace_back(line.substr(line.find("lamp.xml"))); });
    for (int i = 0; i < 2; ++i) EXPECT_NE(game.GetTemplates().Make("lamp", &game.Interface()), nullptr);
    engine::SetLogSink(before);
    EXPECT_EQ(log, (std::vector<std::string>{"lamp.xml:3: there is no component \"Imgae\"", "lamp.xml:2: there is no sprite \"ui/no_such\"",
                       "lamp.xml:4: no text has the key \"no_such\""}));
}

TEST(Widgets, ADropDownShowsItsOptionsAndKeepsTheOneThatIsTapped) {
    GameTest game;
    auto* list = game.Game().GetTemplates().Make("drop_down", &game.Game().Interface())->Get<engine::DropDown>();
    int chosen = -1;
    list->onChange = [&](int index) { chosen = index; };
    list->SetOptions({"wick", "oil", "glass"});
    game.Play(0.1);
    EXPECT_FALSE(list->_list->ActiveSelf());
    game.Tap("drop_down");
    game.Play(0.1);
    EXPECT_TRUE(list->_list->ActiveSelf());
    game.Tap("drop_down/_list[1]");
    EXPECT_EQ(chosen, 1);
    EXPECT_EQ(list->_label->Get(), "oil");
    EXPECT_FALSE(list->_list->ActiveSelf());
}

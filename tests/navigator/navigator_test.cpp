#include <gtest/gtest.h>

#include "engine/input.h"
#include "engine/log.h"
#include "engine/templates.h"
#include "foundation/sound/audio_utility.h"
#include "foundation/ui/ui_service.h"
#include "support/bare_assets.h"
#include "support/fresh_folder.h"

extern const ModalType modal_ring;

using namespace engine;

namespace {

std::string s_hooks;  // the hooks of the views below, in the order in which they were called

// A view that notes in s_hooks which of its hooks are called.
template <class Base>
struct HookRecorder : Base {
    std::string slowHook, stuckHook, closesIn;  // names of hooks: one takes half a second, one never ends, one closes the view
    DESCRIBE(HookRecorder, slowHook, stuckHook, closesIn)
    void NoteHook(const char* hook) { s_hooks += this->Owner().TemplateKey() + "." + hook + " "; }
    Task<> Wait(const char* hook) {
        NoteHook(hook);
        if (slowHook == hook) co_await Delay(Unscaled{0.5}, *this);
        if (stuckHook == hook) co_await Delay(Unscaled{1e6}, Game::Current().Forever());
        if (closesIn == hook) UIService::CloseModal(this->Owner());
    }
    Task<> Initialize(Args) override { return Wait("Initialize"); }
    Task<> Cleanup(Args) override { return Wait("Cleanup"); }
};

struct TestModal : HookRecorder<Modal> {
    Task<> WillPushEnter(Args) override { return Wait("WillPushEnter"); }
    void DidPushEnter(Args) override { NoteHook("DidPushEnter"); }
    Task<> WillPopExit(Args) override { return Wait("WillPopExit"); }
    void DidPopExit(Args args) override {
        NoteHook("DidPopExit");
        if (opensNext) ModalContainer::Find("Modals")->Push({{"second", false}});
    }
    bool opensNext = false;  // whether the modal opens another one as soon as it has closed
    DESCRIBE(TestModal, opensNext)
};

struct TestScreen : HookRecorder<Screen> {
    void DidPopEnter(Args) override { NoteHook("DidPopEnter"); }
    DESCRIBE(TestScreen)
};

struct TestActivity : HookRecorder<Activity> {
    Task<> WillHide(Args) override { return Wait("WillHide"); }
    DESCRIBE(TestActivity)
};

struct TestSheet : HookRecorder<Sheet> {
    void DidEnter(Args) override { NoteHook("DidEnter"); }
    void DidExit(Args) override { NoteHook("DidExit"); }
    DESCRIBE(TestSheet)
};

class NavigatorTest : public testing::Test {
protected:
    const FreshFolder folder;
    Game game{{.assets = Assets(), .art = BINARY_DIR "/art"}};
    std::string log;
    LogSink before = SetLogSink([this](LogLevel, std::string_view line) { log += std::string(line) + "\n"; });

    // Writes the views that the tests open, and returns the folder with them.
    std::filesystem::path Assets() {
        std::filesystem::create_directories(folder / "views");
        for (const char* view : {"navigator.xml", "DefaultModalBackdrop.xml"})
            std::filesystem::copy_file(std::filesystem::path(SOURCE_DIR "/assets/views/foundation/ui") / view, folder / "views" / view);
        for (const char* key : {"first", "second", "modal_ring"}) Write(key, "TestModal", "");
        Write("slow", "TestModal", "slowHook='WillPushEnter'");
        Write("fuse", "TestModal", "opensNext='true'");
        Write("stuck", "TestModal", "stuckHook='Initialize'");
        Write("shy", "TestModal", "closesIn='Initialize'");
        for (const char* key : {"town", "wood", "cave"}) Write(key, "TestScreen", "");
        Write("maze", "TestScreen", "stuckHook='Initialize'");
        Write("hills", "TestScreen", "slowHook='Initialize'");
        Write("toast", "TestActivity", "");
        Write("lost", "TestActivity", "stuckHook='Initialize'");
        Write("lazy", "TestActivity", "slowHook='WillHide'");
        Write("hesitant", "TestActivity", "slowHook='Initialize'");
        for (const char* key : {"left", "right"}) Write(key, "TestSheet", "");
        return MakeBareAssets(folder.path);
    }
    void Write(const std::string& key, const char* component, const char* fields) {
        folder.Write(
            "views/" + key + ".xml", fmt::format("<object size='600 600'><has.{} {}/><Shade anchors='fill'/></object>", component, fields));
    }
    void SetUp() override {
        s_hooks.clear();
        RegisterNavigator(game);
        Sound::RegisterSound(game);
        game.GetTemplates().Register<TestModal>();
        game.GetTemplates().Register<TestScreen>();
        game.GetTemplates().Register<TestActivity>();
        game.GetTemplates().Register<TestSheet>();
        ScreenNavigatorLauncher::Launch();
        ASSERT_EQ(log, "");
    }
    void TearDown() override { SetLogSink(before); }
    void Play(double seconds) {
        for (double t = 0; t < seconds - 1e-9; t += 1.0 / 60) game.Step(1.0 / 60);
    }
    void Tap(Vec2 at) {
        for (auto kind : {InputEvent::Kind::Down, InputEvent::Kind::Up}) {
            InputEvent e;
            e.kind = kind;
            e.position = at;
            game.GetInput().Handle(e);
        }
    }
    ModalContainer& modals() { return *ModalContainer::Find("Modals"); }
    ActivityContainer& activities() { return *ActivityContainer::Find("Activities"); }
    size_t CountViews(const char* layer) { return game.Interface().Child("navigator")->Child(layer)->Children().size(); }
};

TEST_F(NavigatorTest, AModalUnfoldsOverItsBackdropAndGoesWithIt) {
    modals().Push({{"first"}});
    EXPECT_TRUE(modals().IsInTransition());
    Play(0.6);
    EXPECT_FALSE(modals().IsInTransition());
    ASSERT_EQ(CountViews("Modals"), 2u);
    EXPECT_FLOAT_EQ(modals().Current().View->Owner().Scale().y, 1);
    EXPECT_FLOAT_EQ(modals().Current().View->Owner().alpha, 1);
    Tap({540, 960});  // on the modal itself, which must not close it
    Play(0.6);
    EXPECT_EQ(modals().Count(), 1);
    Tap({540, 100});
    Play(0.6);
    EXPECT_EQ(CountViews("Modals"), 0u);
    EXPECT_EQ(s_hooks, "first.Initialize first.WillPushEnter first.DidPushEnter first.WillPopExit first.DidPopExit first.Cleanup ");
    EXPECT_EQ(log, "");
}

TEST_F(NavigatorTest, ASecondModalWhileOneOpensIsRefused) {
    modals().Push({{"slow"}});
    Play(0.1);
    modals().Push({{"second"}});
    Play(2);
    EXPECT_EQ(modals().Count(), 1);
    EXPECT_EQ(log, "Cannot transition because there is a modal already in transition.\n");
}

TEST_F(NavigatorTest, OnlyATapIsRefusedWhileAnotherViewComes) {
    modals().Push({{"slow"}});
    Play(0.1);
    game.GetInput().onTouch = [](const PointerEvent&) { UIService::OpenModal(modal_ring); };
    Tap({540, 960});
    game.GetInput().onTouch = {};
    UIService::OpenModalPopupConfirm({}, "Really?").Forget();  // this test has no such view: an error in the log shows that it was tried
    UIService::OpenModal(modal_ring);
    EXPECT_EQ(log, "Cannot transition because there is a modal already in transition.\n");
    log.clear();
    Play(2);
    EXPECT_NE(log.find("modal_pop_up_confirm"), std::string::npos);
    ASSERT_EQ(modals().Count(), 2);
    EXPECT_EQ(modals().Current().ResourcePath, "modal_ring");
}

TEST_F(NavigatorTest, AModalClosesItselfWhereverItLies) {
    for (const char* key : {"first", "second", "modal_ring"}) modals().Push({{key, false}});
    UIService::CloseModal(modals().Modals()[1].View->Owner());
    Play(0.5);
    ASSERT_EQ(modals().Count(), 2);
    EXPECT_EQ(modals().Modals()[0].ResourcePath, "first");
    EXPECT_EQ(modals().Current().ResourcePath, "modal_ring");
    modals().Push({{"shy"}});
    EXPECT_EQ(modals().Count(), 2) << "it goes before anybody has seen it";
    modals().Push({{"slow"}});
    UIService::CloseModal(modals().Modals()[0].View->Owner());  // while another modal opens
    Play(2);
    ASSERT_EQ(modals().Count(), 2);
    EXPECT_EQ(modals().Modals()[0].ResourcePath, "modal_ring");
    EXPECT_EQ(CountViews("Modals"), 4u);
    EXPECT_EQ(log, "");
}

TEST_F(NavigatorTest, AViewThatNeverComesIsGivenUpAndTheBackKeyWorksAgain) {
    modals().Push({{"first", false}});
    modals().Push({{"stuck"}});
    activities().Show({"lost"});
    auto& screens = *ScreenContainer::Find("Screens");
    screens.Push({{"maze"}});
    Play(9.5);
    EXPECT_TRUE(modals().IsInTransition());
    Play(1);
    EXPECT_FALSE(modals().IsInTransition());
    screens.Push({{"town"}});
    Play(1);
    EXPECT_EQ(screens.Current().ResourcePath, "town");
    EXPECT_EQ(activities().Count(), 0);
    EXPECT_NE(log.find("`stuck` has not come within 10 seconds"), std::string::npos) << log;
    EXPECT_EQ(CountViews("Modals"), 2u);
    EXPECT_TRUE(modals().Owner().interactable);
    game.GetInput().onBack();
    Play(1);
    EXPECT_EQ(modals().Count(), 0);
}

TEST_F(NavigatorTest, WithoutMotionAllIsDoneWhenTheCallReturns) {
    modals().Push({{"fuse", false}});
    modals().Pop(false);
    ASSERT_EQ(modals().Count(), 1) << "closing one opened the next";
    EXPECT_EQ(modals().Current().ResourcePath, "second");
    modals().Pop(false);
    modals().Pop(false);
    EXPECT_EQ(log, "Cannot transition because there is no modal loaded on the stack.\n");
}

TEST_F(NavigatorTest, AThousandHastyOpeningsLeaveNothingBehind) {
    Random thumb(7);
    for (int i = 0; i < 1000; ++i) {
        switch (thumb.Range(0, 3)) {
            case 0: UIService::OpenModalAsync(modal_ring).Forget(); break;
            case 1: modals().Pop(thumb.Chance(0.7f)); break;
            default: modals().DestroyRecentlyPushed("modal_ring", false);
        }
        Play(0.02 * thumb.Range(0, 12));
    }
    Play(1);
    while (modals().Count() > 0) {
        modals().Pop(true);
        Play(1);
    }
    EXPECT_EQ(CountViews("Modals"), 0u);
    EXPECT_TRUE(modals().Owner().interactable);
    EXPECT_FALSE(modals().IsInTransition());
}

TEST_F(NavigatorTest, AModalThatIsLeavingIsNotTakenForAnOpenOne) {
    modals().Push({{"first", false}});
    modals().Push({{"second", false}});
    modals().Pop(true);
    Play(0.05);
    modals().DestroyRecentlyPushed("second", false);
    Play(1);
    ASSERT_EQ(modals().Count(), 1);
    EXPECT_EQ(modals().Backdrops().size(), 1u);
    EXPECT_EQ(CountViews("Modals"), 2u);
}

TEST_F(NavigatorTest, ClosingAllModalsDoesNotMissTheOneThatIsJustOpening) {
    modals().Push({{"first", false}});
    modals().Push({{"second"}});
    UIService::CloseAllModalsAsync().Forget();
    Play(1);
    EXPECT_EQ(modals().Count(), 0);
    EXPECT_EQ(log, "");
}

TEST_F(NavigatorTest, AFailedOpeningLeavesTheLayerReady) {
    EXPECT_THROW(
        {
            auto task = modals().PushAsync({{"nowhere"}});
            std::exception_ptr error;
            const auto run = [](Task<> t, std::exception_ptr& e) -> Task<> {
                try {
                    co_await t;
                } catch (...) { e = std::current_exception(); }
            };
            run(std::move(task), error).Forget();
            std::rethrow_exception(error);
        },
        std::runtime_error);
    EXPECT_EQ(CountViews("Modals"), 0u);
    modals().Push({{"first"}});
    Play(1);
    EXPECT_EQ(modals().Count(), 1);
}

TEST_F(NavigatorTest, ScreensLieOnAStackAndComeBack) {
    auto& screens = *ScreenContainer::Find("Screens");
    screens.Push({{"town", false}});
    screens.Push({{"wood"}, false});
    Play(2);
    EXPECT_FALSE(screens.Screens()[0].View->IsActive());
    screens.Push({{"cave"}});
    Play(2);
    EXPECT_EQ(screens.Screens().size(), 2u) << "the wood was not to be kept";
    screens.PopAsync(true).Forget();
    Play(2);
    EXPECT_TRUE(screens.Current().View->IsActive());
    EXPECT_FLOAT_EQ(screens.Current().View->Owner().alpha, 1);
    EXPECT_EQ(s_hooks, "town.Initialize wood.Initialize cave.Initialize wood.Cleanup town.DidPopEnter cave.Cleanup ");
    EXPECT_EQ(StageCurtain::Find()->Owner().alpha, 0);
}

// Screens that are opened and closed while the first one is still being built end up in the right order.
TEST_F(NavigatorTest, AScreenFollowsTheHeroWhateverElseComesOrGoes) {
    auto& screens = *ScreenContainer::Find("Screens");
    UIService::OpenScreenAsync("town", false).Forget();
    UIService::OpenScreenAsync("hills", false).Forget();
    UIService::CloseScreenAsync(false).Forget();
    UIService::OpenScreenAsync("cave", false).Forget();
    Play(2);
    ASSERT_EQ(screens.Screens().size(), 2u);
    EXPECT_EQ(screens.Screens()[0].ResourcePath, "town");
    EXPECT_EQ(screens.Current().ResourcePath, "cave");
    EXPECT_EQ(log, "");
}

TEST_F(NavigatorTest, AnActivityIsShownOnceAndHiddenOnce) {
    activities().Show({"lazy"});
    activities().Show({"lazy"});
    Play(1);
    EXPECT_EQ(activities().Count(), 1);
    EXPECT_EQ(log, "Cannot transition because the TestActivity at `lazy` is already showing.\n");
    activities().Hide("lazy", false);
    activities().Hide("lazy", false);
    activities().Show({"lazy"});  // the activity is still closing, and has to open again
    Play(1.5);
    EXPECT_EQ(activities().Count(), 1);
    activities().Hide("lazy", false);
    Play(1);
    EXPECT_EQ(CountViews("Activities"), 0u);
    activities().Hide("lazy", false);
    EXPECT_NE(log.find("no activity loaded on the stack by the resource path `lazy`"), std::string::npos);
    EXPECT_EQ(s_hooks, "lazy.Initialize lazy.WillHide lazy.Cleanup lazy.Initialize lazy.WillHide lazy.Cleanup ");
}

TEST_F(NavigatorTest, AnActivityHiddenBeforeItHasComeIsGone) {
    activities().Show({"hesitant"});
    Play(0.1);
    activities().Hide("hesitant", false);
    activities().Show({"toast"});
    Play(0.05);
    activities().Hide("toast", true);
    Play(1);
    EXPECT_EQ(CountViews("Activities"), 0u);
    activities().Show({"toast"});
    Play(1);
    EXPECT_EQ(activities().Count(), 1);
}

TEST_F(NavigatorTest, SheetsReplaceEachOther) {
    Object* view = Object::Make("tabs", &game.Interface());
    auto& sheets = *view->Add<SheetContainer>();
    int left = 0;
    sheets.RegisterAsync({"left", [&](int id, Sheet&) { left = id; }}).Forget();
    sheets.RegisterAsync({"right"}).Forget();
    sheets.ShowAsync("left", false).Forget();
    EXPECT_EQ(sheets.ActiveSheetId(), left);
    sheets.ShowAsync("right", true).Forget();
    sheets.ShowAsync(left, false).Forget();
    Play(1);
    EXPECT_EQ(sheets.ActiveSheet()->Key(), "right");
    EXPECT_FALSE(sheets.GetSheet(left)->IsActive());
    sheets.ShowAsync("right", false).Forget();
    sheets.Hide(false);
    EXPECT_FALSE(sheets.ActiveSheetId());
    EXPECT_NE(log.find("there is a sheet already in transition"), std::string::npos);
    EXPECT_NE(log.find("is already active"), std::string::npos);
    EXPECT_EQ(s_hooks, "left.Initialize right.Initialize left.DidEnter left.DidExit right.DidEnter right.DidExit ");
}

TEST_F(NavigatorTest, SheetsChangePlacesAlsoWhenTheirViewIsHiddenMeanwhile) {
    Object* view = Object::Make("tabs", &game.Interface());
    auto& sheets = *view->Add<SheetContainer>();
    for (const char* key : {"left", "right"}) sheets.RegisterAsync({key}).Forget();
    sheets.ShowAsync("left", false).Forget();
    sheets.ShowAsync("right", true).Forget();
    Play(0.05);
    view->SetActive(false);
    view->SetActive(true);
    Play(0.5);
    EXPECT_EQ(sheets.ActiveSheet()->Key(), "right");
    EXPECT_FLOAT_EQ(sheets.ActiveSheet()->Owner().alpha, 1);
    sheets.ShowAsync("left", false).Forget();
    EXPECT_TRUE(sheets.ActiveSheet()->IsActive());
    EXPECT_EQ(sheets.ActiveSheet()->Key(), "left");
    EXPECT_EQ(log, "");
}

TEST_F(NavigatorTest, AViewThatIsUsedAgainComesAsANewOne) {
    game.Interface().Child("navigator")->Get<ScreenNavigatorSettings>()->enablePooling = true;
    modals().Push({{"first", false}, 0.2f, false});
    modals().Pop(false);
    modals().Push({{"first", false}});
    EXPECT_GT(modals().Backdrops().front()->_shade->color.a, 0.5f);
    Tap({540, 100});
    Play(0.6);
    EXPECT_EQ(modals().Count(), 0) << "a tap beside it closes it";

    activities().Show({"toast"});
    Play(0.1);
    activities().Hide("toast", true);  // while it is still opening
    Play(0.6);
    activities().Show({"toast"});
    Play(0.6);
    ViewRef<Activity> shown;
    ASSERT_TRUE(activities().TryGet("toast", shown));
    EXPECT_FLOAT_EQ(shown.View->Owner().Scale().y, 1);
    EXPECT_FLOAT_EQ(shown.View->Owner().alpha, 1);
}

}  // namespace

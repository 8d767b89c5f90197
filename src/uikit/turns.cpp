#include "uikit/turns.h"

#include <algorithm>

#include "engine/input.h"
#include "engine/scoped_flag.h"
#include "uikit/tutorial_dialog.h"

namespace {

// Seconds without an open page or a touch before an offer opens. Until then the player can look at his reward and at the fight.
constexpr double kCalmSecondsBeforeOffer = 3;
// Seconds without a touch before the card of a new feature opens: a player who taps on and on would close it before he has read it.
constexpr double kCalmSecondsBeforeFeature = 0.5;

// A function that opens a view, and what it waits for before it runs.
struct WaitingStep {
    ViewQueueTurn turn;
    Turns::Step step;
    bool waitsForHome = false;  // whether the step waits until the home screen is shown with no page open
    int dayStepIndex = -1;      // the index among the steps of each day; -1 for other steps
};

struct Queue {
    std::vector<WaitingStep> waiting, day;  // the steps that wait now, and those that each day adds to them
    std::vector<ViewQueueTurn> running;
    std::vector<std::pair<ViewQueueTurn, std::function<bool()>>>
        holds;  // while a function returns true, no step of its turn or a later one opens
    std::function<bool()> isFighting = [] { return false; };
    // hasBegun: whether the first day of this run of the game has begun. waitsForReturnHome: steps for the home
    // screen wait until the player comes back to it.
    bool isOpeningWaitingSteps = false, hasBegun = false, waitsForReturnHome = false;
    double calmSince = 0;                // when a page was last open, a step last ran or a finger last touched the screen
    ISubscription newDay, returnedHome;  // newDay: begins each day's steps; returnedHome: ends waitsForReturnHome
    Ref<StageCurtain> curtain;
};

Queue& State() { return Singleton::Of<Queue>(); }
engine::Life& Forever() { return engine::Game::Current().Forever(); }

// Whether the player is on the home screen, with no page open. Other modes have screens of their own.
bool IsOnHomeScreenWithoutOpenPage() {
    const auto* screens = ScreenContainer::TryFind(UiConstant::Screens);
    const auto screen = screens ? screens->Current() : ViewRef<Screen>();
    return UIService::IsInMainMenu() && !Turns::IsAnyPageOpen() &&
           (!screen.View || screen.ResourcePath == EnumName(ScreenType::screen_main_menu));
}

double Now() { return engine::Game::Current().UnscaledNow(); }

// Whether any of the curtain can be seen that hides the fight while the game changes to another place.
bool IsCurtainVisible() {
    auto& curtain = State().curtain;
    if (!curtain) curtain = StageCurtain::Find();
    return curtain && curtain->Owner().alpha > 0;
}

// Whether no view of the queue may open now, because a page opens or closes, or the curtain or the sleep mode covers the screen.
bool IsEveryTurnHeldBack() {
    const auto* modals = ModalContainer::TryFind(UiConstant::Modals);
    const auto* cover = ActivityContainer::TryFind(UiConstant::ActivitySleepMode);
    return !modals || modals->IsInTransition() || IsCurtainVisible() ||
           (cover && cover->GetShown<Activity>(EnumName(ActivityType::activity_sleep_mode)));
}

// Whether the queue's views of this turn may not open yet.
bool IsTurnHeldBack(ViewQueueTurn turn) {
    if (IsEveryTurnHeldBack()) return true;
    return std::ranges::any_of(State().holds, [turn](const auto& hold) { return turn >= hold.first && hold.second(); });
}

// Finds the first waiting step that may run now. Skips steps that wait for the home screen, the end of a fight or the closing of a page.
auto FindNextStep() {
    const bool isAtHome = !State().waitsForReturnHome && IsOnHomeScreenWithoutOpenPage(), isFighting = State().isFighting(),
               isReading = Turns::IsAnyPageOpen();
    return std::ranges::find_if(State().waiting, [=](const WaitingStep& one) {
        if (isFighting) return one.turn == ViewQueueTurn::Lesson;
        return !(isReading && one.turn == ViewQueueTurn::Feature) && (isAtHome || !one.waitsForHome);
    });
}

bool MayOpenQueuedView(ViewQueueTurn turn) {
    if (TutorialHelper::IsDialogShown()) return false;  // the player is reading a sentence of a lesson
    const engine::Input& hand = engine::Game::Current().GetInput();
    if (turn == ViewQueueTurn::Feature && (hand.IsTouched() || Now() - hand.LastTouch() < kCalmSecondsBeforeFeature)) return false;
    const bool isCalm = turn == ViewQueueTurn::Lesson || turn == ViewQueueTurn::Offer;
    if (isCalm && Turns::IsAnyPageOpen()) return false;
    // An offer also waits while a page of the bottom bar is open.
    if (turn == ViewQueueTurn::Offer && (!UIService::IsInMainMenu() || Now() - State().calmSince < kCalmSecondsBeforeOffer)) return false;
    return std::ranges::all_of(
        State().running, [turn](ViewQueueTurn other) { return other == ViewQueueTurn::Lesson && turn < ViewQueueTurn::Feature; });
}

Task<> Run(WaitingStep next) {
    auto& running = State().running;
    running.push_back(next.turn);
    // Removes the turn from `running` when the step ends, even if it fails.
    struct RunningTurnScope {
        std::vector<ViewQueueTurn>& running;
        ViewQueueTurn turn;
        ~RunningTurnScope() { running.erase(std::ranges::find(running, turn)); }
    } ended{running, next.turn};
    co_await next.step();
}

// Runs the queued steps, which open views, in the order of their turns. Each waits for the next frame at least, so that a step of an earlier
// turn that is queued in the same frame still comes first.
Task<> OpenWaitingSteps() {
    Queue& queue = State();
    if (queue.isOpeningWaitingSteps) co_return;
    const engine::ScopedFlag watching(queue.isOpeningWaitingSteps);
    queue.calmSince = Now();
    while (!queue.waiting.empty()) {
        co_await engine::NextFrame(Forever());
        const engine::Input& hand = engine::Game::Current().GetInput();
        if (Turns::IsAnyPageOpen() || !queue.running.empty() || hand.IsTouched()) queue.calmSince = Now();
        queue.calmSince = std::max(queue.calmSince, hand.LastTouch());
        if (IsEveryTurnHeldBack()) continue;  // skips the search below, as the sleep mode can hold all turns for hours
        const auto first = FindNextStep();
        if (first == queue.waiting.end() || IsTurnHeldBack(first->turn) || !MayOpenQueuedView(first->turn)) continue;
        WaitingStep next = std::move(*first);
        queue.waiting.erase(first);
        Run(std::move(next)).Forget();
    }
}

void Add(WaitingStep one) {
    auto& waiting = State().waiting;
    waiting.insert(std::ranges::upper_bound(waiting, one.turn, {}, &WaitingStep::turn), std::move(one));
}

template <class V>
Task<> WaitUntilClosed(std::shared_ptr<Ref<V>> view) {
    while (*view && (*view)->IsActive()) co_await engine::NextFrame(Forever());
}

}  // namespace

void Turns::Wait(ViewQueueTurn turn, Step step) {
    Add({turn, std::move(step)});
    OpenWaitingSteps().Forget();
}

void Turns::Wait(ViewQueueTurn turn, ModalType modal, Args args, ModalOpening how) {
    Wait(turn, [modal, args = std::move(args), how = std::move(how)] { return Open(modal, args, how); });
}

void Turns::Wait(ViewQueueTurn turn, ActivityType activity, Args args) {
    Wait(turn, [activity, args = std::move(args)] { return Open(activity, args); });
}

void Turns::WaitForHomeScreen(ViewQueueTurn turn, Step step) {
    Add({turn, std::move(step), true});
    OpenWaitingSteps().Forget();
}

Task<> Turns::Open(ModalType modal, Args args, ModalOpening how) {
    const auto opened = std::make_shared<Ref<View>>();
    how.onLoaded = [opened, before = std::move(how.onLoaded)](View& view, const Args& given) {
        *opened = &view;
        if (before) before(view, given);
    };
    co_await UIService::OpenModalAsync(modal, std::move(args), std::move(how));
    co_await WaitUntilClosed(opened);
}

Task<> Turns::Open(ActivityType activity, Args args) {
    const auto opened = std::make_shared<Ref<View>>();
    co_await UIService::OpenActivityAsync(
        std::string(EnumName(activity)), true, [opened](View& view, const Args&) { *opened = &view; }, std::move(args));
    co_await WaitUntilClosed(opened);
}

void Turns::AddDailyStep(ViewQueueTurn turn, Step step) {
    auto& day = State().day;
    day.push_back({turn, std::move(step), true, static_cast<int>(day.size())});
}

void Turns::HoldWhile(std::function<bool()> isBusy, ViewQueueTurn from) { State().holds.emplace_back(from, std::move(isBusy)); }

void Turns::AllowOnlyLessonsWhile(std::function<bool()> isFighting) { State().isFighting = std::move(isFighting); }

bool Turns::IsAnyPageOpen() {
    const auto* activities = ActivityContainer::TryFind(UiConstant::Activities);
    return UIService::GetModalCountActive(UiConstant::Modals) + UIService::GetModalCountActive(UiConstant::ModalPreview) +
               (activities ? activities->Count() : 0) >
           0;
}

bool Turns::IsHeld() { return ::IsTurnHeldBack(ViewQueueTurn::Question); }

bool Turns::IsBusy() {
    const Queue& queue = State();
    const auto next = FindNextStep();
    const bool isNext = next != queue.waiting.end() && next->turn < ViewQueueTurn::Lesson;
    return IsHeld() || isNext || std::ranges::any_of(queue.running, [](ViewQueueTurn turn) { return turn != ViewQueueTurn::Lesson; });
}

void Turns::BeginDay() {
    Queue& queue = State();
    if (!std::exchange(queue.hasBegun, true)) queue.newDay = Sub(&queue, MessageId::new_day, [](const Message&) { BeginDay(); });
    for (const WaitingStep& step : queue.day)  // adds each daily step, unless yesterday's is still waiting
        if (std::ranges::find(queue.waiting, step.dayStepIndex, &WaitingStep::dayStepIndex) == queue.waiting.end()) Add(step);
    OpenWaitingSteps().Forget();
}

void Turns::WaitForReturnHome() {
    Queue& queue = State();
    if (std::exchange(queue.waitsForReturnHome, true)) return;
    queue.returnedHome = Sub(&queue, MessageId::on_in_main_menu, [&queue](const Message& m) {
        if (!m.As<bool>()) return;
        queue.waitsForReturnHome = false;
        queue.returnedHome.Unsubscribe();
    });
}

void Turns::Clear() { State().waiting.clear(); }

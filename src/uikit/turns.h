#pragma once
// The queue of the views that open by themselves, without a tap. Each opens when the one before it has been closed and nothing else, such
// as a victory, has the stage for itself. The order of the enum below decides which comes next, not the order of the calls.
//
//   Turns::Wait(ViewQueueTurn::Reward, modal_letter, {letter});
//
// At the start of the game and of each day, questions come first, then rewards, then offers. Each step checks when its turn comes whether there is
// still a reason to open its view, and does nothing if there is none:
//
//   Turns::AddDailyStep(ViewQueueTurn::Offer, []() -> Task<> {
//       if (HasOffer()) co_await Turns::Open(ActivityType::activity_first_purchase);    // until it has been closed
//   });
//
// The steps of a day wait until the player is on the home screen with no page open, so that they interrupt neither a fight nor his reading.
// Other steps that have time do the same with WaitForHomeScreen.
//
// What the player asks for by a tap needs no turn: UIService opens it.
#include "foundation/ui/ui_service.h"

extern const ModalType modal_letter;

// The kinds of views that wait in the queue. An earlier kind opens before a later one.
enum class ViewQueueTurn {
    Question,
    Reward,
    Feature,  // the card of a feature that has just opened; waits while the player reads a page
    Lesson,   // lasts until the coroutine of its step ends. Questions and rewards may open meanwhile, as a lesson teaches how to take them
    Offer,    // like a lesson, it only comes when no page is open, and not before some seconds have passed without a touch
};

struct Turns {  // lets the views that open by themselves take turns
    using Step = std::function<Task<>()>;
    static void Wait(ViewQueueTurn turn, Step step);
    static void Wait(ViewQueueTurn turn, ModalType modal, Args args = {}, ModalOpening how = {});
    static void Wait(ViewQueueTurn turn, ActivityType activity, Args args = {});
    static void WaitForHomeScreen(ViewQueueTurn turn, Step step);  // as Wait, but the step runs only while the home screen is open

    // For steps: opens a view, and ends when it has been closed.
    static Task<> Open(ModalType modal, Args args = {}, ModalOpening how = {});
    static Task<> Open(ActivityType activity, Args args = {});

    // To be called once, before the game starts: lets the step wait for its turn at the start of the game and of each day.
    static void AddDailyStep(ViewQueueTurn turn, Step step);
    // To be called once, before the game starts: while isBusy returns true, no step of the turn `from` or of a later one opens.
    static void HoldWhile(std::function<bool()> isBusy, ViewQueueTurn from = ViewQueueTurn::Question);
    // To be called once, before the game starts: while isFighting returns true, only lessons open.
    static void AllowOnlyLessonsWhile(std::function<bool()> isFighting);
    // Whether a modal or an activity is open, no matter what opened it. The pages of the bottom bar don't count.
    static bool IsAnyPageOpen();
    static bool IsHeld();  // no queued view may open now: during a victory, a change of place or the sleep mode, for example
    static bool IsBusy();  // IsHeld(), or a step other than a lesson runs, or a question, reward or feature card opens next
    static void BeginDay();
    // For a new player: steps that wait for the home screen open only after he has left it once and come back.
    static void WaitForReturnHome();
    static void Clear();  // forgets all waiting steps, as another player's game begins
};

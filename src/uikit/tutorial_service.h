#pragma once
// What the player has been taught, and what he did for the first time. At most one step of one lesson runs at any time. The goals use
// pages of the whole game. So they are in src/lessons, which may include every page, and register themselves here.
#include <functional>
#include <map>
#include <memory>
#include <set>

#include "foundation/time_update_service.h"
#include "playerdata/player_service.h"
#include "uikit/feature_type.h"
#include "uikit/tutorial_data.h"

struct PlayerTutorial {
    ::TutorialFeatureType TutorialFeatureType = ::TutorialFeatureType::first_tutorial;
    int32_t Step = 0;
    ::TutorialState TutorialState = ::TutorialState::not_open;
    bool LogTracking = true;  // the start of the present step has been reported to analytics
    DESCRIBE(PlayerTutorial, (TutorialFeatureType, Key("tutorial_feature_type")), (Step, Key("step")),
        (TutorialState, Key("tutorial_state")), (LogTracking, Key("log_tracking")))
};

struct PlayerTutorialCollection : BasePlayerComponent {
    engine::Dictionary<TutorialFeatureType, PlayerTutorial> Tutorials;
    // Whether the player has seen the story, tapped the button that starts the boss fight, and used up the free double speed.
    bool IsPlayStoryGame = false, IsFirstTapFightBoss = false, IsUsedX2SpeedFree = false;
    bool IsX2SpeedInterrupt = false;       // double speed has been explained
    std::vector<FeatureType> NewFeatures;  // unlocked features that have not been announced to the player yet
    DESCRIBE(PlayerTutorialCollection, (Tutorials, Key("tutorials")), (IsPlayStoryGame, Key("is_play_story_game")),
        (IsFirstTapFightBoss, Key("is_first_tap_fight_boss")), (IsUsedX2SpeedFree, Key("is_used_x2_speed_free")),
        (IsX2SpeedInterrupt, DeviceOnly), (NewFeatures, Key("new_features")))
};

// One goal of a step. While it is active it counts the player's progress up to requireNumber; as long as its step runs it can show what to tap.
class TutorialUpdater {
public:
    virtual ~TutorialUpdater() = default;
    void InitData(const ::TutorialData& data, std::function<void()> finishStep, std::function<void(const ::TutorialData&)> finishSubStep);
    void ToState(TutorialTypeState state);
    void Dispose();
    virtual void RegisterEvents() = 0;
    virtual void TriggerAfterInitData() = 0;    // checks whether the goal is reached already
    virtual void RecheckProgress() {}           // checks again: some goals can be reached without a message
    virtual bool IsPossible() { return true; }  // false: the player can't do it now, for lack of money for example
    virtual bool TriggerCondition() = 0;        // shows what to tap now; false if there is nothing to tap on the present screen
    virtual void ExplainGoal() {}               // called when the hand points at what to tap: may open a dialog that explains the goal
    virtual void TriggerAfterFinish() = 0;      // hides what TriggerCondition has shown

    void UpdateProgress(int numberAdd) { UpdateProgressCustom(TutorialProgress + numberAdd); }
    void UpdateProgressCustom(int number);  // sets the progress instead of adding to it
    bool IsComplete() const {
        return TutorialData.requireNumber != TutorialConstant::INFINITY_REQUIRE && TutorialProgress >= TutorialData.requireNumber;
    }

    ::TutorialData TutorialData;
    int TutorialProgress = 0;  // how much of TutorialData.requireNumber is done
    ::TutorialTypeState TutorialTypeState = ::TutorialTypeState::inactive;

protected:
    template <class E>
    void Listen(E channel, Messenger::Callback callback) {
        Subscriptions.push_back(Sub(this, channel, std::move(callback)));
    }
    std::vector<ISubscription> Subscriptions;

private:
    std::function<void()> _finishStepAction;                          // saves the step as done; called when its main goal is reached
    std::function<void(const ::TutorialData&)> _finishSubStepAction;  // called when this goal is reached
};

// Watches one condition of a lesson that is not open yet.
class TutorialUnlocker {
public:
    virtual ~TutorialUnlocker() { Dispose(); }
    virtual void InitData(TutorialFeatureType tutorialFeatureType, const TutorialUnlockConditionValueCsv& condition) = 0;
    void Dispose();
    bool IsFinished = false;  // whether the condition has been fulfilled

protected:
    std::vector<ISubscription> Subscriptions;
};

class TutorialService final : public PlayerServiceOf<PlayerTutorialCollection>, public IUpdateInGameTime {
public:
    TutorialService();
    ~TutorialService() override;
    void Initialize() override;
    void UpdatePlayerCollection() override;
    void UpdateInGameTime(float dt) override;

    // ---- lessons
    // Functions that make the objects which watch over a lesson: an updater for each goal, an unlocker for each condition that opens it.
    struct GoalFactories {
        std::function<std::unique_ptr<TutorialUpdater>(TutorialType)> makeUpdater;
        std::function<std::unique_ptr<TutorialUnlocker>(TutorialUnlockType)> makeUnlocker;
    };
    static void SetGoalFactories(GoalFactories factories);
    // Goes on with a lesson that is open, and waits for the conditions of later ones. To be called when the player begins to play.
    void InitTutorials();
    // Called by an unlocker whose condition is met. The lesson opens once all of its unlockers are done.
    void OnTutorialUnlock(TutorialFeatureType tutorialFeatureType, TutorialUnlocker* unlocker);
    void CheckActiveTutorialToExecute();  // begins the lesson whose turn it is, unless it is running already
    bool IsInAnyTutorial() const { return _tutorialStepUpdater != nullptr; }
    bool IsTeaching(TutorialType type) const;  // whether the running step has a goal of this kind
    bool IsTutorialCompleted(TutorialFeatureType tutorialFeatureType);
    void UpdateHandSoon();  // points the tutorial's hand at what to tap next; to be called when what is on the screen has changed

    // ---- what the player has done for the first time
    bool IsPlayStoryGame() { return GetRecord().IsPlayStoryGame; }                      // whether the player has seen the story
    void SetPlayStoryGame() { SetAndSave(GetRecord().IsPlayStoryGame); }                // notes that the story was seen
    bool IsFirstTapBossFight() { return GetRecord().IsFirstTapFightBoss; }              // whether the boss button was ever tapped
    void SetFirstTapBossFight() { SetAndSave(GetRecord().IsFirstTapFightBoss); }        // notes that the boss button was tapped
    bool IsUsedX2SpeedFree() { return GetRecord().IsUsedX2SpeedFree; }                  // whether the one free use of double speed is gone
    void SetX2SpeedFree() { SetAndSave(GetRecord().IsUsedX2SpeedFree); }                // notes that the free use of double speed is gone
    bool IsX2SpeedInterrupt() { return GetRecord().IsX2SpeedInterrupt; }                // whether double speed was explained
    void FirstTriggerX2SpeedTutorial() { SetAndSave(GetRecord().IsX2SpeedInterrupt); }  // notes that double speed was explained

    // ---- the features that have opened but have not been announced yet. The list is saved, so that the next start can announce them
    void AddNewFeature(FeatureType feature);     // notes that the feature has opened and has yet to be announced
    bool IsNew(FeatureType feature);             // whether the feature has not been announced yet
    void RemoveNewFeature(FeatureType feature);  // marks the feature as announced. Called by the page that announces it, once it is open

private:
    class TutorialStepUpdater;
    void SetAndSave(bool& flag) {
        if (!std::exchange(flag, true)) SavePlayerCollection();
    }
    void MendRecord(PlayerTutorialCollection& record) override { RekeyById(record.Tutorials, &PlayerTutorial::TutorialFeatureType); }
    PlayerTutorial& RecordOf(TutorialFeatureType feature);
    void RegisterUnlockCondition(const TutorialUnlockConditionCsv& data);
    PlayerTutorial* FindLessonToTeach();
    bool IsPossible(const PlayerTutorial& lesson) const;
    void UpdateTutorialUpdater(PlayerTutorial& activeTutorial);  // begins the lesson's present step
    void OnFinishMainSaveStep(TutorialFeatureType feature);      // saves that the lesson's present step is done
    void OnCompleteStep(TutorialFeatureType feature);            // goes on with the lesson's next step, or with another lesson
    void EndStep();                                              // stops the present step, whether it is done or not, and saves nothing
    void SkipStuckLesson(float dt);  // lets other lessons go first when the present one has been impossible for 10 s
    const Tutorial::TutorialDataConfig* _tutorialData = nullptr;
    std::shared_ptr<TutorialStepUpdater> _tutorialStepUpdater;
    // The conditions that have to be met before a lesson begins.
    std::map<TutorialFeatureType, std::vector<std::unique_ptr<TutorialUnlocker>>> _tutorialUnlockers;
    std::set<TutorialFeatureType> _stuckLessons;  // lessons that lack something they need: others go first until it is there
    float _stuckSeconds = 0;                      // for how long the present step has been impossible, as for lack of gold
    // Whether InitTutorials was called, and whether UpdateHandSoon was called and the hand has not been placed since.
    bool _hasInitTutorialsRun = false, _willUpdateHand = false;
};

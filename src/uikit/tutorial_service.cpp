#include "uikit/tutorial_service.h"

#include "analytics/attribution.h"
#include "analytics/trackers.h"
#include "engine/log.h"
#include "foundation/load_resource_service.h"
#include "uikit/tutorial_hand.h"

using engine::EnumName;

TutorialService::TutorialService() : PlayerServiceOf("player_tutorials") {}

static TutorialService::GoalFactories& GetGoalFactories() { return Singleton::Of<TutorialService::GoalFactories>(); }
static engine::Life& Forever() { return engine::Game::Current().Forever(); }

// ---------------------------------------------------------------- one goal

void TutorialUpdater::InitData(
    const ::TutorialData& data, std::function<void()> finishStep, std::function<void(const ::TutorialData&)> finishSubStep) {
    TutorialData = data;
    _finishStepAction = std::move(finishStep);
    _finishSubStepAction = std::move(finishSubStep);
}

void TutorialUpdater::ToState(::TutorialTypeState state) {
    TutorialTypeState = state;
    if (state != ::TutorialTypeState::active) return;
    RegisterEvents();
    TriggerAfterInitData();
}

void TutorialUpdater::UpdateProgressCustom(int number) {
    if (TutorialTypeState != ::TutorialTypeState::active) return;  // a goal is reached only once
    TutorialProgress = number;
    if (!IsComplete()) return;
    TutorialTypeState = ::TutorialTypeState::finish;
    TriggerAfterFinish();
    if (TutorialData.finishStep) _finishStepAction();
    _finishSubStepAction(TutorialData);
}

void TutorialUpdater::Dispose() {
    TriggerAfterFinish();
    for (ISubscription& subscription : std::exchange(Subscriptions, {})) subscription.Unsubscribe();
}

void TutorialUnlocker::Dispose() {
    for (ISubscription& subscription : std::exchange(Subscriptions, {})) subscription.Unsubscribe();
}

// ---------------------------------------------------------------- the step that runs

// The running step of a lesson. It may finish, and be replaced by the next one, during its own InitData. From then on it activates no
// further goals and ignores what its goals report.
class TutorialService::TutorialStepUpdater : public std::enable_shared_from_this<TutorialStepUpdater> {
public:
    TutorialStepUpdater(TutorialService& service, TutorialFeatureType feature, int stepId)
        : TutorialFeatureType(feature), StepId(stepId), _service(service) {}

    void InitData(const TutorialStepCsv& step) {
        const auto keep = shared_from_this();
        for (const TutorialData& data : step.tutorialData) {
            auto updater = GetGoalFactories().makeUpdater ? GetGoalFactories().makeUpdater(data.tutorialType) : nullptr;
            if (!updater) {
                engine::LogError("[TUTORIAL] not have {}", EnumName(data.tutorialType));
                continue;
            }
            updater->InitData(
                data, [this, &data] { OnFinishMainStep(data); }, [this](const TutorialData& finished) { OnFinishSubStep(finished); });
            if (data.finishStep) MainSubStepId = data.subStepId;
            _tutorialUpdaters.push_back(std::move(updater));
        }
        for (size_t i = 0; i < _tutorialUpdaters.size() && !_isOver; ++i)
            if (_tutorialUpdaters[i]->TutorialData.subStepId <= MainSubStepId) _tutorialUpdaters[i]->ToState(TutorialTypeState::active);
    }

    bool IsPossible() const {
        return std::ranges::all_of(_tutorialUpdaters,
            [](const auto& updater) { return updater->TutorialTypeState != TutorialTypeState::active || updater->IsPossible(); });
    }

    // Lets the last goal that can do so show what to tap. While one of the active goals is not possible, nothing is shown.
    void ShowWhatToTap() {
        for (size_t i = 0; i < _tutorialUpdaters.size() && !_isOver; ++i)
            if (_tutorialUpdaters[i]->TutorialTypeState == TutorialTypeState::active) _tutorialUpdaters[i]->RecheckProgress();
        if (_isOver) return;
        if (!IsPossible()) {
            // Only a hand that this lesson has placed goes: the one on the same page may be another hint's.
            if (!std::exchange(_hasPointed, false)) return;
            for (const auto& updater : _tutorialUpdaters)
                if (updater->TutorialTypeState == TutorialTypeState::active) updater->TriggerAfterFinish();
            return;
        }
        for (size_t i = _tutorialUpdaters.size(); i-- > 0 && !_isOver;) {
            if (_tutorialUpdaters[i]->TutorialTypeState == TutorialTypeState::inactive || !_tutorialUpdaters[i]->TriggerCondition())
                continue;
            _hasPointed = true;
            for (size_t with = 0; with < _tutorialUpdaters.size() && !_isOver; ++with)
                if (_tutorialUpdaters[with]->TutorialTypeState == TutorialTypeState::active) _tutorialUpdaters[with]->ExplainGoal();
            return;
        }
    }

    bool Has(TutorialType type) const {
        return std::ranges::any_of(_tutorialUpdaters, [type](const auto& updater) {
            return updater->TutorialData.tutorialType == type && updater->TutorialTypeState == TutorialTypeState::active;
        });
    }

    void Dispose() {
        if (std::exchange(_isOver, true)) return;
        for (const auto& updater : _tutorialUpdaters) updater->Dispose();
    }

    const ::TutorialFeatureType TutorialFeatureType;
    const int StepId;
    int MainSubStepId = -1;  // the number of the goal that finishes the step

private:
    void LogFinishedGoal(const TutorialData& data) const {
        FirebaseTutorialTracker::LogTutorial(static_cast<int>(TutorialFeatureType), StepId, EnumName(data.tutorialType));
    }

    // Saves that the step is done. Runs when the player reaches its main goal, although smaller goals may follow.
    void OnFinishMainStep(const TutorialData& data) {
        if (_isOver) return;
        LogFinishedGoal(data);  // before the next lesson begins
        _service.OnFinishMainSaveStep(TutorialFeatureType);
        Pub(this, TutorialMessageId::tutorial_finish_main_step, TutorialFeatureType);
    }

    void OnFinishSubStep(const TutorialData& data) {
        if (_isOver) return;
        const auto keep = shared_from_this();
        if (!data.finishStep) LogFinishedGoal(data);
        const bool isMoreToDo = std::ranges::any_of(_tutorialUpdaters, [this](const auto& updater) {
            return updater->TutorialData.subStepId >= MainSubStepId && updater->TutorialTypeState != TutorialTypeState::finish;
        });
        if (!isMoreToDo) {
            _service.OnCompleteStep(TutorialFeatureType);
            return Pub(this, TutorialMessageId::tutorial_finish_all_sub_step, TutorialFeatureType);
        }
        if (data.subStepId >= MainSubStepId)
            for (size_t i = 0; i < _tutorialUpdaters.size(); ++i)
                if (_tutorialUpdaters[i]->TutorialData.subStepId == data.subStepId + 1) {
                    _tutorialUpdaters[i]->ToState(TutorialTypeState::active);
                    break;
                }
        _service.UpdateHandSoon();
    }

    TutorialService& _service;
    std::vector<std::unique_ptr<TutorialUpdater>> _tutorialUpdaters;
    bool _isOver = false;
    bool _hasPointed = false;  // whether one of the goals shows what to tap
};

// ---------------------------------------------------------------- the service

TutorialService::~TutorialService() = default;

void TutorialService::SetGoalFactories(GoalFactories factories) { GetGoalFactories() = std::move(factories); }

void TutorialService::Initialize() {
    _tutorialData = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Tutorial::TutorialDataConfig>();
    CreateOrLoadPlayerCollection();
}

void TutorialService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    if (!_hasInitTutorialsRun) return;
    EndStep();  // the running step belongs to the record that was replaced
    _stuckLessons.clear();
    InitTutorials();
}

PlayerTutorial& TutorialService::RecordOf(TutorialFeatureType feature) {
    if (PlayerTutorial* record = GetRecord().Tutorials.Find(feature)) return *record;
    return GetRecord().Tutorials[feature] = {feature, TutorialConstant::DEFAULT_FIRST_STEP, TutorialState::not_open, false};
}

bool TutorialService::IsTutorialCompleted(TutorialFeatureType tutorialFeatureType) {
    const PlayerTutorial* record = GetRecord().Tutorials.Find(tutorialFeatureType);
    return record && record->TutorialState == TutorialState::done;
}

bool TutorialService::IsTeaching(TutorialType type) const { return _tutorialStepUpdater && _tutorialStepUpdater->Has(type); }

void TutorialService::InitTutorials() {
    if (!std::exchange(_hasInitTutorialsRun, true)) {
        SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateInGameTime(this);
        using enum TutorialMessageId;
        for (const TutorialMessageId moved : {main_sheet_opened, main_sheet_closed, sheet_opened, screen_opened, tutorial_modal_opened,
                 tutorial_modal_closed, tutorial_expand_setting_opened})
            Listen(moved, [this](const Message&) { UpdateHandSoon(); });
    }
    _tutorialUnlockers.clear();
    for (const TutorialUnlockConditionCsv& row : _tutorialData->GetAllUnlockCondition())
        if (RecordOf(row.tutorialFeatureType).TutorialState == TutorialState::not_open) RegisterUnlockCondition(row);
    CheckActiveTutorialToExecute();
}

// A condition that is true already opens no lesson: a player who has had the feature for a while knows it.
void TutorialService::RegisterUnlockCondition(const TutorialUnlockConditionCsv& data) {
    std::vector<std::unique_ptr<TutorialUnlocker>> unlockers;
    for (const TutorialUnlockConditionValueCsv& condition : data.conditions) {
        auto unlocker = GetGoalFactories().makeUnlocker ? GetGoalFactories().makeUnlocker(condition.tutorialUnlockType) : nullptr;
        if (!unlocker) continue;
        unlocker->InitData(data.tutorialFeatureType, condition);
        unlockers.push_back(std::move(unlocker));
    }
    _tutorialUnlockers[data.tutorialFeatureType] = std::move(unlockers);
}

void TutorialService::OnTutorialUnlock(TutorialFeatureType tutorialFeatureType, TutorialUnlocker* unlocker) {
    if (unlocker) unlocker->Dispose();
    const auto found = _tutorialUnlockers.find(tutorialFeatureType);
    if (found == _tutorialUnlockers.end() || !std::ranges::all_of(found->second, [](const auto& other) { return other->IsFinished; }))
        return;
    PlayerTutorial& record = RecordOf(tutorialFeatureType);
    if (record.TutorialState != TutorialState::not_open) return;
    record.TutorialState = TutorialState::doing;
    SavePlayerCollection();
    CheckActiveTutorialToExecute();
}

// Whether the player can do everything now that the lesson's next step asks for.
bool TutorialService::IsPossible(const PlayerTutorial& lesson) const {
    if (_tutorialStepUpdater && _tutorialStepUpdater->TutorialFeatureType == lesson.TutorialFeatureType)
        return _tutorialStepUpdater->IsPossible();
    const TutorialStepCsv* step = _tutorialData->TryGetTutorialOfStep(lesson.TutorialFeatureType, lesson.Step);
    if (!step || !GetGoalFactories().makeUpdater) return true;
    const auto last = std::ranges::find(step->tutorialData, true, &TutorialData::finishStep);  // only the goals up to the main one count
    return std::all_of(step->tutorialData.begin(), last == step->tutorialData.end() ? last : last + 1, [](const TutorialData& data) {
        const auto goal = GetGoalFactories().makeUpdater(data.tutorialType);
        if (goal) goal->InitData(data, {}, {});
        return !goal || goal->IsPossible();
    });
}

// Returns the lesson to teach now: the first open lesson in the table's order, without those in _stuckLessons whose next step is still
// impossible. If only such lessons are open, returns the first of them; null if no lesson with steps is open.
PlayerTutorial* TutorialService::FindLessonToTeach() {
    PlayerTutorial* first = nullptr;
    for (const TutorialUnlockConditionCsv& row : _tutorialData->GetAllUnlockCondition()) {
        PlayerTutorial* record = GetRecord().Tutorials.Find(row.tutorialFeatureType);
        if (!record || record->TutorialState != TutorialState::doing ||
            _tutorialData->GetLastStepOfTutorial(row.tutorialFeatureType) == TutorialConstant::NOT_HAVE_DATA_STEP)
            continue;
        if (!_stuckLessons.contains(row.tutorialFeatureType) || IsPossible(*record)) return record;
        if (!first) first = record;
    }
    return first;
}

void TutorialService::CheckActiveTutorialToExecute() {
    PlayerTutorial* first = FindLessonToTeach();
    if (!first) return;
    _stuckLessons.erase(first->TutorialFeatureType);
    if (_tutorialStepUpdater && _tutorialStepUpdater->TutorialFeatureType == first->TutorialFeatureType)
        return;  // this lesson is running already, and goes to its next step by itself
    UpdateTutorialUpdater(*first);
}

void TutorialService::EndStep() {
    const auto old = std::exchange(_tutorialStepUpdater, nullptr);
    if (!old) return;
    old->Dispose();
    // Keeps the old step until the next frame: one of its own functions may have led here.
    [](std::shared_ptr<TutorialStepUpdater>) -> engine::Task<> { co_await engine::NextFrame(Forever()); }(old).Forget();
}

void TutorialService::UpdateTutorialUpdater(PlayerTutorial& activeTutorial) {
    const TutorialFeatureType feature = activeTutorial.TutorialFeatureType;
    const TutorialStepCsv* step = _tutorialData->TryGetTutorialOfStep(feature, activeTutorial.Step);
    if (!step) {
        OnFinishMainSaveStep(feature);
        return OnCompleteStep(feature);
    }
    EndStep();
    const auto running = _tutorialStepUpdater = std::make_shared<TutorialStepUpdater>(*this, feature, activeTutorial.Step);
    if (!activeTutorial.LogTracking) {
        FirebaseTutorialTracker::LogTutorial(static_cast<int>(feature), step->stepId, {});
        activeTutorial.LogTracking = true;
        SavePlayerCollection();
    }
    running->InitData(*step);
    UpdateHandSoon();
}

void TutorialService::OnFinishMainSaveStep(TutorialFeatureType feature) {
    PlayerTutorial* record = GetRecord().Tutorials.Find(feature);
    const int last = _tutorialData->GetLastStepOfTutorial(feature);
    if (!record || record->TutorialState != TutorialState::doing || last == TutorialConstant::NOT_HAVE_DATA_STEP) return;
    record->LogTracking = false;
    const bool isDone = ++record->Step > last;
    if (isDone) record->TutorialState = TutorialState::done;
    SavePlayerCollection();
    if (!isDone) return;
    if (feature == TutorialFeatureType::first_tutorial) Singleton::Of<AppsFlyerService>().LogEventCompleteFirstTutorial();
    Pub(this, MessageId::tutorial_completed, feature);
}

void TutorialService::OnCompleteStep(TutorialFeatureType feature) {
    // The running step may belong to another lesson already.
    if (_tutorialStepUpdater && _tutorialStepUpdater->TutorialFeatureType == feature) EndStep();
    PlayerTutorial* record = GetRecord().Tutorials.Find(feature);
    if (!_tutorialStepUpdater && record && record->TutorialState == TutorialState::doing && FindLessonToTeach() == record)
        return UpdateTutorialUpdater(*record);
    CheckActiveTutorialToExecute();
}

// ---------------------------------------------------------------- what has opened

void TutorialService::AddNewFeature(FeatureType feature) {
    GetRecord().NewFeatures.push_back(feature);
    SavePlayerCollection();
}

bool TutorialService::IsNew(FeatureType feature) {
    const auto& opened = GetRecord().NewFeatures;
    return std::ranges::find(opened, feature) != opened.end();
}

void TutorialService::RemoveNewFeature(FeatureType feature) {
    if (std::erase(GetRecord().NewFeatures, feature) > 0) SavePlayerCollection();
}

// ---------------------------------------------------------------- the hand

void TutorialService::UpdateHandSoon() {
    if (!_tutorialStepUpdater || std::exchange(_willUpdateHand, true)) return;
    const auto updateSoon = [](TutorialService& self) -> engine::Task<> {
        co_await engine::Frames(2, Forever());
        self._willUpdateHand = false;
        if (const auto step = self._tutorialStepUpdater) step->ShowWhatToTap();
    };
    updateSoon(*this).Forget();
}

// Lets other lessons go first when the present step has been impossible for 10 s: gold comes in a moment, a key may take a day.
void TutorialService::SkipStuckLesson(float dt) {
    constexpr float kPatience = 10;
    _stuckSeconds = _tutorialStepUpdater && !_tutorialStepUpdater->IsPossible() ? _stuckSeconds + dt : 0;
    if (_stuckSeconds >= kPatience) _stuckLessons.insert(_tutorialStepUpdater->TutorialFeatureType);
    if (!_stuckLessons.empty()) CheckActiveTutorialToExecute();
}

// Shows the hand again when it is gone, because its page was closed or another hint has used the hand.
void TutorialService::UpdateInGameTime(float dt) {
    SkipStuckLesson(dt);
    if (_tutorialStepUpdater && (!TutorialHand::PointedWidget() || !_tutorialStepUpdater->IsPossible())) UpdateHandSoon();
}

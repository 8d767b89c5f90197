#include "lessons/register.h"

#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/log_helper.h"
#include "lessons/activity_story.h"
#include "lessons/lesson_kinds.h"
#include "lessons/tutorial_unlockers.h"
#include "start/start_game.h"

namespace {
struct LessonSettings {
    bool areLessonsOff = false;
};
}  // namespace

void RegisterLessons(engine::Game& game) {
    game.GetTemplates().Register<ActivityStory, StoryPage, StoryPageUnit>();
    Singleton::Of<LoadResourceService>().AddTableToPreload<Tutorial::TutorialDataConfig>();
    auto& kinds = Singleton::Of<LessonKinds>();
    AddEarlyFeatureKinds(kinds);
    AddGrowthKinds(kinds);
    AddSideModeAndEventKinds(kinds);
    TutorialService::SetGoalFactories({[](TutorialType type) -> std::unique_ptr<TutorialUpdater> {
                                           const auto& all = Singleton::Of<LessonKinds>();
                                           const auto kind = all.find(type);
                                           if (kind == all.end()) return nullptr;
                                           if (kind->second.make) return kind->second.make();
                                           return std::make_unique<LessonKindUpdater>(kind->second);
                                       },
        &MakeTutorialUnlocker});
    StartGame::SetStoryPlayedCheck([] { return PlayerService::Of<TutorialService>().IsPlayStoryGame(); });
    StartGame::At(StartMoment::Done, []() -> engine::Task<> {
        if (!Singleton::Of<LessonSettings>().areLessonsOff) PlayerService::Of<TutorialService>().InitTutorials();
        return {};
    });
}

void LeaveOutLessons(std::string_view because) {
    LogHelper::Log("Neither story nor lessons: " + std::string(because));
    Singleton::Of<LessonSettings>().areLessonsOff = true;
    StartGame::SetStoryPlayedCheck({});
}

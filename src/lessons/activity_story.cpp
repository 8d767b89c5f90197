#include "lessons/activity_story.h"

#include <algorithm>

#include "analytics/trackers.h"
#include "foundation/sound/audio_utility.h"
#include "start/start_game.h"
#include "uikit/turns.h"
#include "uikit/tutorial_service.h"

using engine::Delay, engine::Scaled;

// ---------------------------------------------------------------- a picture

void StoryPageUnit::Initialize() {
    _sentence->SetActive(_isShowSentence);
    Owner().alpha = 0;
}

void StoryPageUnit::Frame(float) {
    const engine::Vec2 room = Owner().Size(), size = picture->Size();
    if (size.x <= 0 || size.y <= 0) return;
    picture->SetScale(std::min(room.x / size.x, (room.y - (_isShowSentence ? sentenceHeight : 0)) / size.y));
    _sentence->SetSize({size.x * picture->Scale().x, _sentence->Size().y});
}

Task<> StoryPageUnit::ShowWithAnim(bool isLast, engine::Life& life) {
    engine::Animate(Owner(), 0, _maxAlpha, Scaled{_fadeInDuration}, [this](float alpha) { Owner().alpha = alpha; });
    const float hold = _isShowSentence ? _timeShowWithSentence : _timeShowWithoutSentence;
    co_await Delay(Scaled{_fadeInDuration + (isLast ? 0 : hold)}, life);
}

void StoryPageUnit::ShowWithoutAnim() {
    engine::StopTweens(Owner());
    Owner().alpha = _maxAlpha;
}

// ---------------------------------------------------------------- a page

void StoryPage::Initialize(int pageIndex) {
    _pageIndex = pageIndex;
    Owner().SetActive(true);
    Owner().alpha = 0;
    for (const auto& unit : _storyPageUnits) unit->Initialize();
}

Task<> StoryPage::ShowPageUnits(size_t beginIndex, bool doFade, engine::Life& life) {
    if (doFade) _fadeTween = engine::Animate(Owner(), 0, 1, Scaled{_duration}, [this](float alpha) { Owner().alpha = alpha; });
    for (size_t i = beginIndex; i < _storyPageUnits.size(); ++i) {
        _currentIndex = i;
        co_await _storyPageUnits[i]->ShowWithAnim(i + 1 == _storyPageUnits.size(), life);
        FirebaseTracker::LogIntro(_pageIndex, static_cast<int>(i));
    }
    IsShowAll = true;
}

bool StoryPage::ShowCurrentPictureAtOnce() {
    _fadeTween.Stop();
    Owner().alpha = 1;
    _storyPageUnits[_currentIndex]->ShowWithoutAnim();
    FirebaseTracker::LogIntro(_pageIndex, static_cast<int>(_currentIndex));
    IsShowAll = _currentIndex + 1 == _storyPageUnits.size();
    return !IsShowAll;
}

Task<> StoryPage::FadeOutRoutine(engine::Life& life) {
    _fadeTween = engine::Animate(Owner(), 1, 0, Scaled{_duration}, [this](float alpha) { Owner().alpha = alpha; });
    co_await Delay(Scaled{_duration}, life);
}

// ---------------------------------------------------------------- the story

Task<> ActivityStory::Initialize(Args) {
    button->onClick = [this] { HandleOnClick(); };
    for (size_t i = 0; i < pages.size(); ++i) pages[i]->Initialize(static_cast<int>(i));
    ShowPages(0);
    SingleBehaviour::Of<Sound::SoundManager>().PlayMusic(AudioUtility::GetAudioClip(AudioClipName::bgm_prologue));
    return {};
}

void ActivityStory::ShowPages(size_t index, size_t fromUnit, bool doFade) {
    _currentPageIndex = index;
    _showing.Restart();
    Run(fromUnit, doFade).Forget();
}

Task<> ActivityStory::Run(size_t fromUnit, bool doFade) {
    co_await Page().ShowPageUnits(fromUnit, doFade, _showing);
    FirebaseTutorialTracker::LogTutorial(static_cast<int>(TutorialFeatureType::story), static_cast<int>(_currentPageIndex) + 1, {});
    co_await Delay(Scaled{_delayTransitionPage}, _showing);
    button->Owner().SetActive(false);
    if (IsLastPage()) co_return PlayGame().Forget();
    co_await Page().FadeOutRoutine(_showing);
    button->Owner().SetActive(true);
    ShowPages(_currentPageIndex + 1);
}

void ActivityStory::HandleOnClick() {
    if (_isGotoGame) return;
    if (Page().IsShowAll) {
        if (IsLastPage()) return PlayGame().Forget();
        Page().FadeOut();
        return ShowPages(_currentPageIndex + 1);
    }
    _showing.Restart();
    if (Page().ShowCurrentPictureAtOnce()) ShowPages(_currentPageIndex, Page().CurrentPictureIndex() + 1, false);
}

Task<> ActivityStory::PlayGame() {
    if (std::exchange(_isGotoGame, true)) co_return;
    _showing.Restart();
    PlayerService::Of<TutorialService>().SetPlayStoryGame();
    Singleton::Of<PlayerSaveLoadService>().SaveSoon();  // so that the story does not come again if the game ends now
    const Ref<ActivityStory> self = this;
    Turns::WaitForReturnHome();
    co_await StartGame::Play();
    if (!self) co_return;
    if (auto* layer = ActivityContainer::Of(Owner())) layer->Hide(std::string(EnumName(ActivityType::activity_story)), true);
}

#pragma once
// The story that a new player sees once, before the first fight: three pages of three pictures. A tap shows the next picture at once.
#include "foundation/ui/ui_service.h"

// One picture of a story page, with the sentence below it.
class StoryPageUnit : public engine::Component {
public:
    bool _isShowSentence = true;  // false: the picture has no sentence, and fills its room too
    float _maxAlpha = 1, _fadeInDuration = 0.5f, _timeShowWithSentence = 3, _timeShowWithoutSentence = 1;
    float sentenceHeight = 96;  // height of the room for the sentence below the picture
    Ref<Object> _sentence, picture;
    DESCRIBE(StoryPageUnit, _isShowSentence, _maxAlpha, _fadeInDuration, _timeShowWithSentence, _timeShowWithoutSentence, sentenceHeight,
        _sentence, picture)
    void Initialize();
    // Fades the picture in, then waits while the player looks at it. isLast: the last picture of its page, after which there is no wait.
    Task<> ShowWithAnim(bool isLast, engine::Life& life);
    void ShowWithoutAnim();

protected:
    void Frame(float seconds) override;  // scales the picture to its third of the screen
};

class StoryPage : public engine::Component {
public:
    std::vector<Ref<StoryPageUnit>> _storyPageUnits;
    float _duration = 1;  // seconds for which a page fades in, and out
    DESCRIBE(StoryPage, _storyPageUnits, _duration)
    void Initialize(int pageIndex);
    // Shows the page's pictures one after the other, from `beginIndex` on. doFade: the page itself fades in meanwhile.
    Task<> ShowPageUnits(size_t beginIndex, bool doFade, engine::Life& life);
    bool ShowCurrentPictureAtOnce();  // shows the present picture at once, without fading; false if it is the page's last
    Task<> FadeOutRoutine(engine::Life& life);
    // Hides the page at once, without fading.
    void FadeOut() {
        _fadeTween.Stop();
        Owner().alpha = 0;
    }
    bool IsShowAll = false;  // whether all pictures of the page are shown
    size_t CurrentPictureIndex() const { return _currentIndex; }

private:
    int _pageIndex = 0;
    size_t _currentIndex = 0;
    engine::Tween _fadeTween;
};

class ActivityStory : public Activity {
public:
    Task<> Initialize(Args args) override;
    std::vector<Ref<StoryPage>> pages;
    Ref<engine::Button> button;      // covers the whole screen: a tap shows the next picture
    float _delayTransitionPage = 3;  // seconds for which a finished page stays before the next one comes
    DESCRIBE(ActivityStory, pages, button, _delayTransitionPage)

private:
    void HandleOnClick();
    // Shows the page with this index from the picture `fromUnit` on, and then the pages after it.
    void ShowPages(size_t index, size_t fromUnit = 0, bool doFade = true);
    Task<> Run(size_t fromUnit, bool doFade);
    Task<> PlayGame();  // ends the story: opens the campaign and then closes this view
    StoryPage& Page() { return *pages[_currentPageIndex]; }
    bool IsLastPage() const { return _currentPageIndex + 1 >= pages.size(); }
    size_t _currentPageIndex = 0;
    bool _isGotoGame = false;     // whether the story is over and the campaign is being opened
    engine::Life _showing{this};  // life of the task that shows the pictures and pages one after another; a tap ends that task
};

#include "engine/painter.h"
#include "foundation/ui/showing.h"

using engine::LogError, engine::LogWarning;

void ScreenContainer::Created() { RegisterName(*this); }

Task<> ScreenContainer::PushAsync(ScreenOptions options, Args args) {
    const WindowOptions& how = options.options;
    CheckKey(how.resourcePath);
    if (_inTransition) {
        LogError("Cannot transition because there is a screen already in transition.");
        co_return;
    }
    engine::Life& life = WhileShown();
    const ScreenNavigatorSettings& settings = Settings();
    Transition transition(*this);
    ViewRef<Screen> entry{nullptr, how.resourcePath, how.poolingPolicy};
    const Ref<Screen> before = Current().View;
    ScopeGuard coming{[self = Ref<ScreenContainer>(this), &entry, before] {
        if (StageCurtain* curtain = StageCurtain::Find()) curtain->OpenAtOnce();
        if (before) before->Owner().alpha = 1;
        if (self) self->ReleaseView(entry.View, entry.PoolingPolicy);
    }};
    entry.View = MakeView<Screen>(how);
    const Ref<Screen> screen = entry.View;
    if (how.onLoaded) how.onLoaded(*screen, args);
    const double latest = GetGame().SecondsUnpaused() + MAX_TIME_OPENING;
    if (!co_await AwaitUntil(latest, AwaitHook(screen, &Screen::Initialize, args)) ||
        !co_await AwaitUntil(latest, AwaitHook(before, &Screen::WillPushExit, args)) ||
        !co_await AwaitUntil(latest, AwaitHook(screen, &Screen::WillPushEnter, args))) {
        LogError("`{}` has not come within {} seconds and is given up.", how.resourcePath, MAX_TIME_OPENING);
        co_return;
    }

    const PaperMotion enters = ChooseMotion(screen ? screen->enters : PaperMotion::None, settings.screenEnter, how.playAnimation);
    StageCurtain* curtain = enters == PaperMotion::Curtain ? StageCurtain::Find() : nullptr;
    if (curtain) co_await curtain->Close(life);
    if (before)
        co_await before->PlayMotion(
            curtain ? PaperMotion::None : ChooseMotion(before->leaves, settings.screenExit, how.playAnimation), false, life);
    if (screen) co_await screen->PlayMotion(enters, true, life);
    if (curtain) co_await curtain->Open(life);
    if (!screen) co_return;

    ViewRef<Screen> dropped;
    if (!_isActiveScreenStacked && !_screens.empty()) {
        dropped = _screens.back();
        _screens.pop_back();
    }
    coming.isDismissed = true;
    _screens.push_back(entry);
    _isActiveScreenStacked = options.stack;
    transition.AllowOtherTransitions();
    CallHook(before, &Screen::DidPushExit, args);
    if (before) before->Owner().SetActive(false);
    CallHook(screen, &Screen::DidPushEnter, args);
    if (!dropped.View) co_return;
    co_await AwaitHook(dropped.View, &Screen::Cleanup, args);
    ReleaseView(dropped.View, dropped.PoolingPolicy);
}

Task<> ScreenContainer::PopAsync(bool playAnimation, Args args) {
    if (_inTransition) {
        LogWarning("Cannot transition because there is a screen already in transition.");
        co_return;
    }
    if (_screens.empty()) {
        LogError("Cannot transition because there is no screen loaded on the stack.");
        co_return;
    }
    engine::Life& life = WhileShown();
    const ScreenNavigatorSettings& settings = Settings();
    Transition transition(*this);
    const ViewRef<Screen> entry = _screens.back();
    const Ref<Screen> screen = entry.View, below = _screens.size() > 1 ? _screens[_screens.size() - 2].View : Ref<Screen>();
    ScopeGuard staying{[self = Ref<ScreenContainer>(this), &entry, below] {
        if (StageCurtain* curtain = StageCurtain::Find()) curtain->OpenAtOnce();
        if (!self) return;
        std::erase_if(self->_screens, [&entry](const ViewRef<Screen>& s) { return s.View.Get() == entry.View.Get(); });
        self->ReleaseView(entry.View, entry.PoolingPolicy);
        if (below) below->Owner().SetActive(true), below->Owner().alpha = 1;
    }};

    const double latest = GetGame().SecondsUnpaused() + MAX_TIME_OPENING;
    co_await AwaitUntil(latest, AwaitHook(screen, &Screen::WillPopExit, args));
    if (below) below->Owner().SetActive(true);
    co_await AwaitUntil(latest, AwaitHook(below, &Screen::WillPopEnter, args));
    const PaperMotion leaves = ChooseMotion(screen ? screen->leaves : PaperMotion::None, settings.screenExit, playAnimation);
    StageCurtain* curtain = leaves == PaperMotion::Curtain ? StageCurtain::Find() : nullptr;
    if (curtain) co_await curtain->Close(life);
    if (screen) co_await screen->PlayMotion(leaves, false, life);
    if (below)
        co_await below->PlayMotion(
            curtain ? PaperMotion::None : ChooseMotion(below->enters, settings.screenEnter, playAnimation), true, life);
    if (curtain) co_await curtain->Open(life);

    std::erase_if(_screens, [&entry](const ViewRef<Screen>& s) { return s.View.Get() == entry.View.Get(); });
    _isActiveScreenStacked = true;
    transition.AllowOtherTransitions();
    CallHook(screen, &Screen::DidPopExit, args);
    if (screen) screen->Owner().SetActive(false);
    CallHook(below, &Screen::DidPopEnter, args);
    co_await AwaitHook(screen, &Screen::Cleanup, args);
}

// ---------------------------------------------------------------- curtain

void StageCurtain::Created() {
    OpenAtOnce();
    engine::KeepPicturesLoaded(Owner());  // so that the curtain can close at once, without waiting for its own pictures
}

void StageCurtain::OpenAtOnce() { SetClosedPart(0); }

void StageCurtain::SetClosedPart(float closed) {
    Owner().alpha = closed > 0 ? 1 : 0;
    const float away = 1 - closed;
    _left->JumpTo({-away * _left->Size().x, 0});
    _right->JumpTo({away * _right->Size().x, 0});
}

Task<> StageCurtain::Move(float from, float to, engine::Life& life) {
    SetClosedPart(from);
    const Ref<StageCurtain> self = this;
    engine::Tween tween = engine::Animate(*Owner().Parent(), from, to, engine::Unscaled{seconds},
        [self](float closed) {
            if (self) self->SetClosedPart(std::clamp(closed, 0.f, 1.f));
        },
        {.ease = to > from ? engine::EaseType::QuadraticEaseOut : engine::EaseType::QuadraticEaseIn});
    co_await tween.Wait(life);
}

Task<> StageCurtain::Close(engine::Life& life) { return Move(0.001f, 1, life); }
Task<> StageCurtain::Open(engine::Life& life) {
    SetClosedPart(1);
    co_await engine::WaitForAllPictures(life);
    co_await Move(1, 0, life);
}

StageCurtain* StageCurtain::Find() { return engine::Game::Current().Interface().GetBelow<StageCurtain>(); }

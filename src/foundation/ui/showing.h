#pragma once
// Helpers with which the containers of navigator.h show and hide views. Only their .cpp files include this.
#include "foundation/ui/navigator.h"

// The view's own motion or, if that is Default, the usual one of its container. None if no animation is to be played.
inline PaperMotion ChooseMotion(PaperMotion own, PaperMotion usual, bool playAnimation) {
    if (!playAnimation) return PaperMotion::None;
    return own == PaperMotion::Default ? usual : own;
}

// Runs a hook of a view and waits for it. Does nothing if the view has been destroyed.
template <class T, class Hook>
Task<> AwaitHook(Ref<T> view, Hook hook, Args args) {
    if (view) co_await ((*view).*hook)(std::move(args));
}

template <class T, class Hook>
void CallHook(const Ref<T>& view, Hook hook, const Args& args) {
    if (!view) return;
    try {
        ((*view).*hook)(args);
    } catch (...) { engine::ReportTaskError(std::current_exception()); }
}

// Calls `atScopeEnd` at the end of its scope, so that a view whose opening fails or is cancelled is given back. Does nothing if it was
// dismissed before.
template <class F>
struct ScopeGuard {
    F atScopeEnd;
    bool isDismissed = false;
    ~ScopeGuard() {
        if (!isDismissed) atScopeEnd();
    }
};
template <class F>
ScopeGuard(F) -> ScopeGuard<F>;

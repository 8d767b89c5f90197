#include "foundation/ui/showing.h"

using engine::LogError, engine::LogWarning;

void ActivityContainer::Created() { RegisterName(*this); }

ActivityContainer::Entry* ActivityContainer::FindEntry(std::string_view resourcePath) {
    for (Entry& e : _activities)
        if (e.activity.ResourcePath == resourcePath) return &e;
    return nullptr;
}

bool ActivityContainer::TryGet(std::string_view resourcePath, ViewRef<Activity>& found) const {
    const Entry* entry = const_cast<ActivityContainer*>(this)->FindEntry(resourcePath);
    if (entry) found = entry->activity;
    return entry != nullptr;
}

bool ActivityContainer::IsClosing(std::string_view resourcePath) const {
    const Entry* entry = const_cast<ActivityContainer*>(this)->FindEntry(resourcePath);
    return entry && entry->isClosing;
}

std::vector<std::string> ActivityContainer::Keys() const {
    std::vector<std::string> keys;
    for (const Entry& e : _activities) keys.push_back(e.activity.ResourcePath);
    return keys;
}

Task<> ActivityContainer::ShowAsync(ActivityOptions how, Args args) {
    CheckKey(how.resourcePath);
    while (IsClosing(how.resourcePath)) co_await engine::NextFrame(*this);  // an activity that is closing is shown again when it has gone
    if (const Entry* there = FindEntry(how.resourcePath)) {
        LogWarning("Cannot transition because the {} at `{}` is already showing.",
            there->activity.View ? there->activity.View->Class().name : "Activity", how.resourcePath);
        co_return;
    }
    engine::Life& life = WhileShown();
    const PaperMotion usual = Settings().activityEnter;
    const Ref<Activity> activity = MakeView<Activity>(how);
    ScopeGuard coming{[self = Ref<ActivityContainer>(this), activity, policy = how.poolingPolicy] {
        if (!self) return;
        std::erase_if(self->_activities, [&](const Entry& e) { return e.activity.View.Get() == activity.Get(); });
        self->ReleaseView(activity, policy);
    }};
    if (how.onLoaded) how.onLoaded(*activity, args);
    if (FindEntry(how.resourcePath)) {  // onLoaded has shown an activity of this key itself
        LogWarning("Another Activity is existing for `{}`", how.resourcePath);
        co_return;
    }
    _activities.push_back({{activity, how.resourcePath, how.poolingPolicy}});
    const auto isHere = [this, &activity, &how] {
        const Entry* entry = FindEntry(how.resourcePath);
        return activity && entry && entry->activity.View.Get() == activity.Get() && !entry->isClosing;
    };
    const double latest = GetGame().SecondsUnpaused() + MAX_TIME_OPENING;
    if (!co_await AwaitUntil(latest, AwaitHook(activity, &Activity::Initialize, args)) ||
        (isHere() && !co_await AwaitUntil(latest, AwaitHook(activity, &Activity::WillShow, args)))) {
        LogError("`{}` has not come within {} seconds and is given up.", how.resourcePath, MAX_TIME_OPENING);
        co_return;
    }
    if (isHere()) co_await activity->PlayMotion(ChooseMotion(activity->enters, usual, how.playAnimation), true, life);
    coming.isDismissed = true;  // the activity has opened: from here on HideAsync removes its view, and `coming` must not
    if (isHere()) CallHook(activity, &Activity::DidShow, args);
}

Task<> ActivityContainer::HideAsync(std::string resourcePath, bool playAnimation, Args args) {
    Entry* entry = FindEntry(resourcePath);
    if (!entry) {
        LogError("Cannot transition because there is no activity loaded on the stack by the resource path `{}`", resourcePath);
        co_return;
    }
    if (std::exchange(entry->isClosing, true)) co_return;  // the activity is closing already
    engine::Life& life = WhileShown();
    const PaperMotion usual = Settings().activityExit;
    const ViewRef<Activity> ref = entry->activity;
    const Ref<Activity> activity = ref.View;
    const auto remove = [self = Ref<ActivityContainer>(this), &activity] {
        if (self) std::erase_if(self->_activities, [&](const Entry& e) { return e.activity.View.Get() == activity.Get(); });
    };
    ScopeGuard staying{[&remove, self = Ref<ActivityContainer>(this), &ref] {
        remove();
        if (self) self->ReleaseView(ref.View, ref.PoolingPolicy);
    }};
    co_await AwaitHook(activity, &Activity::WillHide, args);
    if (activity) co_await activity->PlayMotion(ChooseMotion(activity->leaves, usual, playAnimation), false, life);
    if (activity) activity->Owner().alpha = 0;
    remove();
    CallHook(activity, &Activity::DidHide, args);
    co_await AwaitHook(activity, &Activity::Cleanup, args);
}

Task<> ActivityContainer::HideAllAsync(bool playAnimation, Args args) {
    for (const std::string& key : Keys())
        if (FindEntry(key)) co_await HideAsync(key, playAnimation, args);
}

#include "foundation/ui/showing.h"

using engine::LogError, engine::LogWarning;

void ModalContainer::Created() { RegisterName(*this); }

// Puts a closed modal and its backdrop into the pool, or destroys them.
void ModalContainer::ReleaseView(const Entry& entry) {
    ContainerLayer::ReleaseView(entry.modal.View, entry.modal.PoolingPolicy);
    ContainerLayer::ReleaseView(entry.backdrop, PoolingPolicy::UseSettings);
}

Task<> ModalContainer::PushAsync(ModalOptions options, Args args) {
    const WindowOptions& how = options.options;
    CheckKey(how.resourcePath);
    if (_inTransition) {
        LogWarning("Cannot transition because there is a modal already in transition.");
        co_return;
    }
    engine::Life& life = WhileShown();
    const ScreenNavigatorSettings& settings = Settings();
    Transition transition(*this);
    Entry entry{{nullptr, how.resourcePath, how.poolingPolicy}, nullptr};
    ScopeGuard coming{[self = Ref<ModalContainer>(this), &entry] {
        if (self) self->ReleaseView(entry);
    }};

    if (!settings.disableModalBackdrop) {
        WindowOptions shade;
        shade.resourcePath =
            options.modalBackdropResourcePath.empty() ? settings.modalBackdropResourcePath : options.modalBackdropResourcePath;
        entry.backdrop = MakeView<ModalBackdrop>(shade);
        entry.backdrop->SetUp(options.backdropAlpha, options.closeWhenClickOnBackdrop);
    }
    entry.modal.View = MakeView<Modal>(how);
    const Ref<Modal> modal = entry.modal.View, covered = Current().View;
    _openingModal = modal;
    _closesAfterOpening = false;
    if (how.onLoaded) how.onLoaded(*modal, args);
    const double latest = GetGame().SecondsUnpaused() + MAX_TIME_OPENING;
    if (!co_await AwaitUntil(latest, AwaitHook(modal, &Modal::Initialize, args)) ||
        !co_await AwaitUntil(latest, AwaitHook(covered, &Modal::WillPushExit, args)) ||
        !co_await AwaitUntil(latest, AwaitHook(modal, &Modal::WillPushEnter, args))) {
        LogError("`{}` has not come within {} seconds and is given up.", how.resourcePath, MAX_TIME_OPENING);
        co_return;
    }

    const bool moves = how.playAnimation && !_closesAfterOpening;
    Task<> dims;
    if (entry.backdrop) dims = entry.backdrop->PlayMotion(ChooseMotion(entry.backdrop->enters, PaperMotion::Fade, moves), true, life);
    if (modal) co_await modal->PlayMotion(ChooseMotion(modal->enters, settings.modalEnter, moves), true, life);
    co_await dims;
    if (!modal) co_return;

    coming.isDismissed = true;
    _modals.push_back(entry);
    _openingModal = nullptr;
    transition.AllowOtherTransitions();
    CallHook(covered, &Modal::DidPushExit, args);
    CallHook(modal, &Modal::DidPushEnter, args);
    if (std::exchange(_closesAfterOpening, false)) co_await CloseAsync(modal, false, args);
}

Task<> ModalContainer::CloseAsync(Ref<Modal> modal, bool playAnimation, Args args) {
    if (!modal) co_return;
    if (_openingModal.Get() == modal.Get()) {
        _closesAfterOpening = true;
        co_return;
    }
    while (modal && _inTransition) co_await engine::NextFrame(*this);
    const auto at = std::ranges::find_if(_modals, [&](const Entry& e) { return e.modal.View.Get() == modal.Get(); });
    if (!modal || at == _modals.end() || at->isClosing) co_return;
    if (at + 1 == _modals.end()) co_return co_await PopAsync(playAnimation, args);

    // A modal below others closes without a motion, as nobody would see it.
    Transition transition(*this);
    at->isClosing = true;
    const Entry entry = *at;
    ScopeGuard staying{[self = Ref<ModalContainer>(this), &entry] {
        if (!self) return;
        std::erase_if(self->_modals, [&entry](const Entry& e) { return e.modal.View.Get() == entry.modal.View.Get(); });
        self->ReleaseView(entry);
    }};
    co_await AwaitUntil(GetGame().SecondsUnpaused() + MAX_TIME_OPENING, AwaitHook(modal, &Modal::WillPopExit, args));
    std::erase_if(_modals, [](const Entry& e) { return e.isClosing; });
    transition.AllowOtherTransitions();
    CallHook(modal, &Modal::DidPopExit, args);
    co_await AwaitHook(modal, &Modal::Cleanup, args);
}

Task<> ModalContainer::PopAsync(bool playAnimation, Args args) {
    if (_modals.empty()) {
        LogError("Cannot transition because there is no modal loaded on the stack.");
        co_return;
    }
    if (_inTransition) {
        LogWarning("Cannot transition because there is a modal already in transition.");
        co_return;
    }
    engine::Life& life = WhileShown();
    const PaperMotion usual = Settings().modalExit;
    Transition transition(*this);
    _modals.back().isClosing = true;
    const Entry entry = _modals.back();
    const Ref<Modal> modal = entry.modal.View, below = _modals.size() > 1 ? _modals[_modals.size() - 2].modal.View : Ref<Modal>();
    // Removes the modal also when one of its hooks fails.
    ScopeGuard staying{[self = Ref<ModalContainer>(this), &entry] {
        if (!self) return;
        std::erase_if(self->_modals, [&entry](const Entry& e) { return e.isClosing && e.modal.View.Get() == entry.modal.View.Get(); });
        self->ReleaseView(entry);
    }};

    const double latest = GetGame().SecondsUnpaused() + MAX_TIME_OPENING;
    co_await AwaitUntil(latest, AwaitHook(modal, &Modal::WillPopExit, args));
    co_await AwaitUntil(latest, AwaitHook(below, &Modal::WillPopEnter, args));
    Task<> clears;
    if (entry.backdrop)
        clears = entry.backdrop->PlayMotion(ChooseMotion(entry.backdrop->leaves, PaperMotion::Fade, playAnimation), false, life);
    if (modal) co_await modal->PlayMotion(ChooseMotion(modal->leaves, usual, playAnimation), false, life);
    co_await clears;

    std::erase_if(_modals, [](const Entry& e) { return e.isClosing; });
    transition.AllowOtherTransitions();
    CallHook(modal, &Modal::DidPopExit, args);
    CallHook(below, &Modal::DidPopEnter, args);
    co_await AwaitHook(modal, &Modal::Cleanup, args);
}

bool ModalContainer::FindIndexOfRecentlyPushed(std::string_view resourcePath, int& index) const {
    CheckKey(std::string(resourcePath));
    for (index = Count() - 1; index >= 0; --index)
        if (const Entry& e = _modals[static_cast<size_t>(index)]; !e.isClosing && e.modal.ResourcePath == resourcePath) return true;
    return false;
}

void ModalContainer::DestroyRecentlyPushed(std::string_view resourcePath, bool ignoreFront) {
    int index = -1;
    if (!FindIndexOfRecentlyPushed(resourcePath, index) || (ignoreFront && index == Count() - 1)) return;
    const Entry entry = _modals[static_cast<size_t>(index)];
    _modals.erase(_modals.begin() + index);
    ReleaseView(entry);
}

std::vector<ViewRef<Modal>> ModalContainer::Modals() const {
    std::vector<ViewRef<Modal>> all;
    for (const Entry& e : _modals) all.push_back(e.modal);
    return all;
}

std::vector<ModalBackdrop*> ModalContainer::Backdrops() const {
    std::vector<ModalBackdrop*> all;
    for (const Entry& e : _modals)
        if (e.backdrop) all.push_back(e.backdrop);
    return all;
}

ViewRef<Modal> ModalContainer::Current() const { return _modals.empty() ? ViewRef<Modal>() : _modals.back().modal; }

#include "foundation/ui/navigator.h"

#include "engine/input.h"
#include "engine/templates.h"

using engine::LogError, engine::LogWarning;

// ---------------------------------------------------------------- layers

const ScreenNavigatorSettings& ContainerLayer::Settings() const {
    static const ScreenNavigatorSettings usual;
    const auto* settings = Owner().GetAbove<ScreenNavigatorSettings>();
    return settings ? *settings : usual;
}

ContainerLayer::Transition::Transition(ContainerLayer& container)
    : _container(&container), _guards(!container.Settings().enableInteractionInTransition) {
    container._inTransition = true;
    if (_guards && container._guards++ == 0) container.Owner().interactable = false;
}

void ContainerLayer::Transition::Ended() {
    if (std::exchange(_running, false) && _container) _container->_inTransition = false;
}

ContainerLayer::Transition::~Transition() {
    Ended();
    if (_guards && _container && --_container->_guards == 0) _container->Owner().interactable = true;
}

Task<bool> ContainerLayer::EndsBy(double time, Task<> hook) {
    if (hook.IsDone()) {
        co_await hook;
        co_return true;
    }
    struct End {
        engine::Completion<bool> inTime;
        std::exception_ptr error;
    };
    const auto end = std::make_shared<End>();
    [](std::shared_ptr<End> e, Task<> running) -> Task<> {
        try {
            co_await running;
        } catch (...) { e->error = std::current_exception(); }
        e->inTime.Set(true);
    }(end, std::move(hook))
                                                      .Forget();
    engine::Life waiting;  // for both: the clock and this call
    [](std::shared_ptr<End> e, double seconds, engine::Life& life) -> Task<> {
        co_await engine::Delay(engine::Unscaled{seconds}, life);
        e->inTime.Set(false);
    }(end, std::max(0.0, time - engine::Game::Current().UnscaledNow()), waiting)
                                                                          .Forget();
    const bool inTime = co_await end->inTime.Wait(engine::Game::Current().Forever());
    if (end->error) std::rethrow_exception(end->error);
    co_return inTime;
}

void ContainerLayer::CheckKey(const std::string& resourcePath) {
    if (resourcePath.empty()) throw std::invalid_argument("resourcePath");
}

bool ContainerLayer::CanPool(PoolingPolicy policy) const {
    return policy == PoolingPolicy::EnablePooling || (policy == PoolingPolicy::UseSettings && Settings().enablePooling);
}

Object* ContainerLayer::MakeObject(const WindowOptions& options) {
    if (CanPool(options.poolingPolicy)) {
        auto& waiting = _pool[options.resourcePath];
        while (!waiting.empty()) {
            const Ref<Object> kept = waiting.front();
            waiting.pop_front();
            if (!kept) continue;
            kept->alpha = 0;
            kept->SetParent(&Owner());
            kept->SetActive(true);
            return kept;
        }
    }
    // Hidden until its hooks have run, but switched on: what they start lives as long as the view is shown.
    Object* made = GetGame().GetTemplates().Make(options.resourcePath, &Owner(), false);
    if (!made) throw std::runtime_error(fmt::format("the view `{}` cannot be loaded", options.resourcePath));
    made->alpha = 0;
    made->SetActive(true);
    return made;
}

void ContainerLayer::GiveBack(View* view, PoolingPolicy policy) {
    if (!view) return;
    Object& o = view->Owner();
    if (!CanPool(policy)) return o.Destroy();
    if (!_poolHolder) {
        Object* holder = Object::Make("[Pool] " + Owner().Name(), Owner().Parent());
        holder->SetActive(false);
        _poolHolder = holder;
    }
    o.SetActive(false);
    o.SetParent(_poolHolder);
    _pool[o.TemplateKey()].push_back(&o);
}

static PaperMotion Choose(PaperMotion own, PaperMotion usual, bool playAnimation) {
    if (!playAnimation) return PaperMotion::None;
    return own == PaperMotion::Default ? usual : own;
}

// Runs a hook of a view that may have gone meanwhile.
template <class T, class Hook>
static Task<> Ask(Ref<T> view, Hook hook, Args args) {
    if (view) co_await ((*view).*hook)(std::move(args));
}

template <class T, class Hook>
static void Tell(const Ref<T>& view, Hook hook, const Args& args) {
    if (!view) return;
    try {
        ((*view).*hook)(args);
    } catch (...) { engine::ReportTaskError(std::current_exception()); }
}

// Gives a view back unless it has arrived: whatever ends its coming early leaves nothing behind.
template <class F>
struct Unless {
    F giveBack;
    bool arrived = false;
    ~Unless() {
        if (!arrived) giveBack();
    }
};
template <class F>
Unless(F) -> Unless<F>;

// ---------------------------------------------------------------- modals

void ModalContainer::GiveBack(const Entry& entry) {
    ContainerLayer::GiveBack(entry.modal.View, entry.modal.PoolingPolicy);
    ContainerLayer::GiveBack(entry.backdrop, PoolingPolicy::UseSettings);
}

Task<> ModalContainer::PushAsync(ModalOptions options, Args args) {
    const WindowOptions& how = options.options;
    CheckKey(how.resourcePath);
    if (_inTransition) {
        LogWarning("Cannot transition because there is a modal already in transition.");
        co_return;
    }
    engine::Life& life = Showing();
    const ScreenNavigatorSettings& settings = Settings();
    Transition transition(*this);
    Entry entry{{nullptr, how.resourcePath, how.poolingPolicy}, nullptr};
    Unless coming{[self = Ref<ModalContainer>(this), &entry] {
        if (self) self->GiveBack(entry);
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
    _coming = modal;
    _isUnwanted = false;
    if (how.onLoaded) how.onLoaded(*modal, args);
    const double latest = GetGame().UnscaledNow() + MAX_TIME_OPENING;
    if (!co_await EndsBy(latest, Ask(modal, &Modal::Initialize, args)) ||
        !co_await EndsBy(latest, Ask(covered, &Modal::WillPushExit, args)) ||
        !co_await EndsBy(latest, Ask(modal, &Modal::WillPushEnter, args))) {
        LogError("`{}` has not come within {} seconds and is given up.", how.resourcePath, MAX_TIME_OPENING);
        co_return;
    }

    const bool moves = how.playAnimation && !_isUnwanted;
    Task<> dims;
    if (entry.backdrop) dims = entry.backdrop->PlayMotion(Choose(entry.backdrop->enters, PaperMotion::Fade, moves), true, life);
    if (modal) co_await modal->PlayMotion(Choose(modal->enters, settings.modalEnter, moves), true, life);
    co_await dims;
    if (!modal) co_return;

    coming.arrived = true;
    _modals.push_back(entry);
    _coming = nullptr;
    transition.Ended();
    Tell(covered, &Modal::DidPushExit, args);
    Tell(modal, &Modal::DidPushEnter, args);
    if (std::exchange(_isUnwanted, false)) co_await CloseAsync(modal, false, args);
}

Task<> ModalContainer::CloseAsync(Ref<Modal> modal, bool playAnimation, Args args) {
    if (!modal) co_return;
    if (_coming.Get() == modal.Get()) {
        _isUnwanted = true;
        co_return;
    }
    while (modal && _inTransition) co_await engine::NextFrame(*this);
    const auto at = std::ranges::find_if(_modals, [&](const Entry& e) { return e.modal.View.Get() == modal.Get(); });
    if (!modal || at == _modals.end() || at->leaving) co_return;
    if (at + 1 == _modals.end()) co_return co_await PopAsync(playAnimation, args);

    // Nobody sees it go beneath the others.
    Transition transition(*this);
    at->leaving = true;
    const Entry entry = *at;
    Unless staying{[self = Ref<ModalContainer>(this), &entry] {
        if (!self) return;
        std::erase_if(self->_modals, [&entry](const Entry& e) { return e.modal.View.Get() == entry.modal.View.Get(); });
        self->GiveBack(entry);
    }};
    co_await EndsBy(GetGame().UnscaledNow() + MAX_TIME_OPENING, Ask(modal, &Modal::WillPopExit, args));
    std::erase_if(_modals, [](const Entry& e) { return e.leaving; });
    transition.Ended();
    Tell(modal, &Modal::DidPopExit, args);
    co_await Ask(modal, &Modal::Cleanup, args);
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
    engine::Life& life = Showing();
    const PaperMotion usual = Settings().modalExit;
    Transition transition(*this);
    _modals.back().leaving = true;
    const Entry entry = _modals.back();
    const Ref<Modal> modal = entry.modal.View, below = _modals.size() > 1 ? _modals[_modals.size() - 2].modal.View : Ref<Modal>();
    // Whatever its hooks do, it goes.
    Unless staying{[self = Ref<ModalContainer>(this), &entry] {
        if (!self) return;
        std::erase_if(self->_modals, [&entry](const Entry& e) { return e.leaving && e.modal.View.Get() == entry.modal.View.Get(); });
        self->GiveBack(entry);
    }};

    const double latest = GetGame().UnscaledNow() + MAX_TIME_OPENING;
    co_await EndsBy(latest, Ask(modal, &Modal::WillPopExit, args));
    co_await EndsBy(latest, Ask(below, &Modal::WillPopEnter, args));
    Task<> clears;
    if (entry.backdrop) clears = entry.backdrop->PlayMotion(Choose(entry.backdrop->leaves, PaperMotion::Fade, playAnimation), false, life);
    if (modal) co_await modal->PlayMotion(Choose(modal->leaves, usual, playAnimation), false, life);
    co_await clears;

    std::erase_if(_modals, [](const Entry& e) { return e.leaving; });
    transition.Ended();
    Tell(modal, &Modal::DidPopExit, args);
    Tell(below, &Modal::DidPopEnter, args);
    co_await Ask(modal, &Modal::Cleanup, args);
}

bool ModalContainer::FindIndexOfRecentlyPushed(std::string_view resourcePath, int& index) const {
    CheckKey(std::string(resourcePath));
    for (index = Count() - 1; index >= 0; --index)
        if (const Entry& e = _modals[static_cast<size_t>(index)]; !e.leaving && e.modal.ResourcePath == resourcePath) return true;
    return false;
}

void ModalContainer::DestroyRecentlyPushed(std::string_view resourcePath, bool ignoreFront) {
    int index = -1;
    if (!FindIndexOfRecentlyPushed(resourcePath, index) || (ignoreFront && index == Count() - 1)) return;
    const Entry entry = _modals[static_cast<size_t>(index)];
    _modals.erase(_modals.begin() + index);
    GiveBack(entry);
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

// ---------------------------------------------------------------- screens

Task<> ScreenContainer::PushAsync(ScreenOptions options, Args args) {
    const WindowOptions& how = options.options;
    CheckKey(how.resourcePath);
    if (_inTransition) {
        LogError("Cannot transition because there is a screen already in transition.");
        co_return;
    }
    engine::Life& life = Showing();
    const ScreenNavigatorSettings& settings = Settings();
    Transition transition(*this);
    ViewRef<Screen> entry{nullptr, how.resourcePath, how.poolingPolicy};
    const Ref<Screen> before = Current().View;
    Unless coming{[self = Ref<ScreenContainer>(this), &entry, before] {
        if (StageCurtain* curtain = StageCurtain::Find()) curtain->OpenAtOnce();
        if (before) before->Owner().alpha = 1;
        if (self) self->GiveBack(entry.View, entry.PoolingPolicy);
    }};
    entry.View = MakeView<Screen>(how);
    const Ref<Screen> screen = entry.View;
    if (how.onLoaded) how.onLoaded(*screen, args);
    const double latest = GetGame().UnscaledNow() + MAX_TIME_OPENING;
    if (!co_await EndsBy(latest, Ask(screen, &Screen::Initialize, args)) ||
        !co_await EndsBy(latest, Ask(before, &Screen::WillPushExit, args)) ||
        !co_await EndsBy(latest, Ask(screen, &Screen::WillPushEnter, args))) {
        LogError("`{}` has not come within {} seconds and is given up.", how.resourcePath, MAX_TIME_OPENING);
        co_return;
    }

    const PaperMotion enters = Choose(screen ? screen->enters : PaperMotion::None, settings.screenEnter, how.playAnimation);
    StageCurtain* curtain = enters == PaperMotion::Curtain ? StageCurtain::Find() : nullptr;
    if (curtain) co_await curtain->Close(life);
    if (before)
        co_await before->PlayMotion(
            curtain ? PaperMotion::None : Choose(before->leaves, settings.screenExit, how.playAnimation), false, life);
    if (screen) co_await screen->PlayMotion(enters, true, life);
    if (curtain) co_await curtain->Open(life);
    if (!screen) co_return;

    ViewRef<Screen> dropped;
    if (!_isActiveScreenStacked && !_screens.empty()) {
        dropped = _screens.back();
        _screens.pop_back();
    }
    coming.arrived = true;
    _screens.push_back(entry);
    _isActiveScreenStacked = options.stack;
    transition.Ended();
    Tell(before, &Screen::DidPushExit, args);
    if (before) before->Owner().SetActive(false);
    Tell(screen, &Screen::DidPushEnter, args);
    if (!dropped.View) co_return;
    co_await Ask(dropped.View, &Screen::Cleanup, args);
    GiveBack(dropped.View, dropped.PoolingPolicy);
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
    engine::Life& life = Showing();
    const ScreenNavigatorSettings& settings = Settings();
    Transition transition(*this);
    const ViewRef<Screen> entry = _screens.back();
    const Ref<Screen> screen = entry.View, below = _screens.size() > 1 ? _screens[_screens.size() - 2].View : Ref<Screen>();
    Unless staying{[self = Ref<ScreenContainer>(this), &entry, below] {
        if (StageCurtain* curtain = StageCurtain::Find()) curtain->OpenAtOnce();
        if (!self) return;
        std::erase_if(self->_screens, [&entry](const ViewRef<Screen>& s) { return s.View.Get() == entry.View.Get(); });
        self->GiveBack(entry.View, entry.PoolingPolicy);
        if (below) below->Owner().SetActive(true), below->Owner().alpha = 1;
    }};

    const double latest = GetGame().UnscaledNow() + MAX_TIME_OPENING;
    co_await EndsBy(latest, Ask(screen, &Screen::WillPopExit, args));
    if (below) below->Owner().SetActive(true);
    co_await EndsBy(latest, Ask(below, &Screen::WillPopEnter, args));
    const PaperMotion leaves = Choose(screen ? screen->leaves : PaperMotion::None, settings.screenExit, playAnimation);
    StageCurtain* curtain = leaves == PaperMotion::Curtain ? StageCurtain::Find() : nullptr;
    if (curtain) co_await curtain->Close(life);
    if (screen) co_await screen->PlayMotion(leaves, false, life);
    if (below)
        co_await below->PlayMotion(curtain ? PaperMotion::None : Choose(below->enters, settings.screenEnter, playAnimation), true, life);
    if (curtain) co_await curtain->Open(life);

    std::erase_if(_screens, [&entry](const ViewRef<Screen>& s) { return s.View.Get() == entry.View.Get(); });
    _isActiveScreenStacked = true;
    transition.Ended();
    Tell(screen, &Screen::DidPopExit, args);
    if (screen) screen->Owner().SetActive(false);
    Tell(below, &Screen::DidPopEnter, args);
    co_await Ask(screen, &Screen::Cleanup, args);
}

// ---------------------------------------------------------------- activities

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

bool ActivityContainer::IsLeaving(std::string_view resourcePath) const {
    const Entry* entry = const_cast<ActivityContainer*>(this)->FindEntry(resourcePath);
    return entry && entry->leaving;
}

std::vector<std::string> ActivityContainer::Keys() const {
    std::vector<std::string> keys;
    for (const Entry& e : _activities) keys.push_back(e.activity.ResourcePath);
    return keys;
}

Task<> ActivityContainer::ShowAsync(ActivityOptions how, Args args) {
    CheckKey(how.resourcePath);
    while (IsLeaving(how.resourcePath)) co_await engine::NextFrame(*this);  // then it comes again
    if (const Entry* there = FindEntry(how.resourcePath)) {
        LogWarning("Cannot transition because the {} at `{}` is already showing.",
            there->activity.View ? there->activity.View->Class().name : "Activity", how.resourcePath);
        co_return;
    }
    engine::Life& life = Showing();
    const PaperMotion usual = Settings().activityEnter;
    const Ref<Activity> activity = MakeView<Activity>(how);
    Unless coming{[self = Ref<ActivityContainer>(this), activity, policy = how.poolingPolicy] {
        if (!self) return;
        std::erase_if(self->_activities, [&](const Entry& e) { return e.activity.View.Get() == activity.Get(); });
        self->GiveBack(activity, policy);
    }};
    if (how.onLoaded) how.onLoaded(*activity, args);
    if (FindEntry(how.resourcePath)) {  // shown by what was just called
        LogWarning("Another Activity is existing for `{}`", how.resourcePath);
        co_return;
    }
    _activities.push_back({{activity, how.resourcePath, how.poolingPolicy}});
    const auto isHere = [this, &activity, &how] {
        const Entry* entry = FindEntry(how.resourcePath);
        return activity && entry && entry->activity.View.Get() == activity.Get() && !entry->leaving;
    };
    const double latest = GetGame().UnscaledNow() + MAX_TIME_OPENING;
    if (!co_await EndsBy(latest, Ask(activity, &Activity::Initialize, args)) ||
        (isHere() && !co_await EndsBy(latest, Ask(activity, &Activity::WillShow, args)))) {
        LogError("`{}` has not come within {} seconds and is given up.", how.resourcePath, MAX_TIME_OPENING);
        co_return;
    }
    if (isHere()) co_await activity->PlayMotion(Choose(activity->enters, usual, how.playAnimation), true, life);
    coming.arrived = true;  // from here on hiding gives it back, also when that has begun
    if (isHere()) Tell(activity, &Activity::DidShow, args);
}

Task<> ActivityContainer::HideAsync(std::string resourcePath, bool playAnimation, Args args) {
    Entry* entry = FindEntry(resourcePath);
    if (!entry) {
        LogError("Cannot transition because there is no activity loaded on the stack by the resource path `{}`", resourcePath);
        co_return;
    }
    if (std::exchange(entry->leaving, true)) co_return;  // once is enough
    engine::Life& life = Showing();
    const PaperMotion usual = Settings().activityExit;
    const ViewRef<Activity> ref = entry->activity;
    const Ref<Activity> activity = ref.View;
    const auto remove = [self = Ref<ActivityContainer>(this), &activity] {
        if (self) std::erase_if(self->_activities, [&](const Entry& e) { return e.activity.View.Get() == activity.Get(); });
    };
    Unless staying{[&remove, self = Ref<ActivityContainer>(this), &ref] {
        remove();
        if (self) self->GiveBack(ref.View, ref.PoolingPolicy);
    }};
    co_await Ask(activity, &Activity::WillHide, args);
    if (activity) co_await activity->PlayMotion(Choose(activity->leaves, usual, playAnimation), false, life);
    if (activity) activity->Owner().alpha = 0;
    remove();
    Tell(activity, &Activity::DidHide, args);
    co_await Ask(activity, &Activity::Cleanup, args);
}

Task<> ActivityContainer::HideAllAsync(bool playAnimation, Args args) {
    for (const std::string& key : Keys())
        if (FindEntry(key)) co_await HideAsync(key, playAnimation, args);
}

// ---------------------------------------------------------------- sheets

Task<int> SheetContainer::RegisterAsync(SheetOptions options, Args args) {
    CheckKey(options.resourcePath);
    WindowOptions how;
    how.resourcePath = options.resourcePath;
    how.poolingPolicy = PoolingPolicy::DisablePooling;
    const Ref<Sheet> sheet =
        MakeView<Sheet>(how, "Cannot register because the `{}` component is not attached to the specified resource `{}`.");
    const int id = sheet->InstanceId();
    _sheets[id] = sheet;
    _ids[options.resourcePath] = id;
    if (options.onLoaded) options.onLoaded(id, *sheet);
    if (sheet) sheet->Owner().SetActive(false);
    co_await Ask(sheet, &Sheet::Initialize, args);
    co_return id;
}

bool SheetContainer::TryGetSheetId(std::string_view resourcePath, int& sheetId) const {
    const auto it = _ids.find(resourcePath);
    if (it != _ids.end()) sheetId = it->second;
    return it != _ids.end();
}

Sheet* SheetContainer::GetSheet(int sheetId) const {
    const auto it = _sheets.find(sheetId);
    return it == _sheets.end() ? nullptr : it->second.Get();
}

Task<> SheetContainer::ShowAsync(std::string resourcePath, bool playAnimation, Args args) {
    int id = 0;
    if (TryGetSheetId(resourcePath, id)) return ShowAsync(id, playAnimation, std::move(args));
    LogError("`{}` must be registered before showing.", resourcePath);
    return {};
}

// A page that is there at once still has weight: it slides the last bit into its place, and nobody waits for it.
static Task<> SlideIntoPlace(Ref<Sheet> sheet) {
    constexpr float kWay = 36, kSeconds = 0.16f;
    Object& o = sheet->Owner();
    const engine::Vec2 home = o.Position();
    const auto place = [&o, home](float left) { o.JumpTo(home - engine::Vec2{0, kWay * left}); };
    place(1);
    engine::Tween slide = engine::Animate(o, 1, 0, engine::Unscaled{kSeconds}, place, {.ease = engine::EaseType::BackEaseOut});
    Unless settled{[&] {
        slide.Stop();
        if (sheet) sheet->Owner().JumpTo(home);
    }};
    co_await slide.Wait(sheet->Showing());
}

Task<> SheetContainer::ShowAsync(int sheetId, bool playAnimation, Args args) {
    if (_inTransition) {
        LogError("Cannot transition because there is a sheet already in transition.");
        co_return;
    }
    if (_active == sheetId) {
        LogWarning("Cannot transition because the sheet {} is already active.", sheetId);
        co_return;
    }
    const Ref<Sheet> sheet = GetSheet(sheetId), before = ActiveSheet();
    if (!sheet) throw std::out_of_range(fmt::format("there is no sheet {}", sheetId));
    engine::Life& life = Showing();
    const ScreenNavigatorSettings& settings = Settings();
    Transition transition(*this);
    const auto change = [&, self = Ref<SheetContainer>(this)] {
        if (!self) return;
        if (before) before->Owner().SetActive(false);
        if (sheet) sheet->Owner().alpha = 1;
        self->_active = sheetId;
        transition.Ended();
        Tell(before, &Sheet::DidExit, args);
        Tell(sheet, &Sheet::DidEnter, args);
    };
    Unless coming{[&sheet] {
        if (sheet) sheet->Owner().SetActive(false);
    }};
    const double latest = GetGame().UnscaledNow() + MAX_TIME_OPENING;
    co_await EndsBy(latest, Ask(before, &Sheet::WillExit, args));
    if (sheet) {
        sheet->Owner().alpha = 0;
        sheet->Owner().SetActive(true);
    }
    co_await EndsBy(latest, Ask(sheet, &Sheet::WillEnter, args));
    coming.arrived = true;
    Unless staying{change};  // who hides the view around the sheets only spares them the motion
    if (before) co_await before->PlayMotion(Choose(before->leaves, settings.sheetExit, playAnimation), false, life);
    if (before) before->Owner().SetActive(false);
    if (sheet) co_await sheet->PlayMotion(Choose(sheet->enters, settings.sheetEnter, playAnimation), true, life);
    if (sheet && !playAnimation) SlideIntoPlace(sheet).Forget();
}

Task<> SheetContainer::HideAsync(bool playAnimation, Args args) {
    if (_inTransition) {
        LogError("Cannot transition because there is a sheet already in transition.");
        co_return;
    }
    if (!_active) {
        LogWarning("Cannot transition because there is no active sheet.");
        co_return;
    }
    const Ref<Sheet> sheet = ActiveSheet();
    engine::Life& life = Showing();
    const PaperMotion usual = Settings().sheetExit;
    Transition transition(*this);
    const auto leave = [&, self = Ref<SheetContainer>(this)] {
        if (!self) return;
        self->_active.reset();
        transition.Ended();
        Tell(sheet, &Sheet::DidExit, args);
        if (sheet) sheet->Owner().SetActive(false);
    };
    co_await EndsBy(GetGame().UnscaledNow() + MAX_TIME_OPENING, Ask(sheet, &Sheet::WillExit, args));
    Unless staying{leave};
    if (sheet) co_await sheet->PlayMotion(Choose(sheet->leaves, usual, playAnimation), false, life);
}

// ---------------------------------------------------------------- curtain

void StageCurtain::Created() { OpenAtOnce(); }

void StageCurtain::OpenAtOnce() { Place(0); }

void StageCurtain::Place(float closed) {
    Owner().SetActive(closed > 0);
    const float away = 1 - closed;
    _left->JumpTo({-away * _left->Size().x, 0});
    _right->JumpTo({away * _right->Size().x, 0});
}

Task<> StageCurtain::Move(float from, float to, engine::Life& life) {
    Place(from);
    const Ref<StageCurtain> self = this;
    engine::Tween tween = engine::Animate(*Owner().Parent(), from, to, engine::Unscaled{seconds},
        [self](float closed) {
            if (self) self->Place(std::clamp(closed, 0.f, 1.f));
        },
        {.ease = to > from ? engine::EaseType::QuadraticEaseOut : engine::EaseType::QuadraticEaseIn});
    co_await tween.Wait(life);
}

Task<> StageCurtain::Close(engine::Life& life) { return Move(0.001f, 1, life); }
Task<> StageCurtain::Open(engine::Life& life) { return Move(1, 0, life); }

StageCurtain* StageCurtain::Find() { return engine::Game::Current().Interface().GetBelow<StageCurtain>(); }

// ---------------------------------------------------------------- the start

void ScreenNavigatorLauncher::Launch() {
    engine::Game& game = engine::Game::Current();
    if (game.Interface().Child("navigator")) return;
    game.GetTemplates().Make("navigator", &game.Interface());
}

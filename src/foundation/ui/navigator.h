#pragma once
// Where views are shown. Four kinds of containers: modals on a stack, each over its backdrop; screens on a stack, one seen at a
// time; activities side by side; sheets as the tabs of a view. Most of the game opens its views through UIService.
//
// A container of modals, screens or sheets does one transition at a time: other calls meanwhile are logged and do nothing. Without motion, and
// with hooks that do not wait, a transition is over when the call returns. A modal, screen or activity whose hooks take longer than ten seconds
// to open it is removed again.
#include <deque>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/singleton.h"
#include "foundation/ui/view.h"

ENUM(PoolingPolicy, UseSettings, EnablePooling, DisablePooling)

// The settings of all containers, in assets/views/foundation/ui/navigator.xml. A container whose object has such a component uses that instead.
class ScreenNavigatorSettings : public engine::Component {
public:
    bool enablePooling = false;                  // closed views are kept and used again
    bool enableInteractionInTransition = false;  // the player can tap views while they open and close
    bool disableModalBackdrop = false;
    std::string modalBackdropResourcePath = "DefaultModalBackdrop";
    PaperMotion modalEnter = PaperMotion::Unfold, modalExit = PaperMotion::Unfold;
    PaperMotion screenEnter = PaperMotion::Curtain, screenExit = PaperMotion::Curtain;
    PaperMotion activityEnter = PaperMotion::Unfold, activityExit = PaperMotion::Unfold;
    PaperMotion sheetEnter = PaperMotion::Rise, sheetExit = PaperMotion::Fade;
    DESCRIBE(ScreenNavigatorSettings, enablePooling, enableInteractionInTransition, disableModalBackdrop, modalBackdropResourcePath,
        modalEnter, modalExit, screenEnter, screenExit, activityEnter, activityExit, sheetEnter, sheetExit)
};

// Which view to open, and how.
struct WindowOptions {
    std::string resourcePath;  // the key of the view's template
    bool playAnimation = true;
    std::function<void(View&, const Args&)> onLoaded{};
    PoolingPolicy poolingPolicy = PoolingPolicy::UseSettings;
};

struct ModalOptions {
    WindowOptions options;
    std::optional<float> backdropAlpha{};  // when not given, that of the backdrop's template
    std::optional<bool> closeWhenClickOnBackdrop{};
    std::string modalBackdropResourcePath{};
};

struct ScreenOptions {
    WindowOptions options;
    bool stack = true;  // whether this screen is shown again when the next one is popped
};

using ActivityOptions = WindowOptions;

struct SheetOptions {
    std::string resourcePath;
    std::function<void(int id, Sheet&)> onLoaded{};
};

// A view that a container has opened, the key of its template, and what becomes of its object when it closes.
template <class T>
struct ViewRef {
    Ref<T> View;
    std::string ResourcePath;
    enum PoolingPolicy PoolingPolicy {};
};

// ---------------------------------------------------------------- what the containers have in common

// Finds containers by the name of their object. T is the container's class.
template <class T>
class FindableByName {
public:
    // Returns null, with an error in the log, when there is no such container.
    static T* Find(std::string_view name) {
        if (T* found = TryFind(name)) return found;
        engine::LogError("Cannot find any {} by name `{}`", engine::ClassOf<T>().name, name);
        return nullptr;
    }
    static T* TryFind(std::string_view name) {
        auto& table = Table();
        const auto it = table.find(name);
        return it == table.end() ? nullptr : it->second.Get();
    }
    // The nearest container of this class that holds the object; null, with an error in the log, when there is none.
    static T* Of(const Object& inside) {
        if (T* found = inside.GetAbove<T>()) return found;
        engine::LogError("Cannot find any parent {} component", engine::ClassOf<T>().name);
        return nullptr;
    }

protected:
    static void RegisterName(T& container) {
        auto& place = Table()[container.Owner().Name()];
        if (place) engine::LogError("there are two {}s called `{}`", engine::ClassOf<T>().name, container.Owner().Name());
        else place = &container;
    }

private:
    struct Names : std::map<std::string, Ref<T>, std::less<>> {};
    static auto& Table() { return Singleton::Of<Names>(); }
};

// Base class of the containers that open and close modals, screens, activities and sheets.
class ContainerLayer : public engine::Component {
public:
    const ScreenNavigatorSettings& Settings() const;

protected:
    static constexpr double MAX_TIME_OPENING = 10;  // seconds after which a view that has not opened is given up
    // Waits for a hook until `time` (Game::SecondsUnpaused) at most. Returns false if the hook has not ended by then; it goes on by itself.
    static Task<bool> AwaitUntil(double time, Task<> hook);
    // Exists while a transition runs: the container ignores touches, and no other transition starts until AllowOtherTransitions is called.
    class Transition {
    public:
        explicit Transition(ContainerLayer& container);
        ~Transition();
        void AllowOtherTransitions();  // lets other transitions begin; the container answers touches again when this object is destroyed

    private:
        Ref<ContainerLayer> _container;
        bool _isRunning = true, _blocksTouches;  // _isRunning: other transitions still have to wait
    };
    bool _inTransition = false;

    static void CheckKey(const std::string& resourcePath);  // throws if the key is empty
    // Makes the view of that key, or takes it from the pool: switched on, but still invisible. Throws when there is no such view.
    template <class T>
    Ref<T> MakeView(
        const WindowOptions& options, std::string_view problem = "Cannot find the {} component on the specified resource `{}`.") {
        Object* made = MakeObject(options);
        T* view = made->Get<T>();
        if (view) return view;
        const std::string key = options.resourcePath;
        made->Destroy();
        throw std::runtime_error(fmt::format(fmt::runtime(problem), engine::ClassOf<T>().name, key));
    }
    void ReleaseView(View* view, PoolingPolicy policy);  // puts the view into the pool, or destroys it. Does nothing for null

private:
    Object* MakeObject(const WindowOptions& options);  // takes the view's object from the pool, or makes a new one
    bool CanPool(PoolingPolicy policy) const;
    int _touchBlockers = 0;  // running transitions during which the player cannot tap
    std::map<std::string, std::deque<Ref<Object>>, std::less<>> _pool;
    Ref<Object> _poolHolder;  // the parent of the closed views that are kept in _pool
};

// ---------------------------------------------------------------- the containers

class ModalContainer : public ContainerLayer, public FindableByName<ModalContainer> {
public:
    Task<> PushAsync(ModalOptions options, Args args = {});
    Task<> PopAsync(bool playAnimation, Args args = {});
    // Closes this modal wherever it lies on the stack, also while it is still opening.
    Task<> CloseAsync(Ref<Modal> modal, bool playAnimation, Args args = {});
    void Push(ModalOptions options, Args args = {}) { PushAsync(std::move(options), std::move(args)).Forget(); }
    void Pop(bool playAnimation, Args args = {}) { PopAsync(playAnimation, std::move(args)).Forget(); }
    // Finds the newest modal of that key; `index` counts from the bottom. One that is closing does not count.
    bool FindIndexOfRecentlyPushed(std::string_view resourcePath, int& index) const;
    // Removes the newest modal of that key at once, without hooks or motion; with `ignoreFront` not if it is the frontmost one.
    void DestroyRecentlyPushed(std::string_view resourcePath, bool ignoreFront);

    std::vector<ViewRef<Modal>> Modals() const;  // bottom first
    ViewRef<Modal> Current() const;
    int Count() const { return static_cast<int>(_modals.size()); }
    std::vector<ModalBackdrop*> Backdrops() const;
    bool IsInTransition() const { return _inTransition; }

protected:
    void Created() override;

private:
    struct Entry {
        ViewRef<Modal> modal;
        Ref<ModalBackdrop> backdrop;
        bool isClosing = false;
    };
    void ReleaseView(const Entry& entry);
    std::vector<Entry> _modals;
    Ref<Modal> _openingModal;          // null while no modal is opening
    bool _closesAfterOpening = false;  // _openingModal was closed while it opened: it closes as soon as it is open
};

class ScreenContainer : public ContainerLayer, public FindableByName<ScreenContainer> {
public:
    Task<> PushAsync(ScreenOptions options, Args args = {});
    Task<> PopAsync(bool playAnimation, Args args = {});
    void Push(ScreenOptions options, Args args = {}) { PushAsync(std::move(options), std::move(args)).Forget(); }

    const std::vector<ViewRef<Screen>>& Screens() const { return _screens; }
    ViewRef<Screen> Current() const { return _screens.empty() ? ViewRef<Screen>() : _screens.back(); }
    bool IsInTransition() const { return _inTransition; }

protected:
    void Created() override;

private:
    std::vector<ViewRef<Screen>> _screens;
    bool _isActiveScreenStacked = true;  // ScreenOptions::stack of the active screen; false: the next push removes that screen
};

class ActivityContainer : public ContainerLayer, public FindableByName<ActivityContainer> {
public:
    Task<> ShowAsync(ActivityOptions options, Args args = {});
    Task<> HideAsync(std::string resourcePath, bool playAnimation, Args args = {});
    Task<> HideAllAsync(bool playAnimation, Args args = {});
    void Show(ActivityOptions options, Args args = {}) { ShowAsync(std::move(options), std::move(args)).Forget(); }
    void Hide(std::string resourcePath, bool playAnimation, Args args = {}) {
        HideAsync(std::move(resourcePath), playAnimation, std::move(args)).Forget();
    }

    bool TryGet(std::string_view resourcePath, ViewRef<Activity>& found) const;
    // The shown activity of that key, when it is a T.
    template <class T>
    T* GetShown(std::string_view resourcePath) const {
        ViewRef<Activity> found;
        return TryGet(resourcePath, found) ? dynamic_cast<T*>(found.View.Get()) : nullptr;
    }
    std::vector<std::string> Keys() const;  // of the shown activities, the newest last
    int Count() const { return static_cast<int>(_activities.size()); }
    bool IsClosing(std::string_view resourcePath) const;

protected:
    void Created() override;

private:
    struct Entry {
        ViewRef<Activity> activity;
        bool isClosing = false;
    };
    Entry* FindEntry(std::string_view resourcePath);
    std::vector<Entry> _activities;
};

// An activity container inside a view, with settings of its own.
class ActivityContainerChild : public ActivityContainer {
public:
    DESCRIBE(ActivityContainerChild)
};

class SheetContainer : public ContainerLayer, public FindableByName<SheetContainer> {
public:
    // Makes the sheet, hidden, and gives its id.
    Task<int> RegisterAsync(SheetOptions options, Args args = {});
    Task<> ShowAsync(std::string resourcePath, bool playAnimation, Args args = {});
    Task<> ShowAsync(int sheetId, bool playAnimation, Args args = {});
    Task<> HideAsync(bool playAnimation, Args args = {});
    void Hide(bool playAnimation, Args args = {}) { HideAsync(playAnimation, std::move(args)).Forget(); }

    bool TryGetSheetId(std::string_view resourcePath, int& sheetId) const;
    Sheet* GetSheet(int sheetId) const;
    std::optional<int> ActiveSheetId() const { return _activeSheetId; }
    Sheet* ActiveSheet() const { return _activeSheetId ? GetSheet(*_activeSheetId) : nullptr; }
    bool IsInTransition() const { return _inTransition; }

protected:
    void Created() override;

private:
    std::map<int, Ref<Sheet>> _sheets;
    std::map<std::string, int, std::less<>> _sheetIds;
    std::optional<int> _activeSheetId;
};

// The curtain that hides the fight while the game changes to another place, such as a dungeon.
class StageCurtain : public engine::Component {
public:
    Task<> Close(engine::Life& life);
    Task<> Open(engine::Life& life);
    void OpenAtOnce();
    static StageCurtain* Find();  // null when the interface has no curtain
    float seconds = 0.3f;
    Ref<Object> _left, _right;
    DESCRIBE(StageCurtain, seconds, _left, _right)

protected:
    void Created() override;

private:
    Task<> Move(float from, float to, engine::Life& life);
    void SetClosedPart(float closed);
};

// Builds all layers from assets/views/foundation/ui/navigator.xml. They outlive every scene. Does nothing if they exist already.
class ScreenNavigatorLauncher : public engine::Component {
public:
    static void Launch();
};

#include "foundation/ui/navigator.h"

#include "engine/templates.h"

const ScreenNavigatorSettings& ContainerLayer::Settings() const {
    static const ScreenNavigatorSettings usual;
    const auto* settings = Owner().GetAbove<ScreenNavigatorSettings>();
    return settings ? *settings : usual;
}

ContainerLayer::Transition::Transition(ContainerLayer& container)
    : _container(&container), _blocksTouches(!container.Settings().enableInteractionInTransition) {
    container._inTransition = true;
    if (_blocksTouches && container._touchBlockers++ == 0) container.Owner().interactable = false;
}

void ContainerLayer::Transition::AllowOtherTransitions() {
    if (std::exchange(_isRunning, false) && _container) _container->_inTransition = false;
}

ContainerLayer::Transition::~Transition() {
    AllowOtherTransitions();
    if (_blocksTouches && _container && --_container->_touchBlockers == 0) _container->Owner().interactable = true;
}

Task<bool> ContainerLayer::AwaitUntil(double time, Task<> hook) {
    if (hook.IsDone()) {
        co_await hook;
        co_return true;
    }
    struct End {
        engine::Completion<bool> inTime;
        std::exception_ptr error;
    };
    const auto end = std::make_shared<End>();
    const auto run = [](std::shared_ptr<End> e, Task<> running) -> Task<> {
        try {
            co_await running;
        } catch (...) { e->error = std::current_exception(); }
        e->inTime.Set(true);
    };
    run(end, std::move(hook)).Forget();
    engine::Life waiting{nullptr};  // ends when this function returns, which also ends the delay below
    const auto wait = [](std::shared_ptr<End> e, double seconds, engine::Life& life) -> Task<> {
        co_await engine::Delay(engine::UnscaledSecondsWhileRunning{seconds}, life);
        e->inTime.Set(false);
    };
    wait(end, std::max(0.0, time - engine::Game::Current().SecondsUnpaused()), waiting).Forget();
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
    // The view stays transparent until its hooks have run, but is active: what the hooks start lives for as long as the view is active.
    Object* made = GetGame().GetTemplates().Make(options.resourcePath, &Owner(), false);
    if (!made) throw std::runtime_error(fmt::format("the view `{}` cannot be loaded", options.resourcePath));
    made->alpha = 0;
    made->SetActive(true);
    return made;
}

void ContainerLayer::ReleaseView(View* view, PoolingPolicy policy) {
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

// ---------------------------------------------------------------- the start

void ScreenNavigatorLauncher::Launch() {
    engine::Game& game = engine::Game::Current();
    if (game.Interface().Child("navigator")) return;
    game.GetTemplates().Make("navigator", &game.Interface());
}

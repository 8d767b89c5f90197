#pragma once
// Access to the objects of which a game has exactly one.
#include "engine/game.h"

// Base of the services that PlayerService::Of<T>() keeps. Singleton::Of doesn't compile with them, as it would make a second object.
class ServedByPlayerService {
public:
    virtual ~ServedByPlayerService() = default;
    // Called once, when PlayerService::Of<T>() already finds the service: loads its record and tables, and subscribes to messages.
    virtual void Initialize() {}
};

// Access to the one object of a plain class, which is made on first use.
struct Singleton {
    template <class T>
    static T& Of() {
        static_assert(!std::is_base_of_v<ServedByPlayerService, T>, "it is a player's service: PlayerService::Of<T>()");
        return engine::Game::Current().Of<T>();
    }
};

// Access to the one component of a class: found in the scene, or made with an object of its own. Call Of again after a change of scene.
struct SingleBehaviour {
    // EveryScenes: an object made by Of survives a change of scene. With the two others it does not.
    enum class Lifetime { Default = 0, SingleScene = 1, EveryScenes = 2 };

    template <class T>
    static T& Of(Lifetime lifetime = Lifetime::Default) {
        engine::Game& game = engine::Game::Current();
        auto& slot = game.Of<Slot<T>>().instance;
        if (T* there = slot.Get()) return *there;
        T* found = game.World().GetBelow<T>(false);
        if (!found) found = game.Interface().GetBelow<T>(false);
        if (!found) {
            const std::string_view name = engine::ClassOf<T>().name;
            engine::Object* home = engine::Object::Make("[Singleton] " + std::string(name), &game.Interface());
            home->survives = lifetime == Lifetime::EveryScenes;
            found = home->Add<T>();
        }
        slot = found;
        return *found;
    }

private:
    template <class T>
    struct Slot {
        engine::Ref<T> instance;
    };
};

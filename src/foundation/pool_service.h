#pragma once
// Things that come and go all the time, kept for their next life: fighters, bullets, numbers, cells. Reached with
// SingleBehaviour::Of<PoolService>(). Room for 10 at first, at most 10,000 idle ones; giving back twice does nothing.
#include <string>
#include <string_view>

#include "engine/object.h"

class PoolService : public engine::Component {
public:
    // An object of this template, switched on, below `parent` (or the stage's root). The one that was given back last comes first.
    engine::Object* Spawn(std::string_view key, engine::Object* parent = nullptr);
    // What Spawn will give next, still switched off, to ask it something first.
    engine::Object* Next(std::string_view key);
    // The same for a copy of `original`, which has to be made from a template.
    engine::Object* Spawn(engine::Object& original, engine::Object* parent = nullptr);
    template <class T>
    T* Spawn(std::string_view key, engine::Object* parent = nullptr) {
        engine::Object* o = Spawn(key, parent);
        return o ? o->Get<T>() : nullptr;
    }
    void DeSpawn(engine::Object* object);
    void DeSpawn(engine::Component* component) {
        if (component) DeSpawn(&component->Owner());
    }

    PoolService();
    ~PoolService() override;

private:
    struct Data;
    std::unique_ptr<Data> _data;
};

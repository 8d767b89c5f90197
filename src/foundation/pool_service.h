#pragma once
// Reuses objects that come and go all the time, such as fighters, bullets, damage numbers and cells of lists. Reached with
// SingleBehaviour::Of<PoolService>(). Keeps at most 10,000 idle objects of each template. Giving an object back twice does nothing.
#include <string>
#include <string_view>

#include "engine/object.h"

class PoolService : public engine::Component {
public:
    // An object of this template, switched on, below `parent` (or the stage's root). The one that was given back last comes first.
    engine::Object* Spawn(std::string_view key, engine::Object* parent = nullptr);
    // The object that the next Spawn will return, still switched off: for callers that have to read something from its components first.
    engine::Object* Next(std::string_view key);
    // A copy of `original`, switched on, below `parent` (or the stage's root). `original` must itself have been made from a template.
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

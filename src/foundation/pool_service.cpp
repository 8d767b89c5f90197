#include "foundation/pool_service.h"

#include <map>

#include "engine/templates.h"

using engine::Object;

namespace {
// The pool that an object goes back to.
class PoolIdentifier : public engine::Component {
public:
    std::vector<engine::Ref<Object>>* idle = nullptr;  // the pool's objects that are not in use
};
constexpr size_t kMaxIdleObjects = 10'000;
}  // namespace

struct PoolService::Data {
    using Pool = std::vector<engine::Ref<Object>>;
    std::map<std::string, std::unique_ptr<Pool>, std::less<>> poolsByKey;
    std::map<int32_t, std::unique_ptr<Pool>> poolsByOriginal;  // by the original's instance id

    template <class Make>
    Object* Take(Pool& pool, Object* parent, Make make) {
        Object* next = Next(pool, make);
        if (!next) return nullptr;
        pool.pop_back();
        next->SetParent(parent);
        next->SetAsLast();
        next->SetActive(true);
        return next;
    }
    template <class Make>
    Object* Next(Pool& pool, Make make) {
        while (!pool.empty() && !pool.back()) pool.pop_back();  // skips objects that were destroyed together with their parent
        if (!pool.empty()) return pool.back();
        Object* made = make();
        if (!made) return nullptr;
        made->Add<PoolIdentifier>()->idle = &pool;
        pool.emplace_back(made);
        return made;
    }
    Pool& Of(std::string_view key) {
        auto it = poolsByKey.find(key);
        if (it == poolsByKey.end()) {
            it = poolsByKey.emplace(std::string(key), std::make_unique<Pool>()).first;
            it->second->reserve(10);
        }
        return *it->second;
    }
};

PoolService::PoolService() : _data(std::make_unique<Data>()) {}
PoolService::~PoolService() = default;

Object* PoolService::Spawn(std::string_view key, Object* parent) {
    if (!parent) parent = &GetGame().World();
    return _data->Take(_data->Of(key), parent, [&] { return GetGame().GetTemplates().Make(key, parent, false); });
}

Object* PoolService::Next(std::string_view key) {
    return _data->Next(_data->Of(key), [&] { return GetGame().GetTemplates().Make(key, &GetGame().World(), false); });
}

Object* PoolService::Spawn(Object& original, Object* parent) {
    if (!parent) parent = &GetGame().World();
    auto& pool = _data->poolsByOriginal[original.InstanceId()];
    if (!pool) pool = std::make_unique<Data::Pool>();
    return _data->Take(*pool, parent, [&] { return GetGame().GetTemplates().Copy(original, parent, false); });
}

void PoolService::DeSpawn(Object* object) {
    if (!object || !object->ActiveSelf()) return;
    object->SetActive(false);
    auto* identifier = object->Get<PoolIdentifier>();
    if (!identifier) return;
    if (identifier->idle->size() < kMaxIdleObjects) identifier->idle->emplace_back(object);
    else object->Destroy();
}

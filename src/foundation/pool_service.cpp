#include "foundation/pool_service.h"

#include <map>

#include "engine/templates.h"

using engine::Object;

namespace {
// The pool that an object goes back to.
class PoolIdentifier : public engine::Component {
public:
    std::vector<engine::Ref<Object>>* idle = nullptr;
};
constexpr size_t kMostIdle = 10'000;
}  // namespace

struct PoolService::Data {
    using Pool = std::vector<engine::Ref<Object>>;
    std::map<std::string, std::unique_ptr<Pool>, std::less<>> byKey;
    std::map<int32_t, std::unique_ptr<Pool>> byOriginal;  // by the original's instance id

    template <class Make>
    Object* Take(Pool& pool, Object* parent, Make make) {
        while (!pool.empty()) {
            const engine::Ref<Object> last = pool.back();
            pool.pop_back();
            if (!last) continue;  // went with its parent
            last->SetParent(parent);
            last->SetAsLast();
            last->SetActive(true);
            return last;
        }
        Object* made = make();
        if (!made) return nullptr;
        made->Add<PoolIdentifier>()->idle = &pool;
        made->SetActive(true);
        return made;
    }
};

PoolService::PoolService() : _data(std::make_unique<Data>()) {}
PoolService::~PoolService() = default;

Object* PoolService::Spawn(std::string_view key, Object* parent) {
    if (!parent) parent = &GetGame().World();
    auto it = _data->byKey.find(key);
    if (it == _data->byKey.end()) {
        it = _data->byKey.emplace(std::string(key), std::make_unique<Data::Pool>()).first;
        it->second->reserve(10);
    }
    return _data->Take(*it->second, parent, [&] { return GetGame().GetTemplates().Make(key, parent, false); });
}

Object* PoolService::Spawn(Object& original, Object* parent) {
    if (!parent) parent = &GetGame().World();
    auto& pool = _data->byOriginal[original.InstanceId()];
    if (!pool) pool = std::make_unique<Data::Pool>();
    return _data->Take(*pool, parent, [&] { return GetGame().GetTemplates().Copy(original, parent, false); });
}

void PoolService::DeSpawn(Object* object) {
    if (!object || !object->ActiveSelf()) return;
    object->SetActive(false);
    auto* identifier = object->Get<PoolIdentifier>();
    if (!identifier) return;
    if (identifier->idle->size() < kMostIdle) identifier->idle->emplace_back(object);
    else object->Destroy();
}

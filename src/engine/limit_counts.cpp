#include "engine/limit_counts.h"

#include <algorithm>

namespace engine {

void LimitCounts(const Type& type, void* value) {
    const auto tame = [value]<class N>(N most) {
        N& count = *static_cast<N*>(value);
        count = std::clamp(count, -most, most);
    };
    switch (type.kind) {
        case Type::Kind::Int32: return tame(int32_t{100'000'000});
        case Type::Kind::Int64: return tame(INT64_MAX / 2);
        case Type::Kind::Float: return tame(1e9f);  // small enough to be converted to any whole number
        case Type::Kind::Double: return tame(1e9);
        case Type::Kind::Record:
            for (const Field& f : type.record().Fields()) LimitCounts(f.type(), f.access(value));
            break;
        case Type::Kind::List:
            for (size_t i = 0; i < type.count(value); ++i) LimitCounts(type.element(), type.item(value, i));
            break;
        case Type::Kind::Map:
            type.walk(value, [&](const void*, const void* below) { LimitCounts(type.element(), const_cast<void*>(below)); });
            break;
        default: break;
    }
}

}  // namespace engine

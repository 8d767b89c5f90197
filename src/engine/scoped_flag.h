#pragma once
// A flag that is up until the scope ends, however it ends: by an error, too, or because the task in it was given up.
#include <optional>

#include "engine/object.h"

namespace engine {

class [[nodiscard]] ScopedFlag {
public:
    explicit ScopedFlag(bool& flag) : _flag(flag) { flag = true; }
    // For a flag of a component that may be destroyed before the scope ends.
    ScopedFlag(bool& flag, Component& owner) : _flag(flag), _owner(&owner) { flag = true; }
    ScopedFlag(const ScopedFlag&) = delete;
    ~ScopedFlag() {
        if (!_owner || *_owner) _flag = false;
    }

private:
    bool& _flag;
    std::optional<Ref<Component>> _owner;  // the component that the flag lies in; none if the flag outlives the scope anyway
};

}  // namespace engine

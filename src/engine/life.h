#pragma once
// References that read as empty once their object is gone.
#include <cstdint>
#include <utility>

#include "engine/describe.h"

namespace engine {

// Says whether its owner still exists; shared by the owner and all references to it.
struct Pin {
    uint32_t references = 0;
    bool alive = true;
};

// Whatever can be pointed at with a Ref.
class Pinned {
public:
    Pinned() = default;
    Pinned(const Pinned&) = delete;
    Pinned& operator=(const Pinned&) = delete;
    Pin* GetPin() const {
        if (!_pin) _pin = new Pin{1, true};
        return _pin;
    }

protected:
    ~Pinned() { Unpin(); }
    // From now on every reference reads as empty.
    void Unpin() {
        if (!_pin) return;
        _pin->alive = false;
        if (--_pin->references == 0) delete _pin;
        _pin = nullptr;
        _gone = true;
    }
    bool IsGone() const { return _gone; }

private:
    mutable Pin* _pin = nullptr;
    bool _gone = false;
};

// A reference to an Object or a component that reads as empty once that is destroyed. T may also be an interface of a
// component. In a described field it is filled with the widget of that name.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : _target(target), _pin(target ? PinOf(target) : nullptr) { AddReference(); }
    Ref(const Ref& other) : _target(other._target), _pin(other._pin) { AddReference(); }
    Ref(Ref&& other) noexcept : _target(std::exchange(other._target, nullptr)), _pin(std::exchange(other._pin, nullptr)) {}
    Ref& operator=(Ref other) noexcept {
        std::swap(_target, other._target);
        std::swap(_pin, other._pin);
        return *this;
    }
    ~Ref() {
        if (_pin && --_pin->references == 0) delete _pin;
    }

    T* Get() const { return _pin && _pin->alive ? _target : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    operator T*() const { return Get(); }

    static const ReferenceOps kReference;

private:
    static Pin* PinOf(T* target) {
        if constexpr (std::is_base_of_v<Pinned, T>) return target->GetPin();
        else return dynamic_cast<Pinned*>(target)->GetPin();
    }
    void AddReference() {
        if (_pin) ++_pin->references;
    }
    T* _target = nullptr;
    Pin* _pin = nullptr;
};

}  // namespace engine

#pragma once
// References that read as empty once their object is gone.
#include <cstdint>
#include <utility>

#include "engine/describe.h"

namespace engine {

// Says whether its owner still exists; shared by the owner and all references to it.
struct ControlBlock {
    uint32_t references = 0;
    bool alive = true;
};

// Whatever can be pointed at with a Ref.
class RefTarget {
public:
    RefTarget() = default;
    RefTarget(const RefTarget&) = delete;
    RefTarget& operator=(const RefTarget&) = delete;
    ControlBlock* GetControlBlock() const {
        if (!_controlBlock) _controlBlock = new ControlBlock{1, true};
        return _controlBlock;
    }

protected:
    ~RefTarget() { ClearReferences(); }
    // From now on every reference reads as empty.
    void ClearReferences() {
        if (!_controlBlock) return;
        _controlBlock->alive = false;
        if (--_controlBlock->references == 0) delete _controlBlock;
        _controlBlock = nullptr;
        _gone = true;
    }
    bool IsGone() const { return _gone; }

private:
    mutable ControlBlock* _controlBlock = nullptr;
    bool _gone = false;  // whether ClearReferences() has run
};

// A reference to an Object or a component that reads as empty once that is destroyed. T may also be an interface of a
// component. In a described field it is filled with the widget of that name.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : _target(target), _controlBlock(target ? ControlBlockOf(target) : nullptr) { AddReference(); }
    Ref(const Ref& other) : _target(other._target), _controlBlock(other._controlBlock) { AddReference(); }
    Ref(Ref&& other) noexcept
        : _target(std::exchange(other._target, nullptr)), _controlBlock(std::exchange(other._controlBlock, nullptr)) {}
    Ref& operator=(Ref other) noexcept {
        std::swap(_target, other._target);
        std::swap(_controlBlock, other._controlBlock);
        return *this;
    }
    ~Ref() {
        if (_controlBlock && --_controlBlock->references == 0) delete _controlBlock;
    }

    T* Get() const { return _controlBlock && _controlBlock->alive ? _target : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    operator T*() const { return Get(); }

    static const ReferenceOps kReference;  // functions that fill a described field of this type from a template

private:
    static ControlBlock* ControlBlockOf(T* target) {
        if constexpr (std::is_base_of_v<RefTarget, T>) return target->GetControlBlock();
        else return dynamic_cast<RefTarget*>(target)->GetControlBlock();
    }
    void AddReference() {
        if (_controlBlock) ++_controlBlock->references;
    }
    T* _target = nullptr;
    ControlBlock* _controlBlock = nullptr;
};

}  // namespace engine

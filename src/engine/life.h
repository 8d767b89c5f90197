#pragma once
// Who is still there: references that read as empty once their object is gone, and lives that end the waits tied to them.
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
        if (!pin_) pin_ = new Pin{1, true};
        return pin_;
    }

protected:
    ~Pinned() { Unpin(); }
    // From now on every reference reads as empty.
    void Unpin() {
        if (!pin_) return;
        pin_->alive = false;
        if (--pin_->references == 0) delete pin_;
        pin_ = nullptr;
        gone_ = true;
    }
    bool IsGone() const { return gone_; }

private:
    mutable Pin* pin_ = nullptr;
    bool gone_ = false;
};

// A reference to an Object or a component that reads as empty once that is destroyed. T may also be an interface of a
// component. In a described field it is filled with the widget of that name.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : target_(target), pin_(target ? PinOf(target) : nullptr) { Take(); }
    Ref(const Ref& other) : target_(other.target_), pin_(other.pin_) { Take(); }
    Ref(Ref&& other) noexcept : target_(std::exchange(other.target_, nullptr)), pin_(std::exchange(other.pin_, nullptr)) {}
    Ref& operator=(Ref other) noexcept {
        std::swap(target_, other.target_);
        std::swap(pin_, other.pin_);
        return *this;
    }
    ~Ref() { if (pin_ && --pin_->references == 0) delete pin_; }

    T* Get() const { return pin_ && pin_->alive ? target_ : nullptr; }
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
    void Take() { if (pin_) ++pin_->references; }
    T* target_ = nullptr;
    Pin* pin_ = nullptr;
};

}  // namespace engine

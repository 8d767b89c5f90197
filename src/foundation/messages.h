#pragma once
// How parts of the game tell each other what happened:
//
//   Pub(this, MessageId::ring_enhanced, ring->Id);
//   Sub(this, MessageId::ring_enhanced, [this](const Message& m) { Refresh(m.As<int64_t>()); });
//
// When Pub returns every listener has been called, from the highest order down. An error in one ends that publication and is
// logged. A subscription made by a component ends with it; one made by anything else lasts until Unsubscribe.
#include <functional>
#include <memory>
#include <type_traits>

#include "engine/object.h"
#include "foundation/message_id.h"

struct EmptyMessage {};

// What a listener receives. It only refers to the sender's value, so copy what you need after the call.
class Message {
public:
    template <class T>
    explicit Message(const T& payload) : _payload(&payload), _kind(KindOf<T>()) {}
    // Whether the payload is a T.
    template <class T>
    bool Is() const {
        return _kind == KindOf<T>();
    }
    // The payload, which must be a T; a default one and a line in the log if it is not.
    template <class T>
    const T& As() const {
        if (Is<T>()) return *static_cast<const T*>(_payload);
        ReportWrongKind(engine::TypeName<T>());
        static const T none{};
        return none;
    }

private:
    template <class T>
    static const void* KindOf() {
        static const char kind = 0;
        return &kind;
    }
    static void ReportWrongKind(std::string_view wanted);
    const void* _payload;
    const void* _kind;  // identifies the payload's type: see KindOf()
};

struct MessagePriority {
    static constexpr int HIGHEST = 99, MEDIUM = 20, NORMAL = 10, LOWEST = 0;
};

struct MessageHandler;

// One listener on one channel.
class ISubscription {
public:
    ISubscription() = default;
    explicit ISubscription(std::weak_ptr<MessageHandler> handler) : _handler(std::move(handler)) {}
    void Unsubscribe();   // a second time does nothing
    bool IsLive() const;  // whether messages still arrive

private:
    std::weak_ptr<MessageHandler> _handler;
};

class Messenger {
public:
    using Callback = std::function<void(const Message&)>;
    Messenger();
    ~Messenger();
    void Publish(const void* channelType, int32_t channel, const Message& message);
    ISubscription Subscribe(const void* channelType, int32_t channel, engine::Component* owner, Callback callback, int order);

private:
    friend class ISubscription;
    struct Data;
    std::unique_ptr<Data> _data;
};

// Publishes messages and subscribes to them. A channel is a member of any enum, such as MessageId.
struct MessengerExtension {
    template <class E>
        requires std::is_enum_v<E>
    static void Pub(const void* sender, E channel) {
        Pub(sender, channel, EmptyMessage());
    }
    template <class E, class T>
        requires std::is_enum_v<E>
    static void Pub(const void* sender, E channel, const T& payload) {
        Shared().Publish(TypeTag<E>(), static_cast<int32_t>(channel), Message(payload));
    }
    template <class Owner, class E>
        requires std::is_enum_v<E>
    static ISubscription Sub(Owner* owner, E channel, Messenger::Callback callback, int order = MessagePriority::LOWEST) {
        engine::Component* component = nullptr;
        if constexpr (std::is_base_of_v<engine::Component, Owner>) component = owner;
        return Shared().Subscribe(TypeTag<E>(), static_cast<int32_t>(channel), component, std::move(callback), order);
    }

private:
    // Returns an address that is different for each type E, and so tells the channels of different enums apart.
    template <class E>
    static const void* TypeTag() {
        static const char tag = 0;
        return &tag;
    }
    static Messenger& Shared();
};

template <class E>
void Pub(const void* sender, E channel) {
    MessengerExtension::Pub(sender, channel);
}
template <class E, class T>
void Pub(const void* sender, E channel, const T& payload) {
    MessengerExtension::Pub(sender, channel, payload);
}
template <class Owner, class E>
ISubscription Sub(Owner* owner, E channel, Messenger::Callback callback, int order = MessagePriority::LOWEST) {
    return MessengerExtension::Sub(owner, channel, std::move(callback), order);
}

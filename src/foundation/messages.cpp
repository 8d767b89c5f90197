#include "foundation/messages.h"

#include <map>

#include "engine/log.h"
#include "foundation/singleton.h"

struct MessageHandler {
    Messenger::Callback callback;
    engine::Ref<engine::Component> owner;
    bool owned = false;                 // whether the subscription ends with `owner`
    struct Channel* channel = nullptr;  // null once the subscription has ended

    bool IsLive() const { return channel && (!owned || owner); }
};

// The listeners to one message.
struct Channel {
    // The listeners by their order, the highest first. When one leaves, the last of the same order takes its place.
    std::map<int, std::vector<std::shared_ptr<MessageHandler>>, std::greater<>> handlersByOrder;
    int runningPublications = 0;
    bool hasEndedHandlers = false;  // whether RemoveEndedHandlers has something to remove

    void RemoveEndedHandlers() {
        if (runningPublications || !std::exchange(hasEndedHandlers, false)) return;
        for (auto& [order, handlers] : handlersByOrder)
            for (size_t i = 0; i < handlers.size();) {
                if (handlers[i]->IsLive()) {
                    ++i;
                    continue;
                }
                handlers[i] = std::move(handlers.back());
                handlers.pop_back();
            }
    }
};

struct Messenger::Data {
    std::map<std::pair<const void*, int32_t>, std::unique_ptr<Channel>> channels;
    // Nearly all messages are of one enum, so the channels of the enum that was used last are also kept by number, which is faster to find.
    const void* lastUsedType = nullptr;
    std::vector<Channel*> channelsOfLastUsedType;

    Channel* Find(const void* type, int32_t number) {
        if (type == lastUsedType && number >= 0 && static_cast<size_t>(number) < channelsOfLastUsedType.size() &&
            channelsOfLastUsedType[static_cast<size_t>(number)])
            return channelsOfLastUsedType[static_cast<size_t>(number)];
        const auto it = channels.find({type, number});
        if (it == channels.end()) return nullptr;
        if (type != lastUsedType) channelsOfLastUsedType.clear();
        lastUsedType = type;
        if (number >= 0 && number < 1024) {
            if (channelsOfLastUsedType.size() <= static_cast<size_t>(number))
                channelsOfLastUsedType.resize(static_cast<size_t>(number) + 1);
            channelsOfLastUsedType[static_cast<size_t>(number)] = it->second.get();
        }
        return it->second.get();
    }
};

Messenger::Messenger() : _data(std::make_unique<Data>()) {}
Messenger::~Messenger() {
    for (auto& [key, channel] : _data->channels)
        for (auto& [order, handlers] : channel->handlersByOrder)
            for (auto& handler : handlers) handler->channel = nullptr;
}

ISubscription Messenger::Subscribe(const void* type, int32_t number, engine::Component* owner, Callback callback, int order) {
    auto& channel = _data->channels[{type, number}];
    if (!channel) channel = std::make_unique<Channel>();
    auto handler = std::make_shared<MessageHandler>();
    handler->callback = std::move(callback);
    handler->owner = owner;
    handler->owned = owner != nullptr;
    handler->channel = channel.get();
    auto& handlers = channel->handlersByOrder[order];
    handlers.push_back(handler);
    if ((handlers.size() & (handlers.size() - 1)) == 0) {  // each time the list has doubled, removes listeners whose component is gone
        channel->hasEndedHandlers = true;
        channel->RemoveEndedHandlers();
    }
    return ISubscription(handler);
}

void Messenger::Publish(const void* type, int32_t number, const Message& message) {
    Channel* channel = _data->Find(type, number);
    if (!channel) return;
    struct Publishing {
        Channel& channel;
        explicit Publishing(Channel& c) : channel(c) { ++c.runningPublications; }
        ~Publishing() {
            --channel.runningPublications;
            channel.RemoveEndedHandlers();
        }
    } publishing(*channel);
    try {
        for (auto order = channel->handlersByOrder.begin(); order != channel->handlersByOrder.end(); ++order) {
            auto& handlers = order->second;
            const size_t end = handlers.size();  // listeners that subscribe during this call only receive the next message
            for (size_t i = 0; i < end; ++i) {
                MessageHandler& handler = *handlers[i];
                if (!handler.IsLive()) channel->hasEndedHandlers = true;
                else if (handler.callback) handler.callback(message);
            }
        }
    } catch (...) { engine::ReportTaskError(std::current_exception()); }
}

bool ISubscription::IsLive() const {
    const auto handler = _handler.lock();
    return handler && handler->IsLive();
}

void ISubscription::Unsubscribe() {
    const auto handler = _handler.lock();
    _handler.reset();
    if (!handler || !handler->channel) return;
    Channel& channel = *std::exchange(handler->channel, nullptr);
    channel.hasEndedHandlers = true;
    channel.RemoveEndedHandlers();
}

void Message::ReportWrongKind(std::string_view wanted) {
    engine::LogError("a message came without the {} that its listener reads", wanted);
}

Messenger& MessengerExtension::Shared() { return Singleton::Of<Messenger>(); }

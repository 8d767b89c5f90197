#pragma once
// The world outside the process: accounts, cloud documents, ads, the store. Each is a small interface; the local versions need no
// account and no network and keep what they know in the folder Options::cloud. Answers come later, never inside the call.
// A phone's build puts its own in their place before the game begins.
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/describe.h"
#include "engine/files.h"
#include "engine/game.h"
#include "engine/http.h"

namespace outside {

using engine::Life;
using engine::Task;
using engine::Value;

// What the cloud answers when a document is read. Documents lie in named collections and are found by an id. Collection and id may hold any
// text; neither ever shapes a path or a query.
struct CloudReply {
    engine::ReadStatus status = engine::ReadStatus::Failed;
    Value document;
    std::string error;
};
struct CloudDocument {
    std::string collection, id;
    Value document;  // null deletes the one in the cloud
    // A key and a value. WriteAll writes none of its documents unless the document now in the cloud has this value under this key.
    // An empty key sets no condition.
    std::pair<std::string, Value> writeCondition{};
    bool mayBeNew = true;  // whether writeCondition is also met while the cloud has no such document
};
class CloudDocuments {
public:
    virtual ~CloudDocuments() = default;
    virtual Task<CloudReply> Read(std::string collection, std::string id, Life& life) = 0;
    virtual Task<bool> WriteAll(std::vector<CloudDocument> documents, Life& life) = 0;  // in place of the old ones: all of them or none
    Task<bool> Write(std::string collection, std::string id, Value document, Life& life) {
        return WriteAll({{std::move(collection), std::move(id), std::move(document)}}, life);
    }
    virtual Task<bool> Delete(std::string collection, std::string id, Life& life) = 0;
};

ENUM(Provider, guest, google, apple)

struct Account {
    std::string playerId;
    std::vector<Provider> providers;  // bound ones; empty for a guest
    std::string email, name;
    bool IsBound() const { return !providers.empty(); }
};
struct SignInReply {
    int32_t error = 0;  // the service's own number; 0 is success
    std::string message;
    Account account;  // on "already in use": the account the identity belongs to
};
// Signs the player in. Identify opens the dialog of a provider and returns an identity, for SignInWith or to Bind it to the present account.
class SignIn {
public:
    struct Identity {
        Provider provider{};
        std::string token, email, name;
    };
    virtual ~SignIn() = default;
    virtual const Account* Current() = 0;  // null when nobody is signed in
    virtual std::string DeviceId() = 0;    // a random id, made for this game on this device; throws Unreadable while its file can't be read
    virtual std::string DeviceModel() = 0;
    virtual Task<SignInReply> SignInAsGuest(Life& life) = 0;
    virtual Task<std::pair<SignInReply, Identity>> Identify(Provider provider, Life& life) = 0;
    virtual Task<SignInReply> SignInWith(Identity identity, Life& life) = 0;
    virtual Task<SignInReply> Bind(Identity identity, Life& life) = 0;
    virtual Task<SignInReply> Unbind(Provider provider, Life& life) = 0;
    virtual Task<SignInReply> SendVerificationEmail(Life& life) = 0;
    virtual void SignOut() = 0;
};

// Values that the operators change without a new version.
class RemoteConfig {
public:
    virtual ~RemoteConfig() = default;
    // Loads the present values, which Get returns from then on. False: they could not be loaded.
    virtual Task<bool> Fetch(Life& life) = 0;
    virtual std::string Get(std::string_view key, std::string_view otherwise) = 0;
};

// What happened in the game, for those who balance it. The local version appends lines of JSON that a developer can read.
class EventLog {
public:
    using Parameters = std::vector<std::pair<std::string, Value>>;
    virtual ~EventLog() = default;
    virtual void Log(std::string_view event, const Parameters& parameters) = 0;
    virtual void SetUserProperty(std::string_view name, const Value& value) = 0;  // a text, or null for none
};

// Hears from the attribution service which advertisement brought a player.
class AttributionListener {
public:
    virtual ~AttributionListener() = default;
    virtual void onConversionDataSuccess(const std::string& conversionData) = 0;
    virtual void onConversionDataFail(const std::string& error) = 0;
    virtual void onAppOpenAttribution(const std::string& attributionData) = 0;
    virtual void onAppOpenAttributionFailure(const std::string& error) = 0;
};

// The attribution service: it tells advertisers how far the players get whom their advertisements brought.
class Attribution {
public:
    struct Settings {
        std::string devKey;
        bool collectsDeviceId = false;
    };
    virtual ~Attribution() = default;
    virtual void Start(Settings settings, AttributionListener* listener) = 0;  // to be called once; null: nobody listens
    virtual std::string DeviceId() = 0;
    virtual void Log(std::string_view event, const EventLog::Parameters& values) = 0;  // all values are texts
    virtual void WriteLog(std::string_view text) = 0;                                  // into the service's own log
};

// The SDK of a social network. It is told that the game was opened, and which advertising data it may collect.
class SocialNetwork {
public:
    virtual ~SocialNetwork() = default;
    virtual bool IsInitialized() = 0;
    virtual Task<bool> Initialize(Life& life) = 0;
    virtual void ActivateApp(bool collectsAdvertiserId, bool allowsAdTracking) = 0;  // reports that the game was opened
};

class RewardedAds;  // outside/rewarded_ads.h

class Store;  // outside/store.h

// Asks the player to rate the game in the app store. Ask returns whether he did.
class ReviewPrompt {
public:
    virtual ~ReviewPrompt() = default;
    virtual Task<bool> Ask(Life& life) = 0;
};

// Letters that nobody can guess: for ids and sign-ins, never for the game's own chance.
std::string MakeUnguessableText(size_t length, std::string_view letters);

// All services outside the process, such as cloud, store and ads. Each game has one set: Outside::Get().cloud->Read(...).
struct Outside {
    std::unique_ptr<CloudDocuments> cloud;
    std::unique_ptr<SignIn> signIn;
    std::unique_ptr<RemoteConfig> config;
    std::unique_ptr<EventLog> events;
    std::unique_ptr<Attribution> attribution;
    std::unique_ptr<SocialNetwork> social;
    std::unique_ptr<RewardedAds> ads;
    std::unique_ptr<Store> store;
    std::unique_ptr<ReviewPrompt> review;
    std::unique_ptr<engine::Http> http;

    Outside();  // makes the local version of each service
    ~Outside();
    static Outside& Get() { return engine::Game::Current().Of<Outside>(); }
};

}  // namespace outside

#include "outside/outside.h"

#include <fstream>

#include "engine/format.h"
#include "engine/log.h"
#include "engine/templates.h"
#include "outside/local_ads.h"
#include "outside/local_card.h"
#include "outside/local_gifts.h"
#include "outside/local_services.h"
#include "outside/local_settings.h"
#include "outside/local_store.h"

namespace outside {

namespace fs = std::filesystem;
using namespace engine;

namespace {

// Takes the values of the remote configuration from remote_config.txt, "key = value" a line.
class LocalConfig : public RemoteConfig {
public:
    Task<bool> Fetch(Life& life) override {
        co_await NextFrame(life);
        if (!AreLocalServicesReachable()) co_return false;
        _values = ReadSettings("remote_config.txt");
        co_return true;
    }
    std::string Get(std::string_view key, std::string_view otherwise) override {
        const auto it = _values.find(key);
        return it == _values.end() ? std::string(otherwise) : it->second;
    }

private:
    Settings _values;
};

// Writes events.log: a line of JSON for each event, as soon as it happens. If properties of the player have changed since the last event, a
// line with these properties comes first. After 4 MB a new file begins, with all properties, and only the last full file is kept, so that the
// events of months do not fill the disk.
class LocalEvents : public EventLog {
public:
    static constexpr uintmax_t kFullLogSize = 4 << 20;
    void Log(std::string_view event, const Parameters& parameters) override { WriteEvent("event", event, parameters); }
    void SetUserProperty(std::string_view name, const Value& value) override {
        if (const Value* known = _properties.Find(name); known && *known == value) return;
        _properties.Set(name, value);
        _changedProperties.Set(name, value);
    }
    void WriteEvent(std::string_view kind, std::string_view event, const Parameters& parameters) {
        if (OpenFileIfNeeded()) _changedProperties = _properties;
        // A player without an account is named by the id of his device.
        SignIn& accounts = *Outside::Get().signIn;
        const Account* account = accounts.Current();
        Value line;
        line.Set("time", Format("{0:yyyy-MM-ddTHH:mm:ss}", {Game::Current().GetDevice().UtcNow()}));
        line.Set("player", account ? account->playerId : accounts.DeviceId());
        std::string lines;
        if (!_changedProperties.IsNull()) {
            Value properties = line;
            properties.Set("user_properties", std::exchange(_changedProperties, {}));
            lines = WriteJson(properties) + '\n';
        }
        line.Set(kind, event);
        for (const auto& [name, value] : parameters) line.Set(name, value);
        lines += WriteJson(line) + '\n';
        _out << lines << std::flush;
        _size += lines.size();
        if (!_out) _out.close();  // the disk is full: the next line tries again
    }

private:
    // Opens events.log if it is closed, and begins a new one if it is full. Returns false if the open file could stay as it is.
    bool OpenFileIfNeeded() {
        const fs::path file = Folder() / "events.log";
        std::error_code error;
        if (_out.is_open() && _size < kFullLogSize) return false;
        if (!_out.is_open()) fs::create_directories(Folder(), error);
        _out.close();
        _size = fs::exists(file, error) ? fs::file_size(file, error) : 0;
        if (_size >= kFullLogSize) {
            fs::rename(file, fs::path(file) += ".old", error);
            _size = 0;
        }
        _out.open(file, std::ios::app);
        return true;
    }
    std::ofstream _out;
    uintmax_t _size = 0;
    Value _properties, _changedProperties;  // facts about the player: all, and those not written to the log yet
};

// Stands in for the attribution service: writes into the same event log, marked "attribution".
class LocalAttribution : public Attribution {
public:
    void Start(Settings, AttributionListener*) override {}  // nothing to report: no advertisement leads to this version of the game
    std::string DeviceId() override { return Outside::Get().signIn->DeviceId(); }
    void WriteLog(std::string_view text) override { engine::LogInfo("[ATTRIBUTION] {}", text); }
    void Log(std::string_view event, const EventLog::Parameters& values) override {
        if (auto* events = dynamic_cast<LocalEvents*>(Outside::Get().events.get())) events->WriteEvent("attribution", event, values);
    }
};

// Stands in for the social SDK: notes the start of the app in the same event log, marked "social".
class LocalSocialNetwork : public SocialNetwork {
public:
    bool IsInitialized() override { return _isInitialized; }
    Task<bool> Initialize(Life& life) override {
        co_await NextFrame(life);
        co_return _isInitialized = AreLocalServicesReachable();
    }
    void ActivateApp(bool, bool) override {
        if (auto* events = dynamic_cast<LocalEvents*>(Outside::Get().events.get())) events->WriteEvent("social", "activate_app", {});
    }

private:
    bool _isInitialized = false;
};

class LocalReview : public ReviewPrompt {
public:
    Task<bool> Ask(Life& life) override {
        const auto answer = co_await LocalCard::Ask(LocalizedText("local_review"), LocalizedText("local_review_text"),
            LocalizedText("local_review_yes"), LocalizedText("local_later"), 0, false, life);
        Outside::Get().events->Log("local_review", {{"answer", answer.yes ? "yes" : "later"}});
        co_return answer.yes;
    }
};

// Answers in place of the time server: with the machine's clock, moved by the seconds that time_server.txt names as `ahead`.
HttpReply TellTime(const HttpRequest& request) {
    if (!AreLocalServicesReachable()) return {0, {}, "no network"};
    const auto settings = ReadSettings("time_server.txt");
    const auto ahead = settings.find("ahead");
    const double seconds = ahead == settings.end() ? 0 : std::strtod(ahead->second.c_str(), nullptr);
    Value reply;
    reply.Set("code", 1);
    reply.Set("7", (Game::Current().GetDevice().UtcNow() + Duration::FromSeconds(seconds)).UnixMilliseconds());
    return {200, WriteJson(reply), {}};
}

}  // namespace

Outside::Outside()
    : cloud(MakeLocalCloud()),
      signIn(MakeLocalAccounts()),
      config(std::make_unique<LocalConfig>()),
      events(std::make_unique<LocalEvents>()),
      attribution(std::make_unique<LocalAttribution>()),
      social(std::make_unique<LocalSocialNetwork>()),
      ads(std::make_unique<LocalAds>(&AreLocalServicesReachable)),
      store(std::make_unique<LocalStore>()),
      review(std::make_unique<LocalReview>()),
      http(std::make_unique<Http>()) {
    constexpr double kCentury = 100 * 365.0 * 86'400;
    SetLineCheck("time_server.txt", [=](const std::string& key, const std::string& value) {
        return key != "ahead" ? key : IsNumber(value, -kCentury, kCentury) ? "" : value;
    });
    SetLineCheck("store.txt", [=](const std::string& key, const std::string& value) {
        if (key == "after") return IsNumber(value, 0, kCentury) ? "" : value;
        return key != "answer" ? key : IsOneOf(value, {"refused", "twice"}) ? "" : value;
    });
    http->SetServer("time.lampfolk.local", TellTime);
    http->SetServer("gifts.lampfolk.local", AnswerGiftCode);
    http->SetServer("probe.lampfolk.local", [](const HttpRequest&) {
        return AreLocalServicesReachable() ? HttpReply{204, {}, {}} : HttpReply{0, {}, "no network"};
    });
    Game::Current().GetTemplates().Register<LocalCard, LocalAd>();
}

Outside::~Outside() = default;

}  // namespace outside

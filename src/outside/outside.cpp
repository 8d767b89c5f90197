#include "outside/outside.h"

#include <fcntl.h>
#include <openssl/rand.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <fstream>
#include <map>

#include "engine/format.h"
#include "engine/log.h"
#include "engine/templates.h"
#include "outside/local_ads.h"
#include "outside/local_card.h"
#include "outside/local_gifts.h"
#include "outside/local_settings.h"
#include "outside/local_store.h"

namespace outside {

namespace fs = std::filesystem;
using namespace engine;

static const fs::path& Folder() { return Game::Current().GetOptions().cloud; }

// The whole outside can be switched off, to see how the game bears it: a file "unreachable" in its folder.
bool IsReachable() {
    std::error_code error;
    return Game::Current().GetDevice().HasNetwork() && !fs::exists(Folder() / "unreachable", error);
}

std::string SecretText(size_t length, std::string_view letters) {
    const size_t even = 256 / letters.size() * letters.size();  // up to here each letter comes up equally often
    std::string text;
    while (text.size() < length) {
        unsigned char byte = 0;
        if (RAND_bytes(&byte, 1) != 1) throw std::runtime_error("the machine gives no random numbers");
        if (byte < even) text += letters[byte % letters.size()];
    }
    return text;
}

FolderLock::FolderLock() {
    std::error_code error;
    fs::create_directories(Folder(), error);
    _folder = open(Folder().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    while (_folder >= 0 && flock(_folder, LOCK_EX) != 0 && errno == EINTR) {}
}
FolderLock::~FolderLock() {
    if (_folder >= 0) close(_folder);
}

static std::string RandomId(size_t length) { return SecretText(length, "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789"); }

std::string Told(std::string_view key) {
    std::string text;
    if (const auto& translate = Game::Current().GetTemplates().translate) translate(key, text);
    return text;
}

// ---------------------------------------------------------------- what operators write

// A file is read often, and told of once until somebody changes it.
void ReadLines(const fs::path& file, const LineReader& read) {
    struct Told {
        std::map<fs::path, fs::file_time_type> files;
    };
    std::ifstream in(file);
    if (!in) return;
    std::error_code error;
    const auto written = fs::last_write_time(file, error);
    const bool isTold = std::exchange(Game::Current().Of<Told>().files[file], written) == written;
    const auto trim = [](std::string s) {
        const size_t from = s.find_first_not_of(" \t\r"), to = s.find_last_not_of(" \t\r");
        return from == s.npos ? std::string() : s.substr(from, to - from + 1);
    };
    int number = 0;
    for (std::string line; std::getline(in, line);) {
        if (++number == 1 && line.starts_with("\xEF\xBB\xBF")) line.erase(0, 3);  // with this mark some editors begin a file
        line = trim(line);
        if (line.empty() || line[0] == '#') continue;
        const size_t equals = line.find('=');
        std::string problem;
        if (equals == line.npos)
            problem =
                fmt::format("there is no = behind \"{}\"", line.substr(0, line.find_first_of(": \t")));  // what follows may be a secret
        else if (const std::string unknown = read(trim(line.substr(0, equals)), trim(line.substr(equals + 1))); !unknown.empty())
            problem = fmt::format("nobody knows what \"{}\" means here", unknown);
        if (!problem.empty() && !isTold) LogError("{}:{}: {}; the line does not count", file.string(), number, problem);
    }
}

static auto& Words() {
    struct Words {
        std::map<std::string, LineReader, std::less<>> files;
    };
    return Game::Current().Of<Words>().files;
}
void SetWords(std::string_view name, LineReader knows) { Words()[std::string(name)] = std::move(knows); }

Settings ReadSettings(std::string_view name) {
    Settings values;
    const auto knows = Words().find(name);
    ReadLines(Folder() / name, [&](const std::string& key, const std::string& value) {
        std::string unknown = knows == Words().end() ? std::string() : knows->second(key, value);
        if (unknown.empty()) values[key] = value;
        return unknown;
    });
    return values;
}

bool IsNumber(const std::string& text, double from, double to) {
    char* end = nullptr;
    const double number = std::strtod(text.c_str(), &end);
    return !text.empty() && *end == 0 && number >= from && number <= to;
}

bool IsOneOf(std::string_view text, std::initializer_list<std::string_view> words) { return std::ranges::find(words, text) != words.end(); }

// ---------------------------------------------------------------- cloud documents

namespace {

// One SQLite file: documents(collection, id, body). Operators edit it with any SQLite tool.
class LocalCloud : public CloudDocuments {
public:
    ~LocalCloud() override { sqlite3_close(_db); }

    Task<CloudReply> Read(std::string collection, std::string id, Life& life) override {
        co_await NextFrame(life);
        CloudReply reply;
        if (!IsReachable()) reply.error = "the cloud does not answer";
        else reply = Find(collection, id);
        if (reply.status == ReadStatus::Absent && collection == "recommend_system_kv") co_return Recommend(id);
        co_return reply;
    }

    Task<bool> WriteAll(std::vector<CloudDocument> documents, Life& life) override {
        // At once: what is sent while the game closes arrives as well.
        const bool done = Do("BEGIN") && std::ranges::all_of(documents, [this](const CloudDocument& one) {
            return MayWrite(one.collection, one.id) && Run("INSERT OR REPLACE INTO documents (collection, id, body) VALUES (?, ?, ?)",
                                                           one.collection, one.id, WriteJson(one.document));
        }) && Do("COMMIT");
        if (!done) Do("ROLLBACK");
        co_await NextFrame(life);
        co_return done;
    }

    Task<bool> Delete(std::string collection, std::string id, Life& life) override {
        const bool done = MayWrite(collection, id) && Run("DELETE FROM documents WHERE collection = ? AND id = ?", collection, id);
        co_await NextFrame(life);
        co_return done;
    }

private:
    CloudReply Find(const std::string& collection, const std::string& id) {
        CloudReply reply;
        if (Statement read(Open(), "SELECT body FROM documents WHERE collection = ? AND id = ?"); !read.Bind(collection, id))
            reply.error = Problem();
        else if (const int row = read.Step(); row == SQLITE_DONE) reply.status = ReadStatus::Absent;
        else if (row != SQLITE_ROW) reply.error = Problem();
        else if (ParseJson(read.Column(0), reply.document, &reply.error)) reply.status = ReadStatus::Found;
        return reply;
    }

    // Nobody here studies the players. Who has no document of his own gets the next combo of a list each week, from the eighth day on.
    CloudReply Recommend(const std::string& player) {
        const int64_t today = Game::Current().GetDevice().UtcNow().UnixSeconds() / 86400;
        const CloudReply known = Find("recommendations", player);
        if (known.status == ReadStatus::Absent)
            Run("INSERT INTO documents (collection, id, body) VALUES (?, ?, ?)", std::string("recommendations"), player,
                WriteJson(Value::Map{{"first_day", today}}));
        const int64_t weeks = known.status == ReadStatus::Found ? (today - known.document["first_day"].AsInt()) / 7 : 0;
        const CloudReply list = Find("recommendations", "weeks");
        const auto& packages = list.document["packages"].AsList();
        CloudReply reply;
        reply.status = weeks < 1 || packages.empty() ? ReadStatus::Absent : ReadStatus::Found;
        if (reply.status == ReadStatus::Found)
            reply.document = Value::Map{{"_id", player}, {"recommend_package", packages[static_cast<size_t>(weeks - 1) % packages.size()]}};
        return reply;
    }

    class Statement {
    public:
        Statement(sqlite3* db, const char* sql) {
            if (db) sqlite3_prepare_v2(db, sql, -1, &_statement, nullptr);
        }
        ~Statement() { sqlite3_finalize(_statement); }
        template <class... T>
        bool Bind(const T&... texts) {
            int i = 0;
            return _statement &&
                   ((sqlite3_bind_text(_statement, ++i, texts.data(), static_cast<int>(texts.size()), SQLITE_TRANSIENT) == SQLITE_OK) &&
                       ...);
        }
        int Step() { return sqlite3_step(_statement); }
        std::string_view Column(int i) {
            return {reinterpret_cast<const char*>(sqlite3_column_text(_statement, i)),
                static_cast<size_t>(sqlite3_column_bytes(_statement, i))};
        }

    private:
        sqlite3_stmt* _statement = nullptr;
    };

    sqlite3* Open() {
        if (_db) return _db;
        std::error_code error;
        fs::create_directories(Folder(), error);
        if (sqlite3_open((Folder() / "cloud.sqlite").c_str(), &_db) != SQLITE_OK) {
            LogError("the local cloud cannot be opened: {}", Problem());
            sqlite3_close(_db);
            return _db = nullptr;
        }
        sqlite3_busy_timeout(_db, 100);  // another game is quicker; a tool that was left open keeps nobody waiting
        sqlite3_exec(_db, "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL", nullptr, nullptr,
            nullptr);  // whole whenever the power fails, and no frame waits for the disk
        for (const char* table : {"documents", "laid_out"})
            sqlite3_exec(_db,
                fmt::format("CREATE TABLE IF NOT EXISTS {} (collection TEXT, id TEXT, body TEXT, PRIMARY KEY (collection, id))", table)
                    .c_str(),
                nullptr, nullptr, nullptr);
        LayOut();
        return _db;
    }
    // What no operator has written yet comes with the game: assets/cloud/<collection>/<id>.json. What still stands as an older game
    // has laid it out follows the newer one. As a rule there is nothing to write.
    void LayOut() {
        const fs::path collections = Game::Current().GetOptions().assets / "cloud";
        const auto find = [this](const char* sql, const std::string& collection, const std::string& id) {
            Statement read(_db, sql);
            return read.Bind(collection, id) && read.Step() == SQLITE_ROW ? std::optional<std::string>(read.Column(0)) : std::nullopt;
        };
        std::error_code error;
        for (const auto& entry : fs::recursive_directory_iterator(collections, error)) {
            if (entry.path().extension() != ".json") continue;
            std::ifstream in(entry.path());
            const std::string body((std::istreambuf_iterator<char>(in)), {});
            const std::string collection = entry.path().parent_path().filename().string(), id = entry.path().stem().string();
            const auto there = find("SELECT body FROM documents WHERE collection = ? AND id = ?", collection, id),
                       laidOut = find("SELECT body FROM laid_out WHERE collection = ? AND id = ?", collection, id);
            const bool isOurs = !there || there == laidOut;
            if (isOurs && there != body &&
                !Run("INSERT OR REPLACE INTO documents (collection, id, body) VALUES (?, ?, ?)", collection, id, body))
                return;  // at the next start
            if (laidOut != body && !Run("INSERT OR REPLACE INTO laid_out (collection, id, body) VALUES (?, ?, ?)", collection, id, body))
                return;
        }
    }
    std::string Problem() const { return _db ? sqlite3_errmsg(_db) : "the local cloud cannot be opened"; }

    // A player's documents are his alone.
    static bool MayWrite(const std::string& collection, const std::string& id) {
        if (!IsReachable()) return false;
        const Account* account = Outside::Get().signIn->Current();
        if (!collection.starts_with("player_") || (account && account->playerId == id)) return true;
        LogError("the local cloud refuses to change {} of another player", collection);
        return false;
    }

    bool Do(const char* sql) { return sqlite3_exec(Open(), sql, nullptr, nullptr, nullptr) == SQLITE_OK; }

    template <class... T>
    bool Run(const char* sql, const T&... texts) {
        Statement statement(Open(), sql);
        if (statement.Bind(texts...) && statement.Step() == SQLITE_DONE) return true;
        LogError("the local cloud: {}", Problem());
        return false;
    }

    sqlite3* _db = nullptr;
};

// ---------------------------------------------------------------- accounts

// Accounts in accounts.json; who is signed in on this device stands beside the save folder, with the device's random id.
class LocalSignIn : public SignIn {
public:
    const Account* Current() override {
        Load();
        const std::string id = _device["current"].AsText();
        for (const Account& a : _accounts)
            if (a.playerId == id) return &a;
        return nullptr;
    }

    std::string SignedInAs(const std::string& guest) {
        Load();
        const auto account = _signedInAs.find(guest);
        return account == _signedInAs.end() ? std::string() : account->second;
    }

    std::string DeviceId() override {
        LoadDevice();
        return _device["id"].AsText();
    }
    std::string DeviceModel() override {
        utsname name{};
        return uname(&name) == 0 ? std::string(name.sysname) + " " + name.machine : "computer";
    }

    Task<SignInReply> SignInAsGuest(Life& life) override {
        co_await NextFrame(life);
        if (const Account* account = Current()) co_return SignInReply{0, {}, *account};
        if (!IsReachable()) co_return Unreachable();
        const Change change(*this);
        _accounts.push_back({RandomId(28), {}, {}, {}});
        co_return Enter(_accounts.back());
    }

    Task<std::pair<SignInReply, Identity>> Identify(Provider provider, Life& life) override {
        const auto answer = co_await LocalCard::Ask(provider == Provider::apple ? "Apple" : "Google", Told("local_sign_in"),
            Told("local_sign_in_yes"), Told("local_cancel"), 0, true, life);
        SignInReply reply;
        if (!answer.yes || answer.typed.find('@') == std::string::npos) reply.error = 58;  // cancelled
        co_return std::pair(reply, Identity{provider, std::string(EnumName(provider)) + ":" + answer.typed, answer.typed,
                                       answer.typed.substr(0, answer.typed.find('@'))});
    }

    Task<SignInReply> SignInWith(Identity identity, Life& life) override {
        co_await NextFrame(life);
        if (!IsReachable()) co_return Unreachable();
        const Change change(*this);
        Account* account = Owner(identity);
        if (!account) {
            _accounts.push_back({RandomId(28), {}, {}, {}});
            account = &_accounts.back();
            Attach(*account, identity);
        }
        co_return Enter(*account);
    }

    Task<SignInReply> Bind(Identity identity, Life& life) override {
        co_await NextFrame(life);
        if (!IsReachable()) co_return Unreachable();
        const Change change(*this);
        auto* account = const_cast<Account*>(Current());
        if (!account) co_return SignInReply{24, "nobody is signed in", {}};
        if (const Account* owner = Owner(identity))
            co_return SignInReply{owner == account ? 15 : 10, "the identity belongs to an account already", *owner};
        Attach(*account, identity);
        Save();
        co_return SignInReply{0, {}, *account};
    }

    Task<SignInReply> Unbind(Provider provider, Life& life) override {
        co_await NextFrame(life);
        const Change change(*this);
        auto* account = const_cast<Account*>(Current());
        if (!account || !std::erase(account->providers, provider)) co_return SignInReply{16, "the account is not bound to it", {}};
        std::erase_if(_identities, [&](const auto& i) { return i.second == account->playerId && i.first.starts_with(EnumName(provider)); });
        Save();
        co_return SignInReply{0, {}, *account};
    }

    Task<SignInReply> SendVerificationEmail(Life& life) override {
        co_await NextFrame(life);
        co_return IsReachable() ? SignInReply{} : Unreachable();
    }

    void SignOut() override {
        const Change change(*this);
        _device.Set("current", "");
        Save();
    }

private:
    // As long as they are changed; first they are read anew.
    struct Change {
        explicit Change(LocalSignIn& accounts) {
            accounts._frame = -1;
            accounts._written = {};
            accounts.Load();
        }
        const FolderLock lock;
    };

    static SignInReply Unreachable() { return {19, "the accounts cannot be reached", {}}; }
    static fs::path DeviceFile() { return fs::path(Game::Current().GetOptions().saves) += ".device"; }
    static Value ReadFile(const fs::path& file) {
        Value value;
        ReadSafeFile(file, value);
        return value;
    }

    void LoadDevice() {
        if (!_device.IsNull()) return;
        _device = ReadFile(DeviceFile());
        if (!_device["id"].AsText().empty()) return;
        _device.Set("id", RandomId(16));
        WriteSafeFile(DeviceFile(), _device);
    }

    // Two devices may share the accounts: each frame looks at them anew.
    void Load() {
        LoadDevice();
        if (std::exchange(_frame, Game::Current().FrameNumber()) == Game::Current().FrameNumber()) return;
        std::error_code error;
        const auto written = fs::last_write_time(Folder() / "accounts.json", error);
        if (written == _written) return;
        _written = written;
        const Value all = ReadFile(Folder() / "accounts.json");
        _accounts.clear();
        _identities.clear();
        _signedInAs.clear();
        for (const auto& [id, a] : all["accounts"].AsMap()) {
            Account account{id, {}, a["email"].AsText(), a["name"].AsText()};
            if (const std::string& since = a["signed_in_as"].AsText(); !since.empty()) _signedInAs[id] = since;
            for (const Value& p : a["providers"].AsList())
                if (const auto provider = EnumValue<Provider>(p.AsText())) account.providers.push_back(*provider);
            _accounts.push_back(std::move(account));
        }
        for (const auto& [token, id] : all["identities"].AsMap()) _identities[token] = id.AsText();
    }
    void Save() {
        Value accounts = Value::Map(), identities = Value::Map();
        for (const Account& a : _accounts) {
            Value providers = Value::List();
            for (const Provider p : a.providers) providers.Add(EnumName(p));
            Value account = Value::Map{{"providers", providers}, {"email", a.email}, {"name", a.name}};
            if (const auto since = _signedInAs.find(a.playerId); since != _signedInAs.end()) account.Set("signed_in_as", since->second);
            accounts.Set(a.playerId, std::move(account));
        }
        for (const auto& [token, id] : _identities) identities.Set(token, id);
        WriteSafeFile(Folder() / "accounts.json", Value::Map{{"accounts", accounts}, {"identities", identities}});
        std::error_code error;
        _written = fs::last_write_time(Folder() / "accounts.json", error);
        WriteSafeFile(DeviceFile(), _device);
    }
    Account* Owner(const Identity& identity) {
        Load();
        const auto it = _identities.find(identity.token);
        for (Account& a : _accounts)
            if (it != _identities.end() && a.playerId == it->second) return &a;
        return nullptr;
    }
    void Attach(Account& account, const Identity& identity) {
        account.providers.push_back(identity.provider);
        if (account.email.empty()) account.email = identity.email, account.name = identity.name;
        _identities[identity.token] = account.playerId;
    }
    // What the guest has paid who was here before belongs to the account: nobody can be him again.
    SignInReply Enter(const Account& account) {
        const Account* before = Current();
        if (before && !before->IsBound() && before != &account) {
            for (auto& [guest, since] : _signedInAs)
                if (since == before->playerId) since = account.playerId;
            _signedInAs[before->playerId] = account.playerId;
        }
        _device.Set("current", account.playerId);
        SignInReply reply{0, {}, account};
        Save();
        return reply;
    }

    std::vector<Account> _accounts;
    int64_t _frame = -1;
    std::map<std::string, std::string> _identities;  // a provider's identity -> the player's id
    std::map<std::string, std::string> _signedInAs;  // a guest's id -> that of the account in which he has gone on
    Value _device;
    fs::file_time_type _written{};
};

// ---------------------------------------------------------------- the rest

// remote_config.txt, "key = value" a line.
class LocalConfig : public RemoteConfig {
public:
    Task<bool> Fetch(Life& life) override {
        co_await NextFrame(life);
        if (!IsReachable()) co_return false;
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

// events.log, a line of JSON for each event, there as soon as it happens. Before it stands what has changed of the player's
// properties. A hero who fights for months would fill the disk with it: when it is full a new one begins, with all properties, and
// only the last full one stays.
class LocalEvents : public EventLog {
public:
    static constexpr uintmax_t kFull = 4 << 20;
    void Log(std::string_view event, const Parameters& parameters) override { Note("event", event, parameters); }
    void SetUserProperty(std::string_view name, const Value& value) override {
        if (const Value* known = _player.Find(name); known && *known == value) return;
        _player.Set(name, value);
        _changed.Set(name, value);
    }
    void Note(std::string_view kind, std::string_view event, const Parameters& parameters) {
        if (IsNewFile()) _changed = _player;
        // Who has no account yet is known by his device.
        SignIn& accounts = *Outside::Get().signIn;
        const Account* account = accounts.Current();
        Value line;
        line.Set("time", Format("{0:yyyy-MM-ddTHH:mm:ss}", {Game::Current().GetDevice().UtcNow()}));
        line.Set("player", account ? account->playerId : accounts.DeviceId());
        std::string lines;
        if (!_changed.IsNull()) {
            Value properties = line;
            properties.Set("user_properties", std::exchange(_changed, {}));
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
    bool IsNewFile() {
        const fs::path file = Folder() / "events.log";
        std::error_code error;
        if (_out.is_open() && _size < kFull) return false;
        if (!_out.is_open()) fs::create_directories(Folder(), error);
        _out.close();
        _size = fs::exists(file, error) ? fs::file_size(file, error) : 0;
        if (_size >= kFull) {
            fs::rename(file, fs::path(file) += ".old", error);
            _size = 0;
        }
        _out.open(file, std::ios::app);
        return true;
    }
    std::ofstream _out;
    uintmax_t _size = 0;
    Value _player, _changed;
};

// Writes into the same log, marked as what it is.
class LocalAttribution : public Attribution {
public:
    void Start(Settings, AttributionListener* listener) override {
        if (listener) listener->onConversionDataSuccess("nobody was brought here by an advertisement");
    }
    std::string DeviceId() override { return Outside::Get().signIn->DeviceId(); }
    void WriteLog(std::string_view text) override { engine::LogInfo("[ATTRIBUTION] {}", text); }
    void Log(std::string_view event, const EventLog::Parameters& values) override {
        if (auto* events = dynamic_cast<LocalEvents*>(Outside::Get().events.get())) events->Note("attribution", event, values);
    }
};

// So does this.
class LocalNetwork : public SocialNetwork {
public:
    bool IsInitialized() override { return _isInitialized; }
    Task<bool> Initialize(Life& life) override {
        co_await NextFrame(life);
        co_return _isInitialized = IsReachable();
    }
    void ActivateApp(bool, bool) override {
        if (auto* events = dynamic_cast<LocalEvents*>(Outside::Get().events.get())) events->Note("social", "activate_app", {});
    }

private:
    bool _isInitialized = false;
};

class LocalReview : public ReviewPrompt {
public:
    Task<bool> Ask(Life& life) override {
        const auto answer = co_await LocalCard::Ask(
            Told("local_review"), Told("local_review_text"), Told("local_review_yes"), Told("local_later"), 0, false, life);
        Outside::Get().events->Log("local_review", {{"answer", answer.yes ? "yes" : "later"}});
        co_return answer.yes;
    }
};

// The time server in the same process: the machine's clock, and how far time_server.txt says it is off.
HttpReply TellTime(const HttpRequest& request) {
    if (!IsReachable()) return {0, {}, "no network"};
    const auto settings = ReadSettings("time_server.txt");
    const auto ahead = settings.find("ahead");
    const double seconds = ahead == settings.end() ? 0 : std::strtod(ahead->second.c_str(), nullptr);
    Value reply;
    reply.Set("code", 1);
    reply.Set("7", (Game::Current().GetDevice().UtcNow() + Duration::FromSeconds(seconds)).UnixMilliseconds());
    return {200, WriteJson(reply), {}};
}

}  // namespace

std::string SignedInAs(const std::string& guest) {
    auto* accounts = dynamic_cast<LocalSignIn*>(Outside::Get().signIn.get());
    return accounts ? accounts->SignedInAs(guest) : std::string();
}

Outside::Outside()
    : cloud(std::make_unique<LocalCloud>()),
      signIn(std::make_unique<LocalSignIn>()),
      config(std::make_unique<LocalConfig>()),
      events(std::make_unique<LocalEvents>()),
      attribution(std::make_unique<LocalAttribution>()),
      social(std::make_unique<LocalNetwork>()),
      ads(std::make_unique<LocalAds>(&IsReachable)),
      store(std::make_unique<LocalStore>()),
      review(std::make_unique<LocalReview>()),
      http(std::make_unique<Http>()) {
    constexpr double kCentury = 100 * 365.0 * 86'400;
    SetWords("time_server.txt", [=](const std::string& key, const std::string& value) {
        return key != "ahead" ? key : IsNumber(value, -kCentury, kCentury) ? "" : value;
    });
    SetWords("store.txt", [=](const std::string& key, const std::string& value) {
        if (key == "after") return IsNumber(value, 0, kCentury) ? "" : value;
        return key != "answer" ? key : IsOneOf(value, {"refused", "twice"}) ? "" : value;
    });
    http->Answer("time.lampfolk.local", TellTime);
    http->Answer("gifts.lampfolk.local", AnswerGiftCode);
    http->Answer("probe.lampfolk.local", [](const HttpRequest&) {
        return IsReachable() ? HttpReply{204, {}, {}} : HttpReply{0, {}, "no network"};
    });
    Game::Current().GetTemplates().Register<LocalCard, LocalAd>();
}

Outside::~Outside() = default;

}  // namespace outside

#include <sys/utsname.h>

#include <map>
#include <optional>
#include <tuple>

#include "engine/log.h"
#include "outside/local_card.h"
#include "outside/local_services.h"
#include "outside/local_settings.h"

namespace outside {

namespace fs = std::filesystem;
using namespace engine;

static std::string RandomId(size_t length) {
    return MakeUnguessableText(length, "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789");
}

namespace {

// Accounts in accounts.json; who is signed in on this device stands beside the save folder, with the device's random id.
class LocalSignIn : public SignIn {
public:
    // The next game may begin before this object is destroyed, and needs the same device's id.
    LocalSignIn() {
        Game::Current().AtQuit([this] { _deviceIdLock.reset(); });
    }

    const Account* Current() override {
        _cachedFile.Renew([this] { Load(); });
        const std::string id = _device["current"].AsText();
        for (const Account& a : _accounts)
            if (a.playerId == id) return &a;
        return nullptr;
    }

    std::string FindAccountOfGuest(const std::string& guest) {
        _cachedFile.Renew([this] { Load(); });
        const auto account = _signedInAs.find(guest);
        return account == _signedInAs.end() ? std::string() : account->second;
    }

    bool AreFilesWritten() const { return _areFilesWritten; }

    std::string DeviceId() override {
        if (!_cachedFile.Renew([this] { Load(); })) Load();
        return _device["id"].AsText();
    }
    std::string DeviceModel() override {
        utsname name{};
        return uname(&name) == 0 ? std::string(name.sysname) + " " + name.machine : "computer";
    }

    Task<SignInReply> SignInAsGuest(Life& life) override {
        co_await NextFrame(life);
        if (const Account* account = Current()) co_return SignInReply{0, {}, *account};
        if (!AreLocalServicesReachable()) co_return UnreachableReply();
        const Change change(*this);
        if (!change.areAccountsLoaded) co_return UnreachableReply();
        // The accounts may have been unreadable at the first check above. Now that they are read, somebody may be signed in.
        if (const Account* account = Current()) co_return SignInReply{0, {}, *account};
        _accounts.push_back({RandomId(28), {}, {}, {}});
        co_return SignInTo(_accounts.back());
    }

    Task<std::pair<SignInReply, Identity>> Identify(Provider provider, Life& life) override {
        LocalCard::Answer answer;
        const auto isAddress = [&answer] { return answer.typed.find('@') != std::string::npos; };
        for (const char* text = "local_sign_in"; text; text = answer.yes && !isAddress() ? "local_sign_in_again" : nullptr)
            answer = co_await LocalCard::Ask(provider == Provider::apple ? "Apple" : "Google", LocalizedText(text),
                LocalizedText("local_sign_in_yes"), LocalizedText("local_cancel"), 0, true, life, answer.typed);
        SignInReply reply;
        if (!answer.yes) reply.error = 58;  // cancelled
        co_return std::pair(reply, Identity{provider, std::string(EnumName(provider)) + ":" + answer.typed, answer.typed,
                                       answer.typed.substr(0, answer.typed.find('@'))});
    }

    Task<SignInReply> SignInWith(Identity identity, Life& life) override {
        co_await NextFrame(life);
        if (!AreLocalServicesReachable()) co_return UnreachableReply();
        const Change change(*this);
        if (!change.areAccountsLoaded) co_return UnreachableReply();
        const Snapshot before = TakeSnapshot();
        Account* account = Owner(identity);
        if (!account) {
            _accounts.push_back({RandomId(28), {}, {}, {}});
            account = &_accounts.back();
            Attach(*account, identity);
        }
        const SignInReply reply = SignInTo(*account);
        co_return KeepChangeIfWritten(before) ? reply : UnreachableReply();
    }

    Task<SignInReply> Bind(Identity identity, Life& life) override {
        co_await NextFrame(life);
        if (!AreLocalServicesReachable()) co_return UnreachableReply();
        const Change change(*this);
        if (!change.areAccountsLoaded) co_return UnreachableReply();
        auto* account = const_cast<Account*>(Current());
        if (!account) co_return SignInReply{24, "nobody is signed in", {}};
        if (const Account* owner = Owner(identity))
            co_return SignInReply{owner == account ? 15 : 10, "the identity belongs to an account already", *owner};
        const Snapshot before = TakeSnapshot();
        Attach(*account, identity);
        Save();
        co_return KeepChangeIfWritten(before) ? SignInReply{0, {}, *Current()} : UnreachableReply();
    }

    Task<SignInReply> Unbind(Provider provider, Life& life) override {
        co_await NextFrame(life);
        const Change change(*this);
        if (!change.areAccountsLoaded) co_return UnreachableReply();
        const Snapshot before = TakeSnapshot();
        auto* account = const_cast<Account*>(Current());
        if (!account || !std::erase(account->providers, provider)) co_return SignInReply{16, "the account is not bound to it", {}};
        std::erase_if(_identities, [&](const auto& i) { return i.second == account->playerId && i.first.starts_with(EnumName(provider)); });
        Save();
        co_return KeepChangeIfWritten(before) ? SignInReply{0, {}, *Current()} : UnreachableReply();
    }

    Task<SignInReply> SendVerificationEmail(Life& life) override {
        co_await NextFrame(life);
        co_return AreLocalServicesReachable() ? SignInReply{} : UnreachableReply();
    }

    void SignOut() override {
        const Change change(*this);
        if (!change.areAccountsLoaded) throw std::runtime_error("it cannot be read now who is signed in");
        _device.Set("current", "");
        Save();
    }

private:
    // Held while the accounts are changed: locks the folder against other games and reads the accounts anew. If `areAccountsLoaded` is false, they
    // could not be read and must not be written.
    struct Change {
        explicit Change(LocalSignIn& accounts) {
            accounts._accountsLoadedInFrame = -1;
            accounts._lastWriteTime = {};
            try {
                accounts.Load();
            } catch (const Unreadable& e) {
                LogError("{}", e.what());
                areAccountsLoaded = false;
            }
        }
        const FolderLock lock;
        bool areAccountsLoaded = true;
    };

    // The state before a change. KeepChangeIfWritten restores it if the change could not be written, because the next start would not know the change.
    // Only a guest's sign-in is kept all the same, and written later (RetryFailedWrite).
    using Snapshot = std::tuple<std::vector<Account>, std::map<std::string, std::string>, std::map<std::string, std::string>, Value, bool>;
    Snapshot TakeSnapshot() const { return {_accounts, _identities, _signedInAs, _device, _areFilesWritten}; }
    // Returns whether the change was written. If not, restores the state `before`.
    bool KeepChangeIfWritten(const Snapshot& before) {
        if (_areFilesWritten) return true;
        std::tie(_accounts, _identities, _signedInAs, _device, _areFilesWritten) = before;
        if (_areFilesWritten)
            _accountsLoadedInFrame = -1, _lastWriteTime = {};  // one of the two files may have been written: the accounts are read again
        return false;
    }

    static SignInReply UnreachableReply() { return {19, "the accounts cannot be reached", {}}; }
    static fs::path DeviceFile() { return fs::path(Game::Current().GetOptions().saves) += ".device"; }
    static Value ReadFile(const fs::path& file) {
        Value value;
        ReadFileWithBackup(file, value);
        return value;
    }

    // Reads the device's id and who is signed in on the device, once. A new device gets an id. So does a copy of another game's files if that game
    // is open: with one id for both, the cloud would take them for one device and mix their saves.
    void LoadDeviceFile() {
        if (!_device.IsNull()) return;
        _device = ReadFile(DeviceFile());
        if (!_device["id"].AsText().empty() && LockDeviceId()) return;
        _device.Set("id", RandomId(16));
        LockDeviceId();
        _areFilesWritten = WriteFileWithBackup(DeviceFile(), _device);
    }
    // Locks the device's id until the game ends. False when another game has locked it.
    bool LockDeviceId() {
        return !_deviceIdLock.emplace(fs::path("devices") / fs::path(_device["id"].AsText()).filename(), false).isHeldByAnother;
    }
    // Writes again, at most every three seconds, what could not be written. A guest who signed in while the disk was full has to be known
    // at the next start: what he pays belongs to him.
    void RetryFailedWrite() {
        if (_areFilesWritten || Game::Current().UnscaledNow() < _triedAt + 3) return;
        _triedAt = Game::Current().UnscaledNow();
        const Change change(*this);
        if (!change.areAccountsLoaded) return;
        Save();
    }

    // Reads the accounts if another game has changed them since. Looks once a frame.
    void Load() {
        LoadDeviceFile();
        RetryFailedWrite();
        if (_accountsLoadedInFrame == Game::Current().FrameNumber()) return;
        std::error_code error;
        const auto written = fs::last_write_time(Folder() / "accounts.json", error);
        if (written != _lastWriteTime) Read(written);
        _accountsLoadedInFrame = Game::Current().FrameNumber();
    }
    void Read(fs::file_time_type written) {
        const Value all = ReadFile(Folder() / "accounts.json");
        _lastWriteTime = written;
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
        const std::string& current = _device["current"].AsText();
        if (!_areFilesWritten && !current.empty() && std::ranges::find(_accounts, current, &Account::playerId) == _accounts.end())
            _accounts.push_back({current, {}, {}, {}});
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
        _areFilesWritten = WriteFileWithBackup(Folder() / "accounts.json", Value::Map{{"accounts", accounts}, {"identities", identities}});
        std::error_code error;
        _lastWriteTime = fs::last_write_time(Folder() / "accounts.json", error);
        _areFilesWritten = WriteFileWithBackup(DeviceFile(), _device) && _areFilesWritten;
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
    // Signs in to this account. What a guest who was signed in before has paid goes over to it: nobody can sign in as that guest again.
    SignInReply SignInTo(const Account& account) {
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
    CachedFile _cachedFile;
    int64_t _accountsLoadedInFrame = -1;  // number of the frame in which Load() last looked at the file; -1: it has to look again
    std::map<std::string, std::string> _identities;  // a provider's identity -> the player's id
    std::map<std::string, std::string> _signedInAs;  // a guest's id -> that of the account in which he has gone on
    Value _device;
    std::optional<FolderLock> _deviceIdLock;
    fs::file_time_type _lastWriteTime{};
    bool _areFilesWritten = true;  // false after a failed write, until RetryFailedWrite succeeds
    double _triedAt = 0;           // when RetryFailedWrite last tried to write, in real seconds
};

}  // namespace

std::unique_ptr<SignIn> MakeLocalAccounts() { return std::make_unique<LocalSignIn>(); }

std::string FindAccountOfGuest(const std::string& guest) {
    auto* accounts = dynamic_cast<LocalSignIn*>(Outside::Get().signIn.get());
    return accounts ? accounts->FindAccountOfGuest(guest) : std::string();
}

bool IsSignInSaved() {
    auto* accounts = dynamic_cast<LocalSignIn*>(Outside::Get().signIn.get());
    return !accounts || accounts->AreFilesWritten();
}

}  // namespace outside

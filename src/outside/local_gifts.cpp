#include "outside/local_gifts.h"

#include <openssl/evp.h>
#include <sqlite3.h>

#include <algorithm>
#include <chrono>
#include <map>
#include <sstream>

#include <fmt/format.h>

#include "engine/game.h"
#include "engine/log.h"
#include "outside/local_settings.h"

namespace outside {

using namespace engine;

namespace {

// The version and the game that a request has to name, as a real server would check them.
constexpr const char *kApiVersion = "1", *kGameId = "1";
enum Refusal {
    Fail = 1,
    ServerError = 2,
    NotImplemented = 3,
    ApiVersion = 20,  // the request names another version
    Hash = 22,        // the hash does not fit the request
    WrongGame = 40,
    NotFound = 50,
    AlreadyUsed = 51,
    Expired = 52,
    OtherFromSameGroup = 53,  // the player has already claimed another code of this group
    MissingAuthToken = 60
};

struct GiftCode {
    std::string reward, group;
    DateTime until{DateTime::kLast};
    int uses = 0;  // how often all players together may use the code; 0: without limit
};

std::string NormalizedCode(std::string text) {
    const size_t from = text.find_first_not_of(" \t\r\n"), to = text.find_last_not_of(" \t\r\n");
    text = from == text.npos ? "" : text.substr(from, to - from + 1);
    for (char& c : text)
        if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
    return text;
}

// Reads a file of gift codes, with lines such as:
// winter = {"items": [{"type": 0, "id": 1, "number": 100}]} until 2027-03-01 uses 500 group season
void ReadCodes(const std::filesystem::path& file, std::map<std::string, GiftCode>& codes) {
    ReadLines(file, [&codes](const std::string& key, const std::string& value) -> std::string {
        const size_t end = value.rfind('}');
        Value reward;
        if (end == value.npos || !ParseJson(value.substr(0, end + 1), reward) || !reward.IsMap()) return value;
        GiftCode code{.reward = value.substr(0, end + 1)};
        if (const std::string unknown = CheckLine("gift_codes.txt", key, code.reward); !unknown.empty()) return unknown;
        std::istringstream rest(value.substr(end + 1));
        for (std::string word; rest >> word;) {
            std::string what;
            rest >> what;
            if (word == "until") {  // the last day on which the code is valid
                int year = 0, length = 0;
                unsigned month = 0, day = 0;
                const bool isDate = std::sscanf(what.c_str(), "%4d-%2u-%2u%n", &year, &month, &day, &length) == 3 &&
                                    static_cast<size_t>(length) == what.size();
                const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)};
                if (!isDate || !date.ok()) return word + " " + what;
                code.until = DateTime::FromUnixSeconds((std::chrono::sys_days(date).time_since_epoch().count() + 1) * int64_t{86400});
            } else if (word == "uses" && IsNumber(what, 1, 1e9)) {
                code.uses = static_cast<int>(std::strtod(what.c_str(), nullptr));
            } else if (word == "group" && !what.empty()) {
                code.group = what;
            } else {
                return word + " " + what;
            }
        }
        codes[NormalizedCode(key)] = code;
        return {};
    });
}

std::string Sha256(const std::string& text) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    EVP_Digest(text.data(), text.size(), digest, &size, EVP_sha256(), nullptr);
    std::string hex;
    for (unsigned int i = 0; i < size; ++i) hex += fmt::format("{:02x}", digest[i]);
    return hex;
}

// Keeps which player has used which gift code. A claim is one transaction: two games at the same moment get one gift.
class GiftClaims {
public:
    GiftClaims() {
        std::error_code error;
        std::filesystem::create_directories(Folder(), error);
        if (sqlite3_open((Folder() / "cloud.sqlite").c_str(), &_db) != SQLITE_OK) return;
        sqlite3_busy_timeout(_db, 1000);
        _isOpen = Run("CREATE TABLE IF NOT EXISTS gift_claims (code TEXT, player TEXT, family TEXT, PRIMARY KEY (code, player))") &&
                  Run("BEGIN IMMEDIATE") && Run("CREATE TABLE IF NOT EXISTS gift_answers (request TEXT PRIMARY KEY, pays TEXT)");
    }
    ~GiftClaims() {
        if (_isOpen) Run("ROLLBACK");
        sqlite3_close(_db);
    }
    bool IsOpen() const { return _isOpen; }
    int Count(const char* sql, std::initializer_list<std::string> texts) { return std::atoi(Find(sql, texts).c_str()); }
    // The gift that this request got when it was sent before; empty if it is new.
    std::string FindAnswer(const std::string& request) { return Find("SELECT pays FROM gift_answers WHERE request = ?", {request}); }
    bool Add(const std::string& code, const std::string& player, const std::string& family, const std::string& request,
        const std::string& reward) {
        const bool isKept = Run("INSERT INTO gift_claims VALUES (?, ?, ?)", {code, player, family}) &&
                            Run("INSERT INTO gift_answers VALUES (?, ?)", {request, reward}) && Run("COMMIT");
        if (isKept) _isOpen = false;
        return isKept;
    }

private:
    std::string Find(const char* sql, std::initializer_list<std::string> texts) {
        std::string found;
        Run(sql, texts, &found);
        return found;
    }
    bool Run(const char* sql, std::initializer_list<std::string> texts = {}, std::string* found = nullptr) {
        sqlite3_stmt* statement = nullptr;
        bool isDone = sqlite3_prepare_v2(_db, sql, -1, &statement, nullptr) == SQLITE_OK;
        int place = 0;
        for (const std::string& text : texts)
            isDone =
                isDone && sqlite3_bind_text(statement, ++place, text.data(), static_cast<int>(text.size()), SQLITE_TRANSIENT) == SQLITE_OK;
        const int step = isDone ? sqlite3_step(statement) : SQLITE_ERROR;
        if (step == SQLITE_ROW && found)
            if (const auto* text = sqlite3_column_text(statement, 0)) *found = reinterpret_cast<const char*>(text);
        sqlite3_finalize(statement);
        if (step != SQLITE_ROW && step != SQLITE_DONE) LogError("the gift codes' book: {}", sqlite3_errmsg(_db));
        return step == SQLITE_ROW || step == SQLITE_DONE;
    }
    sqlite3* _db = nullptr;
    bool _isOpen = false;
};

// Answers a request: puts the gift into `reward` and returns 0, or returns a Refusal.
int CheckOrClaim(const HttpRequest& request, std::string& reward) {
    const auto find = [](const auto& list, std::string_view name) {
        const auto found = std::ranges::find(list, name, [](const auto& entry) { return std::string_view(entry.first); });
        return found == list.end() ? std::string() : found->second;
    };
    const bool isClaim = request.url.ends_with("/giftcode/claim");
    if (!isClaim && !request.url.ends_with("/giftcode/check")) return NotImplemented;
    if (find(request.headers, "api_version") != kApiVersion) return ApiVersion;
    const std::string provider = find(request.form, "auth_provider"), player = find(request.form, "auth_token"),
                      code = NormalizedCode(find(request.form, "code")), game = find(request.form, "game_id");
    const Settings settings = ReadSettings("gift_server.txt");
    const auto secret = settings.find("apiSecretKey");
    const std::string hash = find(request.form, "hash");
    if (hash !=
        Sha256(provider + player + code + game + find(request.form, "create_time") + (secret == settings.end() ? "" : secret->second)))
        return Hash;
    if (game != kGameId) return WrongGame;
    if (player.empty()) return MissingAuthToken;
    GiftClaims claims;
    if (!claims.IsOpen()) return ServerError;
    if (isClaim && !(reward = claims.FindAnswer(hash)).empty()) return 0;

    std::map<std::string, GiftCode> codes;
    ReadCodes(engine::Game::Current().GetOptions().assets / "cloud" / "gift_codes.txt", codes);
    ReadCodes(Folder() / "gift_codes.txt", codes);
    const auto found = codes.find(code);
    if (found == codes.end()) return NotFound;
    const GiftCode& gift = found->second;
    if (engine::Game::Current().GetDevice().UtcNow() >= gift.until) return Expired;
    if (claims.Count("SELECT count(*) FROM gift_claims WHERE code = ? AND player = ?", {code, player}) > 0) return AlreadyUsed;
    if (gift.uses > 0 && claims.Count("SELECT count(*) FROM gift_claims WHERE code = ?", {code}) >= gift.uses) return AlreadyUsed;
    if (!gift.group.empty() && claims.Count("SELECT count(*) FROM gift_claims WHERE family = ? AND player = ?", {gift.group, player}) > 0)
        return OtherFromSameGroup;
    if (isClaim && !claims.Add(code, player, gift.group, hash, gift.reward)) return ServerError;
    reward = gift.reward;
    return 0;
}

}  // namespace

HttpReply AnswerGiftCode(const HttpRequest& request) {
    if (!AreLocalServicesReachable()) return {0, {}, "no network"};
    std::string reward;
    const int code = CheckOrClaim(request, reward);
    Value reply = Value::Map{{"code", code}};
    if (code == 0) reply.Set("data", reward);
    return {200, WriteJson(reply), {}};
}

}  // namespace outside

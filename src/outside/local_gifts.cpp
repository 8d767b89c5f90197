#include "outside/local_gifts.h"

#include <openssl/evp.h>
#include <sqlite3.h>

#include <algorithm>
#include <chrono>
#include <fstream>
#include <map>
#include <sstream>

#include <fmt/format.h>

#include "engine/game.h"
#include "engine/log.h"
#include "outside/local_settings.h"

namespace outside {

using namespace engine;

namespace {

// What a real server would have in its books for this game.
constexpr const char *kApiVersion = "1", *kGame = "1";
enum Refusal {
    Fail = 1,
    ServerError = 2,
    NotImplemented = 3,
    ApiVersion = 20,
    Hash = 22,
    Game = 40,
    NotFound = 50,
    AlreadyUsed = 51,
    Expired = 52,
    OtherFromSameGroup = 53,
    AuthToken = 60
};

struct GiftCode {
    std::string pays, group;
    DateTime until{DateTime::kLast};
    int uses = 0;  // by all players together; 0: as many as like
};

std::string Capitals(std::string text) {
    const size_t from = text.find_first_not_of(" \t\r\n"), to = text.find_last_not_of(" \t\r\n");
    text = from == text.npos ? "" : text.substr(from, to - from + 1);
    for (char& c : text)
        if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
    return text;
}

// winter = {"items": [{"type": 0, "id": 1, "number": 100}]} until 2027-03-01 uses 500 group season
void ReadCodes(const std::filesystem::path& file, std::map<std::string, GiftCode>& codes) {
    std::ifstream in(file);
    for (std::string line; std::getline(in, line);) {
        const size_t equals = line.find('='), end = line.rfind('}');
        if (line.empty() || line[0] == '#' || equals == line.npos || end == line.npos || end < equals) continue;
        GiftCode code{.pays = line.substr(equals + 1, end - equals)};
        std::istringstream rest(line.substr(end + 1));
        for (std::string word, value; rest >> word >> value;) {
            int year = 0;
            unsigned month = 0, day = 0;
            if (word == "until" && std::sscanf(value.c_str(), "%d-%u-%u", &year, &month, &day) == 3) {  // that day still counts
                const auto date = std::chrono::sys_days(std::chrono::year(year) / std::chrono::month(month) / std::chrono::day(day));
                code.until = DateTime::FromUnixSeconds((date.time_since_epoch().count() + 1) * int64_t{86400});
            }
            if (word == "uses") code.uses = std::atoi(value.c_str());
            if (word == "group") code.group = value;
        }
        codes[Capitals(line.substr(0, equals))] = code;
    }
}

std::string Sha256(const std::string& text) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    EVP_Digest(text.data(), text.size(), digest, &size, EVP_sha256(), nullptr);
    std::string hex;
    for (unsigned int i = 0; i < size; ++i) hex += fmt::format("{:02x}", digest[i]);
    return hex;
}

// Who has used what. A claim is one transaction: two games at the same moment get one gift.
class Claims {
public:
    Claims() {
        const auto folder = engine::Game::Current().GetOptions().cloud;
        std::error_code error;
        std::filesystem::create_directories(folder, error);
        if (sqlite3_open((folder / "cloud.sqlite").c_str(), &_db) != SQLITE_OK) return;
        sqlite3_busy_timeout(_db, 1000);
        _isOpen = Run("CREATE TABLE IF NOT EXISTS gift_claims (code TEXT, player TEXT, family TEXT, PRIMARY KEY (code, player))") &&
                  Run("BEGIN IMMEDIATE");
    }
    ~Claims() {
        if (_isOpen) Run("ROLLBACK");
        sqlite3_close(_db);
    }
    bool IsOpen() const { return _isOpen; }
    int Count(const char* sql, std::initializer_list<std::string> texts) {
        int count = 0;
        Run(sql, texts, &count);
        return count;
    }
    bool Add(const std::string& code, const std::string& player, const std::string& family) {
        const bool isKept = Run("INSERT INTO gift_claims VALUES (?, ?, ?)", {code, player, family}) && Run("COMMIT");
        if (isKept) _isOpen = false;
        return isKept;
    }

private:
    bool Run(const char* sql, std::initializer_list<std::string> texts = {}, int* count = nullptr) {
        sqlite3_stmt* statement = nullptr;
        bool isDone = sqlite3_prepare_v2(_db, sql, -1, &statement, nullptr) == SQLITE_OK;
        int place = 0;
        for (const std::string& text : texts)
            isDone =
                isDone && sqlite3_bind_text(statement, ++place, text.data(), static_cast<int>(text.size()), SQLITE_TRANSIENT) == SQLITE_OK;
        const int step = isDone ? sqlite3_step(statement) : SQLITE_ERROR;
        if (step == SQLITE_ROW && count) *count = sqlite3_column_int(statement, 0);
        sqlite3_finalize(statement);
        if (step != SQLITE_ROW && step != SQLITE_DONE) LogError("the gift codes' book: {}", sqlite3_errmsg(_db));
        return step == SQLITE_ROW || step == SQLITE_DONE;
    }
    sqlite3* _db = nullptr;
    bool _isOpen = false;
};

int Judge(const HttpRequest& request, std::string& pays) {
    const auto find = [](const auto& list, std::string_view name) {
        const auto found = std::ranges::find(list, name, [](const auto& entry) { return std::string_view(entry.first); });
        return found == list.end() ? std::string() : found->second;
    };
    const bool isClaim = request.url.ends_with("/giftcode/claim");
    if (!isClaim && !request.url.ends_with("/giftcode/check")) return NotImplemented;
    if (find(request.headers, "api_version") != kApiVersion) return ApiVersion;
    const std::string provider = find(request.form, "auth_provider"), player = find(request.form, "auth_token"),
                      code = Capitals(find(request.form, "code")), game = find(request.form, "game_id");
    const Settings settings = ReadSettings("gift_server.txt");
    const auto secret = settings.find("apiSecretKey");
    if (find(request.form, "hash") !=
        Sha256(provider + player + code + game + find(request.form, "create_time") + (secret == settings.end() ? "" : secret->second)))
        return Hash;
    if (game != kGame) return Game;
    if (player.empty()) return AuthToken;

    std::map<std::string, GiftCode> codes;
    ReadCodes(engine::Game::Current().GetOptions().assets / "cloud" / "gift_codes.txt", codes);
    ReadCodes(engine::Game::Current().GetOptions().cloud / "gift_codes.txt", codes);
    const auto found = codes.find(code);
    if (found == codes.end()) return NotFound;
    const GiftCode& gift = found->second;
    if (engine::Game::Current().GetDevice().UtcNow() >= gift.until) return Expired;
    Claims claims;
    if (!claims.IsOpen()) return ServerError;
    if (claims.Count("SELECT count(*) FROM gift_claims WHERE code = ? AND player = ?", {code, player}) > 0) return AlreadyUsed;
    if (gift.uses > 0 && claims.Count("SELECT count(*) FROM gift_claims WHERE code = ?", {code}) >= gift.uses) return AlreadyUsed;
    if (!gift.group.empty() && claims.Count("SELECT count(*) FROM gift_claims WHERE family = ? AND player = ?", {gift.group, player}) > 0)
        return OtherFromSameGroup;
    if (isClaim && !claims.Add(code, player, gift.group)) return ServerError;
    pays = gift.pays;
    return 0;
}

}  // namespace

HttpReply AnswerGiftCode(const HttpRequest& request) {
    if (!IsReachable()) return {0, {}, "no network"};
    std::string pays;
    const int code = Judge(request, pays);
    Value reply = Value::Map{{"code", code}};
    if (code == 0) reply.Set("data", pays);
    return {200, WriteJson(reply), {}};
}

}  // namespace outside

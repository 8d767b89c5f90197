#include <sqlite3.h>

#include <chrono>
#include <fstream>
#include <thread>

#include "engine/log.h"
#include "outside/local_settings.h"
#include "outside/local_services.h"

namespace outside {

namespace fs = std::filesystem;
using namespace engine;

namespace {

// One SQLite file: documents(collection, id, body). Operators edit it with any SQLite tool.
class LocalCloud : public CloudDocuments {
    static constexpr double kRest = 5;  // seconds for which all requests fail at once after the file was locked or unreadable

public:
    ~LocalCloud() override { sqlite3_close(_db); }

    Task<CloudReply> Read(std::string collection, std::string id, Life& life) override {
        co_await NextFrame(life);
        CloudReply reply;
        if (!AreLocalServicesReachable()) reply.error = "the cloud does not answer";
        else reply = Find(collection, id);
        if (reply.status == ReadStatus::Absent && collection == "recommend_system_kv") co_return RecommendCombo(id);
        co_return reply;
    }

    Task<bool> WriteAll(std::vector<CloudDocument> documents, Life& life) override {
        // Writes before the first co_await, so that documents which are sent while the game closes are written, too.
        const bool done = Open() && Run("BEGIN IMMEDIATE") && std::ranges::all_of(documents, [this](const CloudDocument& one) {
            if (!MayWrite(one.collection, one.id) || !IsStoredValueAsExpected(one)) return false;
            // A null document deletes the one in the cloud: the saved game that the player has chosen lacks it.
            if (one.document.IsNull()) return Run("DELETE FROM documents WHERE collection = ? AND id = ?", one.collection, one.id);
            return Run("INSERT OR REPLACE INTO documents (collection, id, body) VALUES (?, ?, ?)", one.collection, one.id,
                WriteJson(one.document));
        }) && Execute("COMMIT");
        // Uses _db directly, because Execute() does nothing for kRest seconds after an error such as a locked file.
        if (!done && _db) sqlite3_exec(_db, "ROLLBACK", nullptr, nullptr, nullptr);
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
        CloudReply reply = FindNow(collection, id);
        if (_isDamaged) reply = FindNow(collection, id);  // the second try replaces the damaged file first
        return reply;
    }
    // Reads the document in a single try.
    CloudReply FindNow(const std::string& collection, const std::string& id) {
        CloudReply reply;
        if (Statement read(Open(), "SELECT body FROM documents WHERE collection = ? AND id = ?"); !read.Bind(collection, id))
            reply.error = Problem();
        else if (const int row = read.Step(); row == SQLITE_DONE) reply.status = ReadStatus::Absent;
        else if (row != SQLITE_ROW) reply.error = Problem();
        else if (ParseJson(read.Column(0), reply.document, &reply.error)) reply.status = ReadStatus::Found;
        else if (collection.starts_with("player_")) reply.status = RenameDamagedRecord(collection, id);
        return reply;
    }
    // Renames a damaged record of a player, as with it none of his records would be loaded. Under its new name it can still be repaired.
    ReadStatus RenameDamagedRecord(const std::string& collection, const std::string& id) {
        LogError("the local cloud: {} is damaged and laid aside", collection);
        const bool isDone = Run("UPDATE OR REPLACE documents SET id = ? WHERE collection = ? AND id = ?", id + ".broken", collection, id);
        return isDone ? ReadStatus::Absent : ReadStatus::Failed;
    }

    bool IsStoredValueAsExpected(const CloudDocument& one) {
        const auto& [key, value] = one.writeCondition;
        if (key.empty()) return true;
        const CloudReply present = FindNow(one.collection, one.id);
        return present.status == ReadStatus::Absent ? one.mayBeNew : present.document[key] == value;
    }

    // Recommends a combo of packs to players without a document of their own: each week the next of a common list, from the eighth day on.
    CloudReply RecommendCombo(const std::string& player) {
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

    // A prepared SQL statement.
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

    // SQLite's access to files, with sleeps of at most a millisecond. Without that, where a file cannot be locked, SQLite tries for ten
    // seconds in sleeps that grow longer and longer, and a frame waits for it.
    static const char* VfsWithShortSleeps() {
        static sqlite3_vfs files = *sqlite3_vfs_find(nullptr);
        files.zName = "impatient";
        files.xSleep = [](sqlite3_vfs*, int microseconds) {
            std::this_thread::sleep_for(std::chrono::microseconds(std::min(microseconds, 1000)));
            return microseconds;
        };
        sqlite3_vfs_register(&files, false);
        return files.zName;
    }

    sqlite3* Open() {
        if (Game::Current().UnscaledNow() < _unavailableUntil) return nullptr;
        if (std::exchange(_isDamaged, false)) ReplaceDamagedFile();
        if (_db) return _db;
        std::error_code error;
        fs::create_directories(Folder(), error);
        bool isOpen = sqlite3_open_v2(File().c_str(), &_db, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, VfsWithShortSleeps()) == SQLITE_OK;
        // Waits up to a tenth of a second while another program locks the file. A second running game needs less; a database tool that was left
        // open must not stop the game for longer.
        const auto wait = [](void*, int tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            return tries < 10 ? 1 : 0;
        };
        sqlite3_busy_handler(_db, wait, nullptr);
        const auto run = [this](const std::string& sql) { return sqlite3_exec(_db, sql.c_str(), nullptr, nullptr, nullptr) == SQLITE_OK; };
        run("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL");  // the file survives a power failure, and no frame waits for the disk
        for (const char* table : {"documents", "laid_out"}) isOpen = isOpen && run(CreateTableSql(table));
        if (!isOpen) {  // the disk may be full: whoever asks next tries again
            LogError("the local cloud cannot be opened: {}", Problem());
            sqlite3_close(std::exchange(_db, nullptr));
            return nullptr;
        }
        InstallDocuments();
        return _db;
    }

    static fs::path File() { return Folder() / "cloud.sqlite"; }

    // Renames the damaged file and begins a new one with everything that can still be read of it.
    void ReplaceDamagedFile() {
        sqlite3_close(std::exchange(_db, nullptr));
        const FolderLock lock;
        if (!IsDamaged(File())) return;  // another running copy of the game has replaced it already
        const fs::path broken = File() += ".broken";
        for (const char* end : {"-wal", "-shm", ""}) {
            std::error_code error;
            fs::remove(fs::path(broken) += end, error);
            fs::rename(File() += end, fs::path(broken) += end, error);
            if (!error || *end) continue;
            _unavailableUntil = Game::Current().UnscaledNow() + kRest;
            return LogError("the damaged cloud cannot be laid aside: {}", error.message());
        }
        LogError("the local cloud was damaged and begins anew; {} has what it was", broken.string());
        sqlite3 *old = nullptr, *fresh = nullptr;
        sqlite3_open(broken.c_str(), &old);
        sqlite3_open(File().c_str(), &fresh);
        for (const std::string table : {"documents", "laid_out"}) {
            sqlite3_exec(fresh, CreateTableSql(table).c_str(), nullptr, nullptr, nullptr);
            for (const char* order : {"ASC", "DESC"}) {  // reads the rows from both ends up to the damaged part
                Statement read(old, fmt::format("SELECT collection, id, body FROM {} ORDER BY rowid {}", table, order).c_str());
                while (read.Step() == SQLITE_ROW) {
                    Statement keep(fresh, fmt::format("INSERT OR IGNORE INTO {} VALUES (?, ?, ?)", table).c_str());
                    if (Value ignored; ParseJson(read.Column(2), ignored) && keep.Bind(read.Column(0), read.Column(1), read.Column(2)))
                        keep.Step();
                }
            }
        }
        sqlite3_close(old);
        sqlite3_close(fresh);
    }
    static bool IsCorruptionError(int code) { return code == SQLITE_CORRUPT || code == SQLITE_NOTADB; }
    static bool IsDamaged(const fs::path& file) {
        sqlite3* db = nullptr;
        sqlite3_open(file.c_str(), &db);
        bool isDamaged = false;
        {
            Statement check(db, "PRAGMA quick_check(1)");
            isDamaged = check.Step() == SQLITE_ROW ? check.Column(0) != "ok" : IsCorruptionError(sqlite3_errcode(db));
        }
        sqlite3_close(db);
        return isDamaged;
    }
    static std::string CreateTableSql(const std::string& name) {
        return "CREATE TABLE IF NOT EXISTS " + name + " (collection TEXT, id TEXT, body TEXT, PRIMARY KEY (collection, id))";
    }

    // Writes the documents that come with the game, assets/cloud/<collection>/<id>.json, where they are missing or still as an older
    // version of the game wrote them. What an operator has changed stays. As a rule there is nothing to write.
    void InstallDocuments() {
        const fs::path collections = Game::Current().GetOptions().assets / "cloud";
        bool isRead = true;  // whether all reads succeeded: an unreadable document may be an operator's, and is not replaced
        const auto find = [&](const char* sql, const std::string& collection, const std::string& id) {
            Statement read(_db, sql);
            const int row = read.Bind(collection, id) ? read.Step() : SQLITE_ERROR;
            isRead = isRead && (row == SQLITE_ROW || row == SQLITE_DONE);
            return row == SQLITE_ROW ? std::optional<std::string>(read.Column(0)) : std::nullopt;
        };
        std::error_code error;
        for (const auto& entry : fs::recursive_directory_iterator(collections, error)) {
            if (entry.path().extension() != ".json") continue;
            std::ifstream in(entry.path());
            const std::string body((std::istreambuf_iterator<char>(in)), {});
            if (body.empty()) continue;
            const std::string collection = entry.path().parent_path().filename().string(), id = entry.path().stem().string();
            const auto there = find("SELECT body FROM documents WHERE collection = ? AND id = ?", collection, id),
                       laidOut = find("SELECT body FROM laid_out WHERE collection = ? AND id = ?", collection, id);
            if (!isRead) return LogError("the local cloud: {}", Problem());  // the game's next start installs the missing documents
            const bool isOurs = !there || there == laidOut;
            if (isOurs && there != body &&
                !Run("INSERT OR REPLACE INTO documents (collection, id, body) VALUES (?, ?, ?)", collection, id, body))
                return;  // the game's next start installs the missing documents
            if (laidOut != body && !Run("INSERT OR REPLACE INTO laid_out (collection, id, body) VALUES (?, ?, ?)", collection, id, body))
                return;
        }
    }
    // Returns the text of the last error. Also notes whether the file is damaged, and stops using a locked or unreadable file for kRest seconds.
    std::string Problem() {
        if (!_db || Game::Current().UnscaledNow() < _unavailableUntil) return "the local cloud does not answer";
        const int code = sqlite3_errcode(_db);
        if (code == SQLITE_BUSY || code == SQLITE_PROTOCOL || code == SQLITE_IOERR)
            _unavailableUntil = Game::Current().UnscaledNow() + kRest;
        _isDamaged = IsCorruptionError(code);
        return sqlite3_errmsg(_db);
    }

    // Whether this document may be written or deleted now. Only the player himself can change a player's documents.
    static bool MayWrite(const std::string& collection, const std::string& id) {
        if (!AreLocalServicesReachable()) return false;
        const Account* account = Outside::Get().signIn->Current();
        if (!collection.starts_with("player_") || (account && account->playerId == id)) return true;
        LogError("the local cloud refuses to change {} of another player", collection);
        return false;
    }

    bool Execute(const char* sql) { return sqlite3_exec(Open(), sql, nullptr, nullptr, nullptr) == SQLITE_OK; }

    template <class... T>
    bool Run(const char* sql, const T&... texts) {
        Statement statement(Open(), sql);
        if (statement.Bind(texts...) && statement.Step() == SQLITE_DONE) return true;
        LogError("the local cloud: {}", Problem());
        return false;
    }

    sqlite3* _db = nullptr;
    bool _isDamaged = false;       // whether the database file was found corrupt and still has to be replaced
    double _unavailableUntil = 0;  // Game::UnscaledNow() until which all requests fail: see kRest
};

}  // namespace

std::unique_ptr<CloudDocuments> MakeLocalCloud() { return std::make_unique<LocalCloud>(); }

}  // namespace outside

#include "server/records/WorldFile.h"

#include "engine/Log.h"
#include "engine/time/Clock.h"
#include "foundation/text/Text.h"
#include "server/records/DamagedRecords.h"
#include "json/Json.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstring>
#include <functional>
#include <stdexcept>
#include <thread>

namespace Tzor::Server {

namespace {

constexpr int BUSY_MS = 1000;       // to wait for an earlier server that is ending, or for other programs
constexpr double QUIET_SECONDS = 3; // how long nothing must change before SQLite's log is merged into the file
constexpr int FORMAT = 1;           // version of the tables; new or missing fields in their rows don't change it

using OnRow = std::function<void(std::string_view first, std::string_view second)>;

// The database's message about its last failure, with the operating system's if there is one.
std::string Reason(sqlite3* database)
{
    const int kind = sqlite3_errcode(database) & 0xff;
    const int cause = kind == SQLITE_IOERR || kind == SQLITE_CANTOPEN ? sqlite3_system_errno(database) : 0;
    return cause ? fmt::format("{}: {}", sqlite3_errmsg(database), std::strerror(cause)) : sqlite3_errmsg(database);
}

// Runs one statement, with the texts in place of its question marks. Throws std::runtime_error with the database's
// message.
void Run(sqlite3* database, const std::string& sql, std::initializer_list<std::string_view> texts = {},
         const OnRow& onRow = {})
{
    sqlite3_stmt* statement = nullptr;
    int result = sqlite3_prepare_v2(database, sql.c_str(), -1, &statement, nullptr);
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> owner(statement, sqlite3_finalize);
    int place = 0;
    for (const std::string_view text : texts)
        sqlite3_bind_text64(statement, ++place, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8);
    const auto column = [&](int index) {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, index));
        return std::string_view(text ? text : "", static_cast<size_t>(sqlite3_column_bytes(statement, index)));
    };
    if (result == SQLITE_OK)
        while ((result = sqlite3_step(statement)) == SQLITE_ROW)
            if (onRow)
                onRow(column(0), column(1));
    if (result == SQLITE_BUSY)
        throw std::runtime_error("another program has locked it");
    if (result != SQLITE_DONE)
        throw std::runtime_error(Reason(database));
}

// The bytes of a database file without tables.
std::string EmptyDatabase()
{
    sqlite3* database = nullptr;
    sqlite3_open(":memory:", &database);
    const std::unique_ptr<sqlite3, decltype(&sqlite3_close)> owner(database, sqlite3_close);
    Run(database, "VACUUM"); // writes the database's first page
    sqlite3_int64 size = 0;
    const std::unique_ptr<unsigned char, decltype(&sqlite3_free)> bytes(sqlite3_serialize(database, "main", &size, 0),
                                                                        sqlite3_free);
    return {reinterpret_cast<const char*>(bytes.get()), static_cast<size_t>(size)};
}

// Makes the file with an empty database. False if the file exists. SQLite could make it too, but then everybody on this
// machine could read it, and it would have no bytes at first, which CheckForLoss takes for a lost world.
bool MakeFile(const std::filesystem::path& path)
{
    const std::string bytes = EmptyDatabase();
    const int file = open(path.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, 0600);
    if (file < 0 && errno == EEXIST)
        return false;
    if (file >= 0)
        errno = ENOSPC; // write() sets no error if it writes only a part
    const bool isWritten = file >= 0 && write(file, bytes.data(), bytes.size()) == std::ssize(bytes);
    const std::string cause = std::strerror(errno);
    if (file >= 0)
        close(file);
    if (!isWritten) {
        if (file >= 0)
            unlink(path.c_str());
        throw std::runtime_error(cause);
    }
    for (const char* ending : {"-wal", "-shm"}) // left by a removed file, they would be read as part of this one
        unlink((path.string() + ending).c_str());
    return true;
}

// Throws if the world's file has been lost: if it is empty, or gone while its log is still there. MakeFile never leaves
// it empty, and a server that ends properly leaves no log.
void CheckForLoss(const std::filesystem::path& path)
{
    std::error_code none;
    const std::string log = path.string() + "-wal";
    const bool isThere = std::filesystem::exists(path, none);
    const bool hasLog = std::filesystem::exists(log, none) && std::filesystem::file_size(log, none) > 0;
    if (isThere ? std::filesystem::file_size(path, none) == 0 : hasLog)
        throw std::runtime_error(fmt::format("{}. Put a copy of it there and remove {} if that exists; or remove both, "
                                             "and a new world begins",
                                             isThere ? "it is empty" : "it is gone, but not its log", log));
}

// By which the file system knows a file, wherever it is moved. 0 if there is no file.
ino_t NumberOf(const std::filesystem::path& path)
{
    struct stat file = {};
    return stat(path.c_str(), &file) == 0 ? file.st_ino : 0;
}

std::string Ask(sqlite3* database, const std::string& sql)
{
    std::string answer;
    Run(database, sql, {}, [&](std::string_view value, std::string_view) { answer = value; });
    return answer;
}

} // namespace

WorldFile::Table::Table(WorldFile& file, std::string name, Written when) : name(std::move(name)), when(when)
{
    file.tables.push_back(this);
}

WorldFile::~WorldFile()
{
    Close();
}

void WorldFile::Close()
{
    sqlite3_close(std::exchange(database, nullptr));
    if (claim >= 0)
        close(std::exchange(claim, -1));
}

std::string WorldFile::Open(const std::filesystem::path& newPath)
{
    path = newPath;
    if (path.empty())
        return {};
    if (path.extension() == ".json") // the name of an old world's file (OldWorld.h)
        path.replace_extension(".db");
    try {
        CheckForLoss(path);
        Connect();
        if (!isNew) {
            MakeTables(); // the file may be of a server that knew fewer kinds of records
            ReadTables();
        }
        return {};
    } catch (const std::runtime_error& error) {
        Close();
        return fmt::format("can't keep the players in {}: {}", path.string(), error.what());
    }
}

// Locks the world against other servers, by a file of its own: on another machine's disk, a lock of the database would
// also shut out SQLite. Other programs may still read the database, and copy it with its own tools.
void WorldFile::Claim()
{
    if (access(path.c_str(), R_OK | W_OK) != 0)
        throw std::runtime_error(std::strerror(errno));
    const std::filesystem::path file = std::filesystem::canonical(path); // links to one world must share its lock
    const std::string folder = file.parent_path();
    if (access(folder.c_str(), W_OK) != 0) // SQLite writes its log there
        throw std::runtime_error(fmt::format("{}: {}", folder, std::strerror(errno)));
    claim = open((file.string() + "-lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (claim < 0)
        throw std::runtime_error(std::strerror(errno));
    for (int waited = 0; flock(claim, LOCK_EX | LOCK_NB) != 0; waited += 10) {
        if (errno != EWOULDBLOCK || waited >= BUSY_MS)
            throw std::runtime_error(errno == EWOULDBLOCK ? "another server uses it" : std::strerror(errno));
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
}

void WorldFile::OpenDatabase(const std::string& lockingMode)
{
    sqlite3_close(std::exchange(database, nullptr));
    if (sqlite3_open_v2(path.c_str(), &database, SQLITE_OPEN_READWRITE, nullptr) != SQLITE_OK)
        throw std::runtime_error(Reason(database));

    sqlite3_busy_timeout(database, BUSY_MS);
    Run(database, "PRAGMA locking_mode = " + lockingMode);
    Run(database, "PRAGMA journal_mode = WAL");
    Run(database, "PRAGMA synchronous = FULL");
    Run(database, "BEGIN IMMEDIATE"); // throws if the file can't be written
    Run(database, "COMMIT");
}

void WorldFile::Connect()
{
    MakeFile(path);
    Claim();
    try {
        OpenDatabase("NORMAL");
    } catch (const std::runtime_error&) {
        if ((sqlite3_errcode(database) & 0xff) == SQLITE_BUSY)
            throw;
        // Folders that a virtual machine or a container shares may lack the memory maps through which other programs
        // could read the file meanwhile.
        OpenDatabase("EXCLUSIVE");
    }
    fileNumber = NumberOf(path);
    if (const std::string fault = Ask(database, "PRAGMA quick_check(1)"); fault != "ok")
        throw std::runtime_error("it is damaged: " + fault);
    const int format = std::stoi(Ask(database, "PRAGMA user_version"));
    isNew = format == 0;
    if (format > FORMAT || (isNew && Ask(database, "SELECT count(*) FROM sqlite_master") != "0"))
        throw std::runtime_error("it holds something else, or the players of a later version");
}

void WorldFile::MakeTables()
{
    for (const Table* table : tables)
        Run(database,
            fmt::format("CREATE TABLE IF NOT EXISTS {} (id TEXT PRIMARY KEY, record TEXT NOT NULL)", table->name));
}

void WorldFile::ReadTables()
{
    for (Table* table : tables)
        Run(database, "SELECT id, record FROM " + table->name, {}, [&](std::string_view id, std::string_view text) {
            try {
                if (!Trevane::IsValidUtf8(id) || !Trevane::IsValidUtf8(text))
                    throw Json::Error("it isn't UTF-8");
                table->Read(std::string(id), text);
                table->stored.emplace(id, text);
            } catch (const Json::Error&) {
                ReadDamaged(*table, std::string(id), text);
            }
        });
}

void WorldFile::ReadDamaged(Table& table, const std::string& id, std::string_view text)
{
    const std::string name = table.name + " " + id;
    try {
        if (!Trevane::IsValidUtf8(id))
            throw Json::Error("its id isn't UTF-8");
        std::string rest = Salvage(std::string(text), name, [&](std::string_view attempt) { table.Read(id, attempt); });
        table.stored[id] = std::move(rest);
    } catch (const Json::Error& error) {
        table.Remove(id);
        Engine::LogError("{} can't be read and is left out: {}", name, error.what());
    }
}

std::vector<WorldFile::Change> WorldFile::FindChanges()
{
    std::vector<Change> changes;
    for (const Written when : {Written::BY_THEMSELVES, Written::WITH_OTHERS}) {
        if (when == Written::WITH_OTHERS && changes.empty())
            break;
        for (Table* table : tables) {
            if (table->when != when)
                continue;
            for (const std::string& id : table->touched) {
                std::optional<std::string> text = table->Write(id);
                const auto stored = table->stored.find(id);
                const bool isStored = stored != table->stored.end();
                if (text ? isStored && stored->second == *text && !isNew : !isStored)
                    continue;
                if (text && !Trevane::IsValidUtf8(*text))
                    Engine::LogError("{} {} isn't written: it couldn't be read again", table->name, id);
                else
                    changes.push_back({table, id, std::move(text)});
            }
        }
    }
    return changes;
}

bool WorldFile::Save()
{
    std::vector<Change> changes;
    bool isWritten = false;
    try {
        if (!path.empty()) {
            ReplaceRemovedFile();
            changes = FindChanges();
            isWritten = !changes.empty() || isNew;
            if (isWritten)
                Write(changes);
        }
    } catch (const std::runtime_error& error) {
        if (std::exchange(failure, error.what()) != failure)
            Engine::LogError("can't write {}: {}", path.string(), failure);
        return false;
    }
    if (isWritten && !std::exchange(failure, {}).empty())
        Engine::LogInfo("{} is written again", path.string());
    for (Change& change : changes)
        if (change.text)
            change.table->stored[change.id] = std::move(*change.text);
        else
            change.table->stored.erase(change.id);
    // If nothing was written, tables WITH_OTHERS were left out. Changes to records that are in the file wait for the
    // next call; new records are skipped until they change again.
    for (Table* table : tables)
        if (changes.empty() && table->when == Written::WITH_OTHERS)
            std::erase_if(table->touched, [&](const std::string& id) { return !table->stored.contains(id); });
        else
            table->touched.clear();
    return true;
}

// If the file is gone, makes another one, so that no changes are lost. If it can't make one, the old file stays open:
// perhaps only its disk is missing for a while.
void WorldFile::ReplaceRemovedFile()
{
    if (database && NumberOf(path) == fileNumber) // SQLite would look where the folder was when it opened the file
        return;
    constexpr const char* TAKEN = "another file has taken its place";
    if (database && !MakeFile(path))
        throw std::runtime_error(TAKEN);
    Close();
    try {
        Connect();
        if (!isNew)
            throw std::runtime_error(TAKEN);
    } catch (const std::runtime_error&) {
        Close();
        throw;
    }
    for (Table* table : tables)
        table->TouchAll();
}

void WorldFile::Write(const std::vector<Change>& changes)
{
    try {
        Run(database, "BEGIN IMMEDIATE");
        if (isNew) {
            MakeTables();
            Run(database, fmt::format("PRAGMA user_version = {}", FORMAT));
        }
        for (const auto& [table, id, text] : changes)
            if (text)
                Run(database, fmt::format("INSERT OR REPLACE INTO {} VALUES (?, ?)", table->name), {id, *text});
            else
                Run(database, fmt::format("DELETE FROM {} WHERE id = ?", table->name), {id});
        Run(database, "COMMIT");
        isNew = false;
        lastWrite = Engine::Clock::Instance().RealTime();
        hasLog = true;
    } catch (const std::runtime_error&) {
        if (!sqlite3_get_autocommit(database)) // some failures have already ended the transaction
            sqlite3_exec(database, "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

void WorldFile::MergeLog()
{
    if (!hasLog || !database || Engine::Clock::Instance().RealTime() < lastWrite + QUIET_SECONDS)
        return;
    sqlite3_busy_timeout(database, 0); // if another program is reading, the next call tries again
    hasLog = sqlite3_wal_checkpoint_v2(database, nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr) != SQLITE_OK;
    sqlite3_busy_timeout(database, BUSY_MS);
}

void WorldFile::TakeBack()
{
    for (Table* table : tables)
        for (const std::string& id : std::exchange(table->touched, {}))
            if (const auto stored = table->stored.find(id); stored != table->stored.end())
                table->Read(id, stored->second);
            else
                table->Remove(id);
}

} // namespace Tzor::Server

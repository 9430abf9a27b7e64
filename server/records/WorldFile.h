#pragma once
// The file that keeps the server's world: a database with a table for each kind of record, in which each record is a
// row of JSON. All records are in memory as well (Records.h), which is where the server works with them.
//
// The latest changes are in a log next to the file until MergeLog merges it. Other programs may read the file
// meanwhile, but a server locks it against other servers. The lock ends with the server's process, even after a crash.

#include <sys/types.h>

#include <filesystem>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

struct sqlite3;

namespace Tzor::Server {

class WorldFile
{
public:
    enum class Written
    {
        BY_THEMSELVES,
        // A Save writes these records only if it also writes some that are BY_THEMSELVES. Otherwise changes to records
        // that are already in the file wait for a later Save, and new records are skipped until they change again.
        WITH_OTHERS,
    };

    // The records of one kind. Make all tables before the file is opened.
    class Table
    {
    public:
        Table(WorldFile& file, std::string name, Written when = Written::BY_THEMSELVES);
        virtual ~Table() = default;
        Table(const Table&) = delete;

    protected:
        void Touch(const std::string& id) { touched.insert(id); } // notes that the record may have changed

    private:
        friend class WorldFile;

        virtual std::optional<std::string> Write(const std::string& id) const = 0; // none if it isn't to be stored
        virtual void Read(const std::string& id, std::string_view text) = 0;       // throws Json::Error
        virtual void Remove(const std::string& id) = 0;
        virtual void TouchAll() = 0;

        const std::string name;
        const Written when;
        std::set<std::string> touched;
        std::map<std::string, std::string> stored; // the JSON in the file, by the record's id
    };

    WorldFile() = default;
    ~WorldFile();
    WorldFile(const WorldFile&) = delete;

    // Reads the file into the tables. Returns an error text, empty on success. A record that can't be read is missing
    // in memory, but stays in the file until it changes. Without a path, nothing is stored.
    std::string Open(const std::filesystem::path& newPath);

    // Whether there was no world in the file. False after the first Save.
    bool IsNew() const { return isNew; }

    // Writes all changes since the last call in one transaction. When it returns, they are on the disk. False if they
    // couldn't be written; they then wait for the next call. If the file was removed meanwhile, makes a new one.
    bool Save();
    const std::string& Failure() const { return failure; } // of the last Save

    // After some seconds without changes, merges the log into the file, so that a plain copy of the file is whole. Call
    // it every second.
    void MergeLog();

    // Restores all records as the last Save has stored them. References to them stay valid, except to records made
    // since.
    void TakeBack();

private:
    struct Change
    {
        Table* table;
        std::string id;
        std::optional<std::string> text; // none: delete the row
    };

    // These throw std::runtime_error.
    void Claim();
    void OpenDatabase(const std::string& lockingMode);
    void Connect();
    void MakeTables(); // those that the file lacks
    void ReadTables();
    void ReplaceRemovedFile();
    void Write(const std::vector<Change>& changes);

    void Close();
    static void ReadDamaged(Table& table, const std::string& id, std::string_view text);
    std::vector<Change> FindChanges();

    std::filesystem::path path;
    int claim = -1; // the descriptor that holds the server's lock
    ino_t fileNumber = 0;
    sqlite3* database = nullptr;
    std::vector<Table*> tables;
    bool isNew = true;
    bool hasLog = true; // an earlier server may have left one
    double lastWrite = 0;
    std::string failure;
};

} // namespace Tzor::Server

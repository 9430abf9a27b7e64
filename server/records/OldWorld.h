#pragma once
// The world as older servers kept it, without a database: all of it in one JSON file, beside the database and with the
// same name, but for the ending. A server whose database is new takes it over once.

#include <filesystem>
#include <string>

namespace Tzor::Server {

struct World;

class OldWorld
{
public:
    explicit OldWorld(const std::filesystem::path& database);

    bool Exists() const;
    // Returns an error text, empty on success. A record that can't be read is left out.
    std::string Read(World& world) const;
    // Renames the file. To be called once its players are stored in the database.
    void SetAside() const;

private:
    std::filesystem::path path; // empty: nothing is stored
};

} // namespace Tzor::Server

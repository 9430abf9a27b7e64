#pragma once
// The world as servers kept it before they had a database: all of it in one JSON file, which stands beside the database
// and is called like it, but for its ending. It is taken over once, by a server whose database is new.

#include <filesystem>
#include <string>

namespace Tzor::Server {

struct World;

class OldWorld
{
public:
    explicit OldWorld(const std::filesystem::path& database);

    bool Exists() const;
    // Returns why that can't be, or an empty text. A record that can't be read is left out.
    std::string Read(World& world) const;
    // Renames the file. To be called once its players are stored in the database.
    void SetAside() const;

private:
    std::filesystem::path path; // empty: nothing is stored
};

} // namespace Tzor::Server

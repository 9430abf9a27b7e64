#pragma once
// The world as older servers stored it: one JSON file in the database's folder, with the same name but the ending
// ".json". A server whose database is new reads it once.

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
    // Renames the file. To be called after its players have been stored in the database.
    void SetAside() const;

private:
    std::filesystem::path path; // empty if the server stores nothing
};

} // namespace Tzor::Server

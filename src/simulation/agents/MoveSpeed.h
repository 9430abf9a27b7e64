#pragma once
// The move speeds of game data, by their id. Read from the constant "ms_json"; if that is missing or unreadable, every
// speed is the default.

#include <map>
#include <string>
#include <string_view>

namespace Tzor::Simulation {

class MoveSpeed
{
public:
    static constexpr int DEFAULT_SPEED = 50;
    static constexpr std::string_view DEFAULT_LOC = "Reasonably Speedy";

    MoveSpeed() = default;
    explicit MoveSpeed(std::string_view json);

    int GetGridSpeed(int moveSpeedID) const; // simulation units per tick
    std::string GetLocID(int moveSpeedID) const;

private:
    struct Entry
    {
        int gridSpeed = DEFAULT_SPEED;
        std::string locID{DEFAULT_LOC};
    };
    std::map<int, Entry> entries;
};

} // namespace Tzor::Simulation

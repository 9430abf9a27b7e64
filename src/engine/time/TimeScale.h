#pragma once
// How fast game time runs: the product of named factors, so that a pause, a replay's speed and an effect's slow motion
// can each end without undoing the others. 0 pauses the game, 2 plays twice as fast. Part of the clock; main thread
// only.
//
//     Clock::Instance().timeScale.Set("replay", 2);
//     Clock::Instance().timeScale.Remove("replay");

#include <map>
#include <string>
#include <string_view>

namespace Engine {

class TimeScale
{
public:
    double Value() const { return product; }
    double Of(std::string_view name) const; // 1 if there is no factor of that name

    void Set(std::string_view name, double factor); // a negative factor counts as 0
    void Remove(std::string_view name) { Set(name, 1); }
    void Reset(); // removes all

private:
    std::map<std::string, double, std::less<>> factors;
    double product = 1;
};

} // namespace Engine

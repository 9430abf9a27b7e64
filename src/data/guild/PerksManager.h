#pragma once
// The perks that are new or higher at each level of a guild. The shared instance is made at its first use and lives for
// the whole run; it reads the table again once there is newer game data, so its records are valid until then. Main
// thread only.

#include "model/gamedata/Guild.h"

#include <memory>
#include <string>
#include <vector>

namespace Tzor::Client::Gamedata {
struct GamedataWrapper;
}

namespace Krel {

class PerksManager
{
public:
    // One perk, as it is shown.
    struct Description
    {
        std::string icon; // a sprite's name
        std::string text; // in the player's language
    };

    // The perks that rise at one level, with their full new values. All others are 0 or not listed. Increases and the
    // discount are fractions: 0.1 is 10%.
    struct GuildPerks
    {
        int level = 0;
        float xpIncrease = 0;
        float scIncrease = 0;
        std::vector<Tzor::Client::Gamedata::GamedataKeyValueStringFloat> questItemsIncrease{};
        int freeChestQty = 0;
        float cardDiscount = 0;

        std::vector<Description> GetDescriptions() const;
    };

    static PerksManager& Shared(); // the perks of the game data; there are none before it is loaded

    PerksManager() = default;
    explicit PerksManager(const std::vector<Tzor::Client::Gamedata::GuildPerksData>& rows);

    const std::vector<GuildPerks>& GetAllGuildPerks() const { return perks; } // in the order of the table
    const GuildPerks* GetPerksForLevel(int level) const;                      // null if it has no row
    float GetUserCardDiscount(int guildLevel) const;

private:
    std::vector<GuildPerks> perks;
    std::weak_ptr<const Tzor::Client::Gamedata::GamedataWrapper> madeOf;
};

} // namespace Krel

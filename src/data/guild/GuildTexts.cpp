/*
 * Turns a guild's region and a member's rank into text, the region through a table row and the
 * rank through the name of its enum value.
 */
#include "data/guild/GuildTexts.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "foundation/text/Text.h"

namespace Tzor::Client::Model {

std::string GetLocalizedRegion(const Guild& guild)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    const auto* region = gamedata ? Gamedata::FindByPK(gamedata->guildLocations, guild.region) : nullptr;
    // Also used when no game data is loaded.
    return Trevane::Localize(region ? region->text : "ID_GUILD_REGION_CA");
}

std::string GetLocalizedGuildUserStatus(GuildUserStatus status)
{
    const std::string name = GetGuildUserStatusName(status);
    // Without a name there is no key to translate, so the result stays empty.
    return name.empty() ? name : Trevane::Localize("ID_GUILD_USER_STATUS_" + name);
}

std::string GetGuildUserStatusName(GuildUserStatus status)
{
    for (const Json::EnumName& known : EnumNames(status))
        if (known.value == static_cast<int>(status))
            return std::string(known.name);
    return {};
}

} // namespace Tzor::Client::Model

/*
 * Hands out the shared guild record and replaces or updates it when a guild is fetched.
 */
#include "data/guild/CurrentGuild.h"

namespace Krel {

std::shared_ptr<CurrentGuild::Guild> CurrentGuild::Get()
{
    return Existing() ? Existing()->guild : nullptr;
}

int CurrentGuild::GetGuildXp()
{
    return Get() ? Get()->xp : 0;
}

void CurrentGuild::Take(const Guild* fetched)
{
    if (guild && fetched && guild->id == fetched->id) {
        *guild = *fetched;
        return;
    }
    guild = fetched ? std::make_shared<Guild>(*fetched) : nullptr;
    // Reached only when the guild changes; fetching the same one again keeps the quest.
    quest.reset();
}

} // namespace Krel

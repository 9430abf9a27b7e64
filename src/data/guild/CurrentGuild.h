#pragma once
// The client's one record of the player's guild. The guild's page fetches it, and the guild's chat keeps its
// experience, level and number of members up to date. It stays the same object while the player is in the guild, so
// whoever holds it sees every change; ON_CURRENT_GUILD_UPDATED and ON_GUILD_XP_UPDATE announce them. Start-up adds this
// component for the whole run.

#include "engine/scene/Singleton.h"
#include "model/guild/Guild.h"
#include "model/player/Quest.h"

namespace Krel {

class CurrentGuild : public Engine::Singleton<CurrentGuild>
{
public:
    using Guild = Tzor::Client::Model::Guild;

    static std::shared_ptr<Guild> Get(); // null without a guild, and before the first fetch
    static int GetGuildXp();             // 0 without a guild

    void Take(const Guild* fetched); // null: the player has no guild

    std::optional<Tzor::Client::Model::Achievement> quest; // the guild's quest, as fetched with the guild

private:
    std::shared_ptr<Guild> guild;
};

} // namespace Krel

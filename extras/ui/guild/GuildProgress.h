#pragma once
// Questions about the progress of the player's guild, for our other games. This game's GuildTabController presents all
// progress at once, and its menu loads the templates of the page.

namespace Krel::UI::SeenGuildProgress {

// Whether the guild has reached a new level since the player last saw its page. False after a change of guild.
bool GuildLeveledUp();

void Preload(); // loads both views of the page, which then stay loaded

} // namespace Krel::UI::SeenGuildProgress

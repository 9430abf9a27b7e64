#pragma once
// What other games of the house ask about the progress of the player's guild. This one presents it all at once, in
// GuildTabController, and its menu loads the templates of the page.

namespace Krel::UI::SeenGuildProgress {

// By the player's statistics, since they last saw their guild's page. Not if they have changed their guild.
bool GuildLeveledUp();

void Preload(); // both views of the page, for good

} // namespace Krel::UI::SeenGuildProgress

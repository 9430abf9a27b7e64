/*
 * Picks a battle's picture from its tournament first, then from the friendly flag, and otherwise
 * uses the general fight icon.
 */
#include "ui/battle/BattleTypeIcon.h"

#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/images/KrelSpriteManager.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

void ShowBattleTypeIcon(const Tzor::Client::Gamedata::TournamentData* tournament, bool isFriendly,
                        const Engine::Handle<Engine::Image>& icon, const Engine::Handle<Engine::Image>& background)
{
    Engine::AssetRef<Engine::Sprite> picture, ground;
    if (tournament) {
        picture = UIPrefabsManager::LoadSprite("Krel/CommonIcons/Tournaments/" + tournament->icon);
        ground = KrelSpriteManager::Find(tournament->backgroundIcon);
    } else if (isFriendly) {
        picture = KrelSpriteManager::Find("icon_friendlybattle");
    }
    // The fight icon also stands in when the chosen picture isn't found.
    if (icon)
        icon.Get()->SetSprite(picture ? picture : KrelSpriteManager::Find("icon_battletype_fight"));
    // The background is hidden if there is no sprite for it, so an earlier battle's doesn't stay
    // in a reused list entry.
    SafeSetActive(background, static_cast<bool>(ground));
    if (background && ground)
        background.Get()->SetSprite(ground);
}

} // namespace Krel::UI

/*
 * Reads the guild icon from the player's record and puts its badge on the image, both when the
 * object is enabled and when one of the two guild events arrives. The events carry no icon to
 * SetIcon, so the record must be up to date before they are sent.
 */
#include "ui/common/badges/PlayerGuildIconController.h"

#include "canvas/Image.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/images/GuildBadge.h"

namespace Krel::UI {

using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;

static const Engine::ComponentClasses<PlayerGuildIconController> guildIconClass;

static constexpr const char* BADGE_CHANGES[] = {GameEventsConstants::ON_GUILD_PLAYER_GUILD_CHANGE,
                                                GameEventsConstants::ON_GUILD_CHECK_ICON};

void PlayerGuildIconController::SetIcon()
{
    if (auto* image = Object().Get<Engine::Image>())
        image->SetSprite(LoadGuildBadge(LocalPlayer::Stat().guildIcon));
}

void PlayerGuildIconController::OnCreate()
{
    for (const char* event : BADGE_CHANGES)
        GameEventsManager::Instance().RegisterWhileActive(event, this, &PlayerGuildIconController::SetIcon);
}

void PlayerGuildIconController::OnEnable()
{
    // Makes up for changes that came while the object was inactive.
    SetIcon();
}

} // namespace Krel::UI

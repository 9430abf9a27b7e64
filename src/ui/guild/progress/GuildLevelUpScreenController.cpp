/*
 * Fills the level-up screen in the order in which its intro reveals things. Init shows the old
 * level, hides the close button and creates a line for each new perk. ChangeText later swaps in
 * the new level, and StartStatsAnimation brings in the perks and then allows closing.
 */
#include "ui/guild/progress/GuildLevelUpScreenController.h"

#include "engine/scene/ComponentClass.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/guild/progress/GuildPerksController.h"

namespace Krel::UI {

using namespace Guilds;

static const Engine::ComponentClasses<GuildLevelUpScreenController> guildLevelUpClasses;

void GuildLevelUpScreenController::Init(const Model::Guild& guild, int previousLevel)
{
    // Kept for ChangeText, since the label starts with the previous level.
    newLevel = guild.level;
    SafeSetActive(closeButton, false);
    ShowNumber(levelText, previousLevel);
    ShowBadge(badgeIcon, guild.icon);
    ::UI::RichTextExtension::PlainText(guildNameText, guild.name);

    const PerksManager::GuildPerks* unlocked = PerksManager::Shared().GetPerksForLevel(guild.level);
    // The perk list stays empty here, but StartStatsAnimation still has to run to bring back the
    // close button.
    if (!unlocked || !statsDisplay)
        return;
    for (const PerksManager::Description& perk : unlocked->GetDescriptions()) {
        if (auto* line = UIPrefabsManager::Load<GuildPerkWidgetController>(TemplatePath("GuildLevelUpPerkWidget"),
                                                                           &statsDisplay.Get()->Object())) {
            line->Init(false, perk);
            perks.push_back(line);
        }
    }
}

void GuildLevelUpScreenController::ChangeText()
{
    ShowNumber(levelText, newLevel);
}

void GuildLevelUpScreenController::StartStatsAnimation()
{
    const auto allowClosing = [button = closeButton] { SafeSetActive(button, true); };
    // Without a display there is no animation to wait for, so the button must be shown at once or
    // the screen couldn't be closed.
    if (statsDisplay)
        statsDisplay.Get()->AnimateStatList(perks, true, allowClosing);
    else
        allowClosing();
}

} // namespace Krel::UI

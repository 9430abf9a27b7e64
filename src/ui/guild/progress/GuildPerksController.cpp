/*
 * Lists the perks of the guild levels and marks those that the guild has reached. SetUI builds one
 * cell for each level, and each cell creates a widget for each of its perks, passing on whether
 * the level is unlocked. The list is rebuilt only when the guild's level differs from the one last
 * shown.
 */
#include "ui/guild/progress/GuildPerksController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/images/KrelSpriteManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/guild/GuildHelpers.h"

namespace Krel::UI {

using namespace Guilds;
using Tzor::Trevane::Localize;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<GuildPerksController, GuildPerkCellController, GuildPerkWidgetController>
    guildPerkClasses;

void GuildPerksController::OnEnable()
{
    Events().RegisterListener(Event::ON_GUILD_LEVEL_UP, {this, &GuildPerksController::SetUI});
    Events().RegisterListener(Event::ON_CURRENT_GUILD_UPDATED, {this, &GuildPerksController::OnGuildUpdated});
    // Fills the list at once, without waiting for either event.
    SetUI();
}

void GuildPerksController::SetUI(const std::any&)
{
    const GuildPtr guild = CurrentGuild::Get();
    // The exchange records the new level and returns the old one. Going from 4 to 5 it returns 4,
    // so the cells are rebuilt; the next call returns 5 and stops here. The null checks come
    // first, so no level is recorded when nothing could be built.
    if (!guild || !levels || std::exchange(shownLevel, guild->level) == guild->level)
        return;
    levels.Get()->DestroyChildren();
    for (const PerksManager::GuildPerks& perks : PerksManager::Shared().GetAllGuildPerks())
        if (auto* cell = UIPrefabsManager::Load<GuildPerkCellController>(TemplatePath("GuildPerkCell"), levels.Get()))
            cell->Init(perks, guild->level);
}

void GuildPerkCellController::Init(const PerksManager::GuildPerks& perks, int currentLevel)
{
    const bool isUnlocked = currentLevel >= perks.level;
    RichTextExtension::Text(levelLabel, Localize("ID_GUILD_PERK_LEVEL", {std::to_string(perks.level)}));
    // The experience for a level is what the level before it needs to advance, so the cell for
    // level 5 asks about level 4. If the result isn't positive, the label is left untouched.
    if (const int needed = ExperienceToNextLevel(perks.level - 1); needed > 0)
        RichTextExtension::Text(xpNeededLabel, Localize("ID_GUILD_PERK_XP_NEEDED", {std::to_string(needed)}));
    if (unlockedSprite)
        unlockedSprite.Get()->Toggle(isUnlocked);
    for (const PerksManager::Description& perk : perks.GetDescriptions())
        if (auto* line =
                UIPrefabsManager::Load<GuildPerkWidgetController>(TemplatePath("GuildPerkWidget"), widgetParent.Get()))
            line->Init(isUnlocked, perk);
}

void GuildPerkWidgetController::Init(bool unlocked, const PerksManager::Description& perk)
{
    const auto picture = KrelSpriteManager::Find(perk.icon);
    // Templates may lack either image. Both get the same picture, and the highlight is shown only
    // for an unlocked perk.
    for (const auto& image : {icon, highlight})
        if (image)
            image.Get()->SetSprite(picture);
    RichTextExtension::Text(perkDescription, perk.text);
    SafeSetActive(highlight, unlocked);
}

} // namespace Krel::UI

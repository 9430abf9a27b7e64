#pragma once
// Every level of a guild with the perks that it adds; those that the player's guild has reached are marked.

#include "data/guild/PerksManager.h"
#include "ui/cards/stats/StatWidgetController.h"
#include "ui/framework/widgets/InfoWidgets.h"

#include <any>

namespace Krel::UI {

class GuildPerksController : public Engine::Component
{
public:
    template <class F> static void Fields(F& f) { f("levels", &GuildPerksController::levels); }

private:
    void OnEnable() override;
    void SetUI(const std::any& = {});
    void OnGuildUpdated() { SetUI(); }

    Engine::Handle<Engine::SceneObject> levels; // a column that gets a cell for each level
    std::optional<int> shownLevel;
};

class GuildPerkCellController : public Engine::Component
{
public:
    void Init(const PerksManager::GuildPerks& perks, int currentLevel); // to be called only once

    template <class F> static void Fields(F& f)
    {
        f("levelLabel", &GuildPerkCellController::levelLabel);
        f("xpNeededLabel", &GuildPerkCellController::xpNeededLabel);
        f("perks", &GuildPerkCellController::widgetParent);
        f("unlocked", &GuildPerkCellController::unlockedSprite);
    }

private:
    Engine::Handle<Engine::Label> levelLabel;
    Engine::Handle<Engine::Label> xpNeededLabel;
    Engine::Handle<Engine::SceneObject> widgetParent;
    Engine::Handle<::UI::ToggleImageWidgetController> unlockedSprite;
};

// Shows one perk. Also used by the level-up screen.
class GuildPerkWidgetController : public StatWidgetBaseController
{
public:
    void Init(bool unlocked, const PerksManager::Description& perk);

    template <class F> static void Fields(F& f)
    {
        StatWidgetBaseController::Fields(f);
        f("icon", &GuildPerkWidgetController::icon);
        f("highlight", &GuildPerkWidgetController::highlight);
        f("perkDescription", &GuildPerkWidgetController::perkDescription);
    }

private:
    Engine::Handle<Engine::Image> icon;
    Engine::Handle<Engine::Image> highlight; // a copy over the icon, shown if the guild has the perk
    Engine::Handle<Engine::Label> perkDescription;
};

} // namespace Krel::UI

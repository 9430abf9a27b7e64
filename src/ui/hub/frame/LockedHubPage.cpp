/*
 * Puts a cover over a hub page while its feature is locked, and removes it afterwards.
 * UpdateTabLock asks IsScreenLocked, loads the cover as a child of the page when it is first
 * needed, and has it fill in its texts from the feature's row in the game data. Nothing here
 * watches the player's progress, so UpdateTabLock must be called again whenever a lock may have
 * opened.
 */
#include "ui/hub/frame/LockedHubPage.h"

#include "data/gamedata/TableLookup.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/text/Text.h"
#include "model/gamedata/GamedataWrapper.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/tabs/TabView.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

static const Engine::ComponentClasses<MainHubTabController, MainHubTabLockedController> hubTabClasses;

void MainHubTabLockedController::Init(HubScreens screen)
{
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    const auto* feature = gamedata ? FindByPK(gamedata->featureUnlock, GetFeatureIdForHubScreen(screen)) : nullptr;
    if (!feature)
        return;
    const auto& player = LocalPlayer::Stat();
    // A requirement already met is passed as 0. If the feature needs level 5 and league 3, a
    // player at level 4 in league 3 gives level 5 and league 0.
    SetView(feature->titleId, feature->descId, player.level < feature->level ? feature->level : 0,
            player.league < feature->league ? feature->league : 0);
}

void MainHubTabLockedController::SetView(std::string_view titleKey, std::string_view descriptionKey, int level,
                                         int league)
{
    using Tzor::Trevane::Localize;
    ::UI::RichTextExtension::Text(title, Localize(titleKey));
    ::UI::RichTextExtension::Text(description, Localize(descriptionKey));
    // With nothing left to reach, the unlock and hint labels keep the text they had.
    if (level < 1 && league < 1)
        return;
    const std::string goal = level >= 1 ? fmt::format("{} {}", Localize("ID_FEATURE_LOCK_LEVEL"), level)
                                        : fmt::format("{} {}", Localize("ID_FEATURE_LOCK_LEAGUE"), league);
    ::UI::RichTextExtension::Text(unlock, Localize("ID_FEATURE_LOCK_FORMAT", {goal}));
    ::UI::RichTextExtension::Text(hint,
                                  Localize(level >= 1 ? "ID_FEATURE_LOCK_LEVEL_HINT" : "ID_FEATURE_LOCK_LEAGUE_HINT"));
}

void MainHubTabController::UpdateTabLock()
{
    const bool isLocked = IsScreenLocked(hubScreenType);
    // Testing the handle too limits the second activation below to pages that really had a cover.
    if (!isLocked && lockedView) {
        lockedView.Get()->Object().Destroy();

        // A page fills itself when it comes into view. This page did so while it was locked, so it must do so again.
        if (auto* page = Object().Get<Tzor::Trevane::UI::TabViewCell>(); page && page->CanvasGroup().Alpha() > 0)
            page->OnTabWillBecomeActive();
    }
    if (!isLocked)
        return;
    if (!lockedView)
        lockedView = UIPrefabsManager::Load<MainHubTabLockedController>(
            "Krel/2.0_MainHub/MainHubTabs/MainHubTab_locked", &Object());
    if (lockedView)
        lockedView.Get()->Init(hubScreenType); // every time, since the level or league in its text may change
}

} // namespace Krel::UI

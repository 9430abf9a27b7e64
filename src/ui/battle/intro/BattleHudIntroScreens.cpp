/*
 * Fills the two title cards from the battle's data and plays a card from intro to outro. Init is
 * specific to each card, while PlayRoutine is shared and waits for each clip to end before it goes
 * on. The battle type card shows either a tier emblem or a battle mode icon, never both.
 */
#include "ui/battle/intro/BattleHudIntroScreens.h"

#include "audio/AudioManager.h"
#include "data/events/TournamentManager.h"
#include "data/gamedata/BattleModes.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/Leagues.h"
#include "data/gamedata/TableLookup.h"
#include "data/player/PlayerRecords.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/text/Text.h"
#include "ui/battle/BattleTypeIcon.h"
#include "ui/common/LeagueText.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

namespace Gamedata = Tzor::Client::Gamedata;
using Gamedata::DataBattleMode;
using Tzor::Client::Model::KrelData;
using Tzor::Trevane::Localize;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<BattleHudIntroBattleTypeScreenController, BattleHudIntroVsScreenController>
    introScreenClasses;

namespace {

// Returns null outside of tournament modes. The id stored with the battle comes first; only if it
// is empty does the player's active tournament stand in.
const Gamedata::TournamentData* TournamentOfBattle(const Gamedata::GamedataWrapper& gamedata, const KrelData& battle)
{
    if (!IsTournamentMode(battle.battleMode))
        return nullptr;
    std::string id = battle.tournamentGameDataId;
    if (const auto* manager = TournamentManager::Existing(); id.empty() && manager && manager->Tournament())
        id = manager->Tournament()->activeTournamentId;
    return FindByPK(gamedata.tournamentData, id);
}

} // namespace

Engine::Routine BattleHudIntroBaseScreenController::PlayRoutine()
{
    using WindowAnims = WindowAnimationController::WindowAnims;
    co_await PlayClip(WindowAnims::INTRO);
    if (!introSound.empty())
        AudioManager::PlayIdFromAudioBank(introSound);
    // The idle clip isn't awaited: it runs while the card stays. With the default duration of 1
    // the outro begins a second later.
    WindowAnimator()->Play(WindowAnims::IDLE);
    co_await Engine::Seconds(duration);
    if (!outroSound.empty())
        AudioManager::PlayIdFromAudioBank(outroSound);
    co_await PlayClip(WindowAnims::OUTRO);
}

Engine::Routine BattleHudIntroBaseScreenController::PlayClip(WindowAnimationController::WindowAnims clip)
{
    // Turns the animator's completion signal into something a routine can await. It has to be
    // handed to Play before the wait, which ends when the clip reports back.
    const Engine::Awaited<> played;
    WindowAnimator()->Play(clip, played);
    co_await played;
}

void BattleHudIntroBattleTypeScreenController::Init(const KrelData& battle)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    // The player's own league is the fallback. A row whose levelId matches the battle's replaces
    // it, so a battle in another arena shows that arena's league.
    const Gamedata::PvpLeagueData* league = GetPlayerLeague(*gamedata);
    for (const Gamedata::PvpLeagueData& row : gamedata->pvpLeaguesData.items)
        if (row.levelId == battle.levelId)
            league = &row;
    if (league) {
        RichTextExtension::Text(leagueNameText, Localize(league->locId));
        RichTextExtension::Text(leagueNumberText, LeagueText(league->number));
    }

    // Only a regular battle looks for a tier. If there is none for these trophies, the card falls
    // back to the mode icon, as in the other modes.
    const Gamedata::SeasonTiersData* tier =
        battle.battleMode == DataBattleMode::REGULAR ? GetTierByTrophies(*gamedata, battle.player.trophies) : nullptr;
    SafeSetActive(tierIcon, tier != nullptr);
    SafeSetActive(battleModeIcon, !tier);
    // Hidden in both cases first; with a tier nothing below touches it again.
    SafeSetActive(battleModeIconBg, false);
    if (!tier)
        ShowBattleTypeIcon(TournamentOfBattle(*gamedata, battle), battle.battleMode == DataBattleMode::FRIENDLY,
                           battleModeIcon, battleModeIconBg);
    else if (Engine::SceneObject* emblem = UIPrefabsManager::Load("Krel/2.0_MainHub/Leagues/" + tier->id))
        Tzor::Trevane::UI::UIUtility::ExpandToParent(tierIcon.Get(), &Engine::RectTransform::Of(*emblem));
}

void BattleHudIntroVsScreenController::Init(const KrelData& battle)
{
    // Nicknames go through GetDisplayName first, as on the score banner and the match over
    // callout.
    RichTextExtension::PlainText(opponentName, Tzor::Client::Model::GetDisplayName(battle.opponent.nickname));
    RichTextExtension::PlainText(playerName, Tzor::Client::Model::GetDisplayName(battle.player.nickname));
}

} // namespace Krel::UI

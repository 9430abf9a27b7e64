/*
 * Runs the way from start-up into a game mode as routines on a scene object. RejoinOrEnter first
 * waits for the search for a running match; a record leads to that battle, none leads to Enter.
 * Enter builds a record from the developer's loadouts, asks for an opponent if wanted, and goes on
 * to the chosen battle, the tutorial's first battle or the menu. The record is shared along this
 * path and filled in step by step. Both requests for a match end in OnNoMatch when none is found.
 */
#include "app/startup/KrelScreen.h"

#include "app/MatchEntry.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/Leagues.h"
#include "data/gamedata/TableLookup.h"
#include "data/player/CardManager.h"
#include "engine/Port.h"
#include "engine/ports/Analytics.h"
#include "engine/scene/World.h"
#include "engine/time/Awaited.h"
#include "foundation/AnalyticsNames.h"
#include "foundation/Neighbour.h"
#include "foundation/Setup.h"
#include "graphics/cameras/Camera.h"
#include "modes/GameModeManager.h"
#include "modes/ITutorial.h"
#include "modes/MenuMode.h"
#include "net/client/ClientManager.h"
#include "net/ports/Attribution.h"
#include "ui/framework/loading/LoadingScreenManager.h"
#include "ui/framework/loading/TitleScreenController.h"

namespace Krel {

using namespace Tzor::Client;
using Tzor::Trevane::GameModeManager;
using Tzor::Trevane::GameModeType;

namespace {

using AwaitedMatch = Engine::Awaited<Error, std::optional<Model::KrelMatchFoundResponse>>;

void EnterMenu(std::shared_ptr<Model::KrelData> record)
{
    Setup::menuFlow = true;
    GameModeManager::Instance().SetMode(
        GameModeType::KrelMenuMode, std::make_shared<MenuConfig>(MenuConfig{.LoggingIn = true, .KrelData = record}));
}

// Enters the menu if no match was found. The player has already seen the error. If there is no user, the connection has
// ended, and the error's alert leads to the next login.
void OnNoMatch(std::shared_ptr<Model::KrelData> record)
{
    // The first battle is entered after a tutorial sequence has started, so that sequence is ended
    // before the menu opens.
    Neighbour<ITutorial>().EndTutorial();
    if (ClientManager::Instance().User())
        EnterMenu(std::move(record));
}

} // namespace

void KrelScreen::Open()
{
    // Removes a screen that may still be waiting for an answer, so that its routine doesn't lead
    // into the game beside the new one.
    Abandon();
    auto& screen = Engine::World::Instance().Create("KrelGame").Add<KrelScreen>();
    screen.StartRoutine(screen.RejoinOrEnter());
}

void KrelScreen::Abandon()
{
    if (KrelScreen* screen = Existing())
        screen->Object().Destroy();
}

void KrelScreen::OpenDebug(std::vector<std::string> levelIds)
{
    developerBattle.Prepare(std::move(levelIds));
    // The camera is a child of this screen's object, so it goes when the screen is destroyed.
    Engine::World::Instance().Create("screen_cam", &Object()).Add<Engine::Camera>();
}

Engine::Routine KrelScreen::RejoinOrEnter()
{
    // Completed at once without a record when rejoining is off, so the code below has one path for
    // both cases.
    Engine::Awaited<std::optional<Model::KrelData>> running;
    if (AutoConnect)
        FindRunningMatch(running);
    else
        running(std::nullopt);
    const auto [record] = co_await running;
    if (!record) {
        LoadIntoGame({.menuFlow = true});
        co_return;
    }

    // Otherwise the battle would return to the ProtoMode, not to the menu.
    Setup::menuFlow = true;
    // The callback holds the record by shared pointer, since this routine ends right after the
    // call and its own copy goes with it.
    LoadingScreenManager::Instance().FadeIn(LoadingScreenManager::BATTLE_STEPS,
                                            [data = std::make_shared<Model::KrelData>(*record)] {
                                                ::UI::TitleScreenController::FadeOut();
                                                GameModeManager::Instance().SetMode(GameModeType::KrelMode, data);
                                            });
}

// Launch is taken by value because the routine may pause for the match and outlive the caller's
// object.
Engine::Routine KrelScreen::Enter(Launch launch)
{
    developerBattle.WriteSaveData();
    const auto record = std::make_shared<Model::KrelData>(developerBattle.BuildRecord(launch.random));
    record->sandboxMode = launch.sandbox;

    if (launch.pvp) {
        AwaitedMatch found;
        RequestMatch(found);
        const auto [error, match] = co_await found;
        if (!match)
            co_return OnNoMatch(record);
        record->gameType = match->isAsync ? Model::GameTypes::PVE : Model::GameTypes::PVP;
        record->matchId = match->matchId;
    }

    // A launch with only menuFlow set, as RejoinOrEnter makes, skips the match request above and
    // gets the first battle if its sequence starts, else the menu.
    if (!launch.menuFlow)
        GameModeManager::Instance().SetMode(GameModeType::KrelMode, record);
    else if (Neighbour<ITutorial>().CheckAndStartSequence("fte_battle_01", false))
        co_await EnterFirstBattle(record);
    else
        EnterMenu(record);
}

Engine::Routine KrelScreen::EnterFirstBattle(Record record)
{
    Setup::menuFlow = true;
    AwaitedMatch found;
    RequestMatch(found);
    Engine::Port<Attribution>::Get().Track(Attribution::Milestone::TUTORIAL_START);
    Engine::Port<Engine::Analytics>::Get().LogEvent(Constants::ANALYTICS_TUTORIAL_START, {});
    const auto [error, match] = co_await found;
    if (!match)
        co_return OnNoMatch(record);

    const CardManager& cards = CardManager::Instance();
    record->gameType = Model::GameTypes::PVE;
    record->matchId = match->matchId;
    record->isAsync = match->isAsync;
    record->opponent = match->opponent;
    record->player = match->pc;
    // These must come after the assignment of match->pc, which replaces the whole player and with
    // it any cards set earlier.
    record->player.cards = cards.GetEquippedCards();
    record->player.towers = cards.GetEquippedTowers();
    record->player.specials = cards.GetEquippedAbilities();

    const auto gamedata = Gamedata::CurrentGamedata();
    const Gamedata::PvpLeagueData* league = Gamedata::GetPlayerLeague(*gamedata);
    record->levelId = league ? league->levelId : Gamedata::GetRandomLevelID(*gamedata);
    if (const Gamedata::FTEBattleData* lesson = Gamedata::FindByPK(gamedata->fteBattles, 1))
        record->battleMode = lesson->gameMode;
    GameModeManager::Instance().SetMode(GameModeType::KrelMode, record);
}

} // namespace Krel

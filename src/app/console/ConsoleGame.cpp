/*
 * Plays one match without a screen and turns its course into an exit code. Run waits for the
 * login, rejoins a running match or asks for a new one, and leaves the rest to PlayMatch. That
 * sets up the battle with its narrator and player, then waits for hasEnded, which OnBattleEvent
 * sets along with isReported. ReturnToTitle drops the waiting routines and starts over. End leaves
 * the exit code that the loop in main's program waits for.
 */
#include "app/console/ConsoleGame.h"

#include "app/MatchEntry.h"
#include "app/console/AutoPlayer.h"
#include "app/console/MatchNarrator.h"
#include "battle/events/EventManager.h"
#include "data/player/SelectedDeck.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/World.h"
#include "engine/time/Awaited.h"
#include "foundation/ServiceLocator.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/match/KrelPVPService.h"

#include <cstdio>
#include <fstream>

namespace Krel {

using namespace Tzor::Client;
using Tzor::Trevane::Localize;
using Tzor::Trevane::Services::ServiceLocator;

namespace {

using FoundMatch = std::optional<Model::KrelMatchFoundResponse>;

KrelPVPService& MatchService()
{
    return ClientManager::Instance().Get<KrelPVPService>();
}

void Tell(const std::string& line)
{
    std::puts(line.c_str());
    std::fflush(stdout);
}

const char* Outcome(KrelGame::GameResults result)
{
    // The result's number is the index, so this order has to match GameResults.
    static constexpr const char* OUTCOMES[] = {"lost", "won", "drawn"};
    return OUTCOMES[static_cast<int>(result)];
}

} // namespace

ConsoleGame::ConsoleGame()
{
    ServiceLocator::Register<IClientDisplay>(*this);
    ServiceLocator::Register<IGameMode>(*this);
}

ConsoleGame::~ConsoleGame()
{
    ServiceLocator::Unregister<IGameMode>(*this);
    ServiceLocator::Unregister<IClientDisplay>(*this);
}

void ConsoleGame::ShowAlert(const ClientAlert& alert)
{
    Tell(Localize(alert.message));
    // Other alerts are only printed, and the game goes on.
    if (alert.isCritical)
        End(1);
}

// If a battle was running, ClientErrorManager has already ended it. The next login leads back into its match.
void ConsoleGame::ReturnToTitle(std::function<void()>)
{
    // Comes first, or the old Run or PlayMatch would go on beside the new one. isSignedIn is
    // cleared before Begin, since Run would otherwise not wait for the new login.
    StopRoutines();
    isSignedIn = false;
    Begin(); // logs in
}

void ConsoleGame::AppendLoginLog(const std::string& text)
{
    Tell(Localize(text));
}

Engine::Routine ConsoleGame::Run()
{
    ClientManager::Instance().Connect();
    co_await Engine::Until([this] { return isSignedIn; });
    const Model::User* user = ClientManager::Instance().User();
    Tell(fmt::format("signed in as {}", user ? user->nickname.value_or("") : ""));

    Engine::Awaited<std::optional<KrelData>> running;
    FindRunningMatch(running);
    if (const auto [record] = co_await running; record) {
        Tell("back in the match that was running");
        // PlayMatch sets the exit code itself, so Run has nothing left to do afterwards.
        co_await PlayMatch(*record);
        co_return;
    }

    Engine::Awaited<Error, FoundMatch> found;
    if (battleSpeed == 1) {
        Tell("looking for an opponent");
        RequestMatch(found);
    } else { // only training matches may run faster than real time
        ClientManager::Instance().Get<MatchSearch>().SendTrainingMatchRequest(MatchRequestForSelectedDeck(), found);
    }
    const auto [error, match] = co_await found;
    // The match decides, not the error, which only adds to the message and may be absent.
    if (!match) {
        Tell(fmt::format("no match: {}", error ? Localize(error->message) : ""));
        End(1);
        co_return;
    }
    co_await PlayMatch(BuildDataFromResponse(*match, false));
}

Engine::Routine ConsoleGame::PlayMatch(KrelData record)
{
    Engine::SceneObject& object = Engine::World::Instance().Create("KrelGame");
    auto& battle = object.Add<KrelGame>();
    // No room has been joined at this point, so a failure has none to leave.
    if (!battle.Init(std::move(record))) {
        End(1);
        co_return;
    }
    // A rejoined match may be of another type even if a faster clock was asked for; it then keeps
    // its own speed.
    if (battle.GameType() == Model::GameTypes::PVE)
        battle.Clock().speed = battleSpeed;
    // Narrator, player and listener are in place before StartIntro and JoinMatchRoom, so that they
    // don't miss the beginning.
    object.Add<MatchNarrator>().Follow(battle);
    object.Add<AutoPlayer>().battle = &battle;

    hasEnded = false; // an earlier match may have set it, right before the connection was lost
    EventManager::Instance().RegisterListener<BattleHudEvent>({this, &ConsoleGame::OnBattleEvent});
    battle.StartIntro();
    MatchService().JoinMatchRoom();
    co_await Engine::Until([this] { return hasEnded; });

    Tell(fmt::format("{}, {} : {}", Outcome(battle.GameResult()), battle.Player().Score(), battle.Opponent().Score()));
    // Lets the final states of two runs be compared.
    Tell(fmt::format("tick {}, digest {:016x}", battle.Simulation().TotalTicks(), battle.Simulation().Digest()));
    // Has to come before CleanUp, because it reads the battle.
    const bool isSaved = SaveReplay(battle);
    MatchService().LeaveMatchRoom();
    battle.CleanUp();
    // 0 means that the server took the result and that a replay, if wanted, was written; a lost
    // match gives 0, too.
    End(isSaved && isReported ? 0 : 1);
}

void ConsoleGame::OnBattleEvent(const BattleHudEvent& event)
{
    if (event.eventType != BattleHudEvent::EventTypes::BATTLE_END)
        return;
    // The type is checked first, because std::get throws if the event carries anything but a
    // MatchResponse.
    const MatchResponse& response = std::get<MatchResponse>(event.config);
    hasEnded = true;
    isReported = static_cast<bool>(response);
    Tell(response ? "the server has the result" : "the server didn't take the result");
}

bool ConsoleGame::SaveReplay(const KrelGame& battle) const
{
    // No replay was asked for, which counts as success.
    if (replayFile.empty())
        return true;
    std::ofstream file(replayFile);
    file << battle.SerializedGameData();
    // Flushing writes out what is still buffered, so a full disk is noticed here, as is a file
    // that couldn't be opened.
    if (!file.flush())
        Tell(fmt::format("the replay can't be written to {}", replayFile.string()));
    return file.good();
}

} // namespace Krel

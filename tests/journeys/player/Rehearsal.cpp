#include "Rehearsal.h"

#include "battle/Coordinates.h"
#include "foundation/Neighbour.h"
#include "modes/GameModeManager.h"
#include "net/neighbours/IGameMode.h"
#include "simulation/SandboxAISystemHelper.h"

namespace Journeys {

using namespace Tzor::Client;
using Tzor::Simulation::SandboxAISystemHelper;

Krel::KrelData Rehearsal::Record()
{
    Krel::KrelData record = Krel::NewBattleRecord();
    record.battleMode = Gamedata::DataBattleMode::TESTING_2;
    record.levelId = "sc_lvl_ford_merged";
    record.matchId = "rehearsal";
    record.forceClientSlot = true;
    for (const char* id : {"card_thornguard", "card_acorn_slingers", "card_dusk_moths", "card_mossback",
                           "card_hailburst", "card_needlepost", "card_emberants", "card_frostcap"})
        record.player.cards.push_back(std::make_shared<Model::UserCard>(Model::UserCard{id, 1}));
    record.opponent.cards = record.player.cards;
    record.player.nickname = "Bramble";
    record.opponent.nickname = "Thistle";
    return record;
}

Rehearsal::Rehearsal(TestPlayer& player, const Krel::KrelData& record) : player(player)
{
    SandboxAISystemHelper::BotInactive = true;
    const Engine::Handle before = Krel::KrelGame::Existing();
    Neighbour<IGameMode>().StartBattle(record);
    player.WaitUntil(
        [&] {
            const Krel::KrelGame* game = Krel::KrelGame::Existing();
            return game && !before && game->GameState() == Krel::KrelGame::GameStates::RUNNING;
        },
        "the battle");
}

Rehearsal::~Rehearsal()
{
    SandboxAISystemHelper::BotInactive = false;
}

void Rehearsal::FillMana()
{
    auto snapshot = Match().CreateSnapshot();
    for (auto& side : snapshot.standing.players)
        side.energy = 10;
    Match().RestoreAISystemState(snapshot);
}

void Rehearsal::Play(int team, const std::string& cardId, glm::vec2 place)
{
    const int slot = Match().TeamToSlot(team);
    const int cost = Match().GameDataProvider().GetCardModel(cardId)->cost;
    player.WaitUntil([&] { return Match().GetEnergy(slot) >= cost; }, "mana for " + cardId);
    const auto position = Krel::WorldToPosition({place.x, 0, place.y});
    const int tick = Match().TotalTicks() + 1;
    Match().AddAISystemCommand(Match().NewUseCardCommand(slot, 1, cardId, tick, 0, position.x, position.y));
    player.WaitUntil([&] { return Match().TotalTicks() > tick + 1; }, "the play of " + cardId);
}

} // namespace Journeys

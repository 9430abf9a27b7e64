// The tutorial's battles, played by simulated beginners: they must win, but should have to fight for it.

#include "data/gamedata/Cards.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/LoadContent.h"
#include "data/gamedata/TableLookup.h"
#include "data/simulation/MatchSetUp.h"
#include "server/matches/BotOpponents.h"
#include "server/records/Account.h"
#include "server/rules/NewPlayer.h"
#include "simulation/match/AICardLoadout.h"
#include "simulation/match/AIWorld.h"
#include "simulation/maths/SeededRandom.h"
#include "support/Folders.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>

using namespace Tzor;
using Simulation::AISystem;
using Simulation::AIWorld;

namespace {

// A simulated player who, after each card, waits for these seconds and until there is this much mana.
struct Beginner
{
    int secondsBetweenCards;
    int leastMana;
    bool defends; // blocks enemies who have crossed the river, and otherwise attacks on the left; false: plays anywhere
};

struct Outcome
{
    int wins = 0;
    int hits = 0; // battles in which the player's towers lost health
};

class Lessons : public testing::Test
{
protected:
    // Sets up the given lesson for a new player in slot 0 and a dealt rival in slot 1. The number
    // goes into the match id alone; Play takes the same number as its seed.
    std::unique_ptr<AISystem> Start(int lesson, int number) const
    {
        Server::Account player;
        player.id = "beginner";
        SetUpNewPlayer(player, gamedata);
        // Lesson 1 belongs to a player with 0 wins, lesson 3 to one with 2. This must be set
        // before the rival's deck is drawn from the account, and it agrees with the wins given to
        // CreateMatch.
        player.stat.Change().totalWins = lesson - 1;
        Client::Model::KrelData record{.gameType = Client::Model::GameTypes::PVE,
                                       .battleMode = Client::Gamedata::FindByPK(gamedata.fteBattles, lesson)->gameMode,
                                       .matchId = fmt::format("lesson {} of {}", lesson, number)};
        for (const std::string& id : player.deck->userDecks.at(0)->cards)
            record.player.cards.push_back(std::make_shared<Client::Model::UserCard>(Client::Model::UserCard{id, 1}));
        record.opponent.cards =
            Server::DealRivalCards(gamedata, Server::DrawRivalDeck(gamedata, player)->cards, player.stat->trophies);
        auto match = CreateMatch(gamedata, "content", record, 0, lesson - 1);
        for (int slot : {0, 1})
            Client::Gamedata::AddTowers(*match, slot, {}, 1);
        EXPECT_EQ(match->SetUpError(), "");
        return match;
    }

    // Adds up the health of team 0's agents with a positive objective. The others, which
    // ChooseCell treats as units, are left out.
    static int TowerHealth(const AISystem& match)
    {
        int health = 0;
        for (const auto& agent : match.GetAllRegistersByTeam(0))
            health += agent.Objective() > 0 ? agent.Health() : 0;
        return health;
    }

    // Gives a grid cell, which Play turns into simulation coordinates. A low y is the beginner's
    // own side, so units are dropped in lower rows than spells.
    static Simulation::IntVector2 ChooseCell(const AISystem& match, const Beginner& beginner, bool isSpell,
                                             Simulation::SeededRandom& random)
    {
        if (isSpell)
            return {random.Next(2, 16), random.Next(18, 26)};
        if (!beginner.defends)
            return {random.Next(2, 16), random.Next(5, 14)};
        // The first intruder in the register's order decides, not the nearest one. Its position is
        // divided down to a cell and the column kept within 2 to 15, so an enemy in column 0 is
        // met at column 2.
        for (const auto& agent : match.GetAllRegistersByTeam(1))
            if (agent.Objective() <= 0 && agent.PosY() < AIWorld::SIM_HALF_HEIGHT)
                return {std::clamp(agent.PosX() / AIWorld::GRID_RESOLUTION, 2, 15), 9};
        return {4, 12};
    }

    void Play(AISystem& match, const Beginner& beginner, int number, Outcome& outcome) const
    {
        // The battle's number is the seed, so the same beginner makes the same draws when a battle
        // is repeated.
        Simulation::SeededRandom random(number);
        int nextCard = 0, fullHealth = 0;
        while (Client::Gamedata::RunTick(match)) {
            // Full health is the highest sum seen over the ticks, so the towers' health need not
            // be known beforehand.
            fullHealth = std::max(fullHealth, TowerHealth(match));
            if (match.TotalTicks() < nextCard || match.GetEnergy(0) < beginner.leastMana)
                continue;
            Simulation::AICardLoadout& hand = match.Loadout(0);
            const int place = random.Next(Simulation::AICardLoadout::MAX_TRAY_COUNT);
            // An unusable place costs no pause: nextCard stays as it is, so another place can be
            // drawn on the next tick.
            if (!hand.CanUseCard(place, match.GetEnergy(0)))
                continue;
            const auto model = hand.GetCardFromTray(place)->model;
            const bool isSpell = model->cardType == GameplayCommon::CardTypes::SPELL;
            const auto position = AIWorld::SnapToGrid(ChooseCell(match, beginner, isSpell, random));
            match.AddAISystemCommand(
                match.NewUseCardCommand(0, 1, model->id, match.TotalTicks(), 0, position.x, position.y));
            hand.UseCard(model->id);
            hand.LoadCard();
            nextCard = match.TotalTicks() + AISystem::SecondsToTicks(beginner.secondsBetweenCards);
        }
        // A draw counts as no win.
        outcome.wins += match.Score(0) > match.Score(1);
        outcome.hits += TowerHealth(match) < fullHealth;
    }

    const std::shared_ptr<const Client::Gamedata::GamedataWrapper> tables =
        Client::Gamedata::LoadGamedata(Client::Gamedata::LoadContent(SourcePath("content")).gamedata);
    // Refers into the tables, so it must be declared after them: members are initialised in the
    // order of their declaration.
    const Client::Gamedata::GamedataWrapper& gamedata = *tables;
};

} // namespace

TEST_F(Lessons, AreWonByBeginnersButNotForNothing)
{
    constexpr int BATTLES = 60;
    constexpr Beginner CARELESS{8, 7, false}, CAREFUL{5, 6, true};
    for (int lesson : {1, 2, 3}) {
        Outcome careless, careful;
        for (int number = 0; number < BATTLES; ++number) {
            Play(*Start(lesson, number), CARELESS, number, careless);
            Play(*Start(lesson, number), CAREFUL, number, careful);
        }
        const std::string numbers = fmt::format("lesson {}: {} and {} wins, {} and {} hits", lesson, careless.wins,
                                                careful.wins, careless.hits, careful.hits);
        // Of 60 battles, the careless beginner must win at least 54 and the careful one 57.
        EXPECT_GE(careless.wins, BATTLES * 9 / 10) << numbers;
        EXPECT_GE(careful.wins, BATTLES * 19 / 20) << numbers;
        // The first lesson may pass without a scratch. In the later ones, the careful player's
        // towers must be hit in at least 20 of the 60 battles.
        if (lesson > 1) {
            EXPECT_GE(careful.hits, BATTLES / 3) << numbers;
        }
    }
}

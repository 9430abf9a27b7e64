#pragma once
// A test player who fights: it gets into battles, and knows the cells of the arena and the cards of its hand.

#include "TestPlayer.h"
#include "battle/game/KrelGame.h"
#include "ui/battle/hud/BattleModeHudController.h"

namespace Journeys {

constexpr char RESULT_SCREEN[] = "*PostBattleScreen"; // shown once a battle has ended

// The rules of a test's battles, in place of those of the game's content.
struct BattleRules
{
    int seconds = 180;
    int overtime = 60;
    int startMana = 10;
    int abilitySeconds = 8;
    bool botPlays = false;
    bool areLessonsJudged = true; // else the server only stores which lessons the client has completed
};

class Fighter : public TestPlayer
{
public:
    using Cell = Tzor::Simulation::IntVector2;

    explicit Fighter(BattleRules rules = {}, PlayerOptions options = {});
    ~Fighter();

    void RequestBattle(bool training = false); // from the menu
    void Search(bool training = false);        // the same, and waits for the battle
    void WaitForBattle();                      // until it is loaded and its intro begins
    void WaitForCards();                       // until the hand has been dealt
    void StartInBattle();                      // starts the game, searches and waits for the cards

    Krel::KrelGame& Game() const { return Krel::KrelGame::Instance(); }
    Tzor::Simulation::AISystem& Match() const { return Game().Simulation(); }
    Krel::UI::BattleModeHudController& Hud() const;
    Krel::UI::BattleHudLoadoutSlot& Slot(int index) const { return *Hud().Hand().TrayCards()[index]; }
    int TroopSlot(int besides = -1) const; // of the cheapest troop in the hand; slot `besides` doesn't count

    glm::vec2 PlaceOfSlot(int index) const; // unlike PlaceOf, this doesn't wait
    glm::vec2 PlaceOfCell(Cell cell) const;
    void DragCard(int index, Cell cell) { DragBetween(PlaceOfSlot(index), PlaceOfCell(cell)); }
    void WaitForMana(int amount);
    void Attack(Cell lane);   // plays a card that can be paid for; waits a moment if there is none
    void AttackUntilTheEnd(); // returns when the result is on the screen
    void LeaveResult();       // returns to the menu

    // The plays of both sides that the match has received.
    std::vector<Tzor::Simulation::UseCardAISystemCommand> Plays() const;
};

// A troop that is put here takes the bridge on that side.
inline constexpr Fighter::Cell LEFT_LANE{3, 12}, RIGHT_LANE{14, 12};

} // namespace Journeys

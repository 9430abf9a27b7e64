#pragma once
// A test player without a plan: it taps, drags, types and presses back at random, is paused and started again, and
// meets a server that delays, loses, repeats, refuses and stops. The seed also decides whether it is a new player or
// the veteran, with or without a guild.
//
// It fails for the same reasons as every journey (TestPlayer.h), and also if a screen takes no input for longer than
// any time-out, or if the top bar differs from the server's balances when no request is under way.
//
// A seed repeats the player's choices and the server's dice. Ids and the order among threads still differ, so two runs
// with one seed can differ after a while.

#include "Fighter.h"

#include <deque>
#include <random>

namespace Journeys {

class Wanderer : public Fighter
{
public:
    using Visits = std::map<std::string, int>; // the number of actions in each window, by its name

    // The server stores its players in the folder, which must outlive the wanderer.
    Wanderer(uint32_t seed, const std::filesystem::path& serverFolder, bool draws);

    // Takes this many actions. Now and then, and at the end, returns to the hub and compares the balances in the top
    // bar with the server's.
    void Wander(int actions);

    const Visits& Visited() const { return visits; }
    int Actions() const { return actionsTaken; }
    int Comparisons() const { return comparisons; } // how often the balances were compared
    std::string Trail() const;                      // the last actions, one a line, and the open windows

private:
    struct Action
    {
        int weight;
        void (Wanderer::*act)();
    };

    void UseTheScreen();
    void Act(std::span<const Action> actions);
    void Linger();
    void Pass(double seconds);
    void Note(std::string line);

    void TapTarget();
    void HoldTarget();
    void DragTarget();
    void TapAnywhere();
    void TurnWheel();
    void TypeSomething();
    void GoBack();

    void ChangeNetwork();
    void CutSockets();
    void Pause();
    void Restart();
    void RestartServer();

    int Reluctance(const std::string& kind);
    std::optional<glm::vec2> Aim(std::string_view verb, bool wantsDrag = false);
    void CalmDown();
    bool IsInTheOpenHub() const;
    bool CompareBalances();

    int Below(int count) { return static_cast<int>(random() % count); }
    bool OneIn(int count) { return Below(count) == 0; }
    glm::vec2 Anywhere();

    std::mt19937 random;
    const bool isVeteran;
    double lastInputTime = 0;           // when something on the screen last took input
    std::map<std::string, int> touches; // how many, by the target's name: "parent/target"
    std::deque<std::string> trail;
    Visits visits;
    int actionsTaken = 0;
    int comparisons = 0;
};

// The environment variable as a number; `otherwise` if it isn't set.
int NumberFromEnvironment(const char* name, int otherwise);

} // namespace Journeys

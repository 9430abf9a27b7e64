#pragma once
// Fetches what the game needs after the login, before it can begin: game data, language, inventory, settings, store.
// Made for one login.

#include "engine/time/Routine.h"
#include "net/requests/Answer.h"

namespace Tzor::Client {

class ClientManager;

class BootDownloads
{
public:
    explicit BootDownloads(ClientManager& manager) : manager(manager) {}

    // This object must outlive the routine.
    Engine::Routine Run();

private:
    using Step = std::function<void(Done callback)>;

    // Runs a step and names it on the title screen. Does nothing once a step has failed.
    Engine::Routine Await(const char* title, Step step);

    Step DownloadGamedata() const;
    void QueryAchievementsAndGifts() const;
    void Finish() const;
    void StartFirebaseLogging() const;

    ClientManager& manager;
    bool hasFailed = false;
};

} // namespace Tzor::Client

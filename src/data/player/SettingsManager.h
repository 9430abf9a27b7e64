#pragma once
// The settings that the server keeps for the player: volumes, completed steps of the tutorial, whether they have rated
// the game. Made once at start-up, after ClientManager; main thread only. It holds defaults until the server's settings
// arrive.

#include "engine/SingleInstance.h"
#include "engine/scene/Handle.h"
#include "model/player/UserSettings.h"
#include "net/neighbours/ISettings.h"

#include <memory>
#include <string>
#include <vector>

namespace Krel {

class SettingsManager : public Engine::SingleInstance<SettingsManager>,
                        public Engine::Tracked,
                        public Tzor::Client::ISettings
{
public:
    using UserSettings = Tzor::Client::Model::UserSettings;

    SettingsManager();
    ~SettingsManager() override;
    SettingsManager(const SettingsManager&) = delete;

    UserSettings settings; // to change the options, change them here and call SaveOptions

    void GetSettings(Tzor::Client::Done callback) override;
    void SaveOptions();
    void CompleteRateMyApp();

    // Completed steps of the tutorial, the earliest first. The server's list replaces this one.
    const std::vector<std::string>& GetCompletedFteIds() const { return completedFteIds; }
    bool HasCompletedStep(std::string_view tutorialStep) const override;
    void AddIdToCompletedFTEs(const std::string& id);
    void BatchUpdateFTE(Tzor::Client::Done callback);

    void Clear() override; // forgets the completed steps; called before the player logs in again

private:
    std::vector<std::string> completedFteIds;
    int openSaves = 0;          // calls of SaveOptions that the server hasn't answered
    bool mustSaveAgain = false; // the server may not have the latest options
    std::string owner;          // the id of the player for whom GetSettings was answered last
    int updates = 0;            // the number of calls of BatchUpdateFTE; only the answer to the last one is used
};

} // namespace Krel

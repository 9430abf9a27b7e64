#pragma once
// The settings that the server keeps for the player: volumes, completed steps of the tutorial, whether they have rated
// the game. Made once at start-up, after ClientManager; main thread only. Defaults until the server's have arrived.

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

    UserSettings settings; // change the options here, then save them

    void GetSettings(Tzor::Client::Done callback) override;
    void SaveOptions() const;
    void CompleteRateMyApp();

    // Steps of the tutorial, in the order in which they were completed. The server's list replaces this one.
    const std::vector<std::string>& GetCompletedFteIds() const { return completedFteIds; }
    bool HasCompletedStep(std::string_view tutorialStep) const override;
    void AddIdToCompletedFTEs(const std::string& id);
    void BatchUpdateFTE(Tzor::Client::Done callback);

    void Clear() override; // the player has left: forgets the completed steps

private:
    std::vector<std::string> completedFteIds;
    int updates = 0; // of the steps, sent so far
};

} // namespace Krel

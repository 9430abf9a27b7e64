#pragma once
// Components of our other games. Start-up waits for them, as for every ClientListener.

#include "engine/scene/Singleton.h"
#include "model/player/UserStat.h"
#include "net/client/ClientListener.h"

#include <optional>

namespace Tzor::Client {

class StatsManager : public Engine::Singleton<StatsManager, ClientListener>
{
public:
    const Model::UserStat* Stat() const { return stat ? &*stat : nullptr; } // null before the first update
    void OnStatsUpdate(const Model::UserStat& update) { stat = update; }

private:
    std::optional<Model::UserStat> stat;
};

class ProfileManager : public Engine::Singleton<ProfileManager, ClientListener>
{
};

} // namespace Tzor::Client

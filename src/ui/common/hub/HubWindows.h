#pragma once
// The windows that are opened by code that doesn't know their classes: by the hub, and by folders on lower floors (see
// ARCHITECTURE.md). The class on the root of each template implements the interface that names its path.

#include "engine/scene/SceneObject.h"

#include <functional>
#include <string>

namespace Tzor::Client::Gamedata {
struct PvpLeagueData;
struct SeasonTiersData;
} // namespace Tzor::Client::Gamedata

namespace Tzor::Client::Model {
struct Gift;
struct Guild;
struct KrelMatchFoundResponse;
} // namespace Tzor::Client::Model

namespace Krel::UI {

// Opens the window on the POPUP layer. If it can't be opened, logs an error and returns null.
Engine::SceneObject* OpenPopup(std::string_view path);

template <class T> T* OpenPopup(std::string_view path = T::PATH)
{
    Engine::SceneObject* window = OpenPopup(path);
    return window ? window->Get<T>() : nullptr;
}

// Opens the profile of the player with this nickname or id.
void OpenPlayerProfile(std::string playerId, bool showGuildManagementControls = false, bool showClanButton = true);

class IPlayerInfoPopup
{
public:
    static constexpr char PATH[] = "Krel/2.0_MainHub/Guilds/6.8_PlayerInfo";
    virtual ~IPlayerInfoPopup() = default;
    virtual void Init(std::string playerId, bool showGuildManagementControls, bool showClanButton) = 0;
};

struct LevelUpConfig
{
    int oldLevel = 0;
    int newLevel = 0;
};

class IPlayerLevelUpPopup
{
public:
    static constexpr char PATH[] = "Krel/3.0_DeckManagement/3.2_PlayerLevelUp";
    virtual ~IPlayerLevelUpPopup() = default;
    virtual void Init(LevelUpConfig config) = 0;
};

class IGuildInfoPopup
{
public:
    static constexpr char PATH[] = "Krel/2.0_MainHub/Guilds/6.6_GuildInfo";
    virtual ~IGuildInfoPopup() = default;
    virtual void Init(const Tzor::Client::Model::Guild& guild) = 0;
};

class ILeaderboardsPopup
{
public:
    static constexpr char PATH[] = "Krel/Leaderboards/9.1_Leaderboards";
    virtual ~ILeaderboardsPopup() = default;
    virtual void ShowGlobalRanking(bool ofGuilds) = 0; // false: the ranking of players
};

class ISeasonResultsPopup
{
public:
    static constexpr char PATH[] = "Krel/5.0_Messaging/SeasonsResults";
    virtual ~ISeasonResultsPopup() = default;
    virtual void Init(const Tzor::Client::Model::Gift& gift, std::function<void()> onComplete) = 0;
};

class IArenaListPopup
{
public:
    static constexpr char PATH[] = "Krel/2.0_MainHub/2.3.1_SearchArenaList";
    virtual ~IArenaListPopup() = default;
    virtual void Init(int league, std::string tierId, std::function<void()> onClose) = 0;

    // Shows how the player moves from the previous league and tier to the new ones.
    virtual void Init(int previousLeague, int league, std::string previousTierId, std::string tierId, bool showUnlocks,
                      std::function<void()> onClose) = 0;
};

class IBattleConfirmPopup
{
public:
    static constexpr char PATH[] = "Krel/2.0_MainHub/2.1.1_BattleConfirm";
    virtual ~IBattleConfirmPopup() = default;
    virtual void Init(std::function<void()> onConfirm) = 0;
};

class ISearchOpponentPopup
{
public:
    static constexpr char PATH[] = "Krel/2.0_MainHub/MainHubTabs/SearchForOpponents";
    virtual ~ISearchOpponentPopup() = default;

    // `league` and `tier` may be null. Keep no pointer to them after the call.
    virtual void Init(const Tzor::Client::Gamedata::PvpLeagueData* league,
                      const Tzor::Client::Gamedata::SeasonTiersData* tier,
                      std::function<void(const Tzor::Client::Model::KrelMatchFoundResponse&)> onMatchFound,
                      std::function<void()> onCancel, bool isTournament) = 0;
};

} // namespace Krel::UI

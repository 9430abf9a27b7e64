#pragma once
// The league and tier that trophies lead to, and the contents of leagues, tiers and events.

#include "model/gamedata/GamedataWrapper.h"

#include <string_view>

namespace Tzor::Client::Gamedata {

// The cards that players can get from this league on.
std::vector<std::string> GetCardUnlocks(const GamedataWrapper& gamedata, const PvpLeagueData& league);

std::vector<std::string> GetAllLevelIDs(const GamedataWrapper& gamedata); // the level of each league that has one
std::string GetRandomLevelID(const GamedataWrapper& gamedata);

// The league with this number, which isn't its index in the table; null if there is none.
const PvpLeagueData* GetLeagueByIndex(const GamedataWrapper& gamedata, int number);
std::string GetNameForLeagueNumber(const GamedataWrapper& gamedata, int number); // a text id, or empty
int GetLastLeagueIndex(const GamedataWrapper& gamedata);
// Null only if there are no leagues: even trophies below the first threshold give a league, namely the last one.
const PvpLeagueData* GetLeagueByTrophies(const GamedataWrapper& gamedata, int trophies);

// Null for trophies below the first tier.
const SeasonTiersData* GetTierByTrophies(const GamedataWrapper& gamedata, int trophies);
// Tiers continue the numbers of the leagues: the first tier comes right after the last league. An unknown tier counts
// as the first.
int GetLeagueIndexForTierId(const GamedataWrapper& gamedata, std::string_view tierId);

// The trophies with which a player of this tier and level begins the next season. If the result is below 1, they keep
// their trophies.
int GetSeasonResetValue(const GamedataWrapper& gamedata, const SeasonTiersData& tier, int level);

// The league and the tier of the signed-in player; null before the login. Below the first tier, the tier is null too.
const PvpLeagueData* GetPlayerLeague(const GamedataWrapper& gamedata);
const SeasonTiersData* GetPlayerTier(const GamedataWrapper& gamedata);

// Sorted by rank.
std::vector<const LiveOpsEventRewardData*> GetRewardsForEventId(const GamedataWrapper& gamedata, std::string_view id);

// All info pages whose ids have this prefix.
std::vector<const EventInfoData*> GetEventInfo(const GamedataWrapper& gamedata, std::string_view prefix);

} // namespace Tzor::Client::Gamedata

/*
 * Checks that no turn-based match record lists a member twice; a new record is covered only once
 * added here.
 */
#include "extras/model/match/TurnBasedMatch.h"

#include "../../../model/DistinctMembers.h"

TEST(TurnBasedMatch, ListsEachMemberOnce)
{
    using namespace Tzor::Client::ServiceRecords;
    ExpectDistinctMembers<PVPAction, MatchFoundResponse, MatchReconnectMessage, StartGameMessage,
                          PVPMatchCompleteResponse, PlayerTimeoutMessage, TargetMessage, PlayerEmoteMessage>();
}

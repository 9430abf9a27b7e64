#pragma once
// What a finished match brought.

#include "model/gamedata/BaseGameData.h"
#include "json/Fields.h"

#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

struct PVPMatchCompleteResponse
{
    std::string matchId;
    std::optional<std::vector<Gamedata::GamedataKeyValueStringInteger>> drops; // by item
    int trophyDelta = 0;
    bool dropsRewarded = false;
    int starsReceived = 0;
    int dailyRewards = -1;     // battle rewards left today; negative: as before
    bool isTournament = false; // the client knows it by the request

    template <class F> static void Fields(F& f)
    {
        f("match_id", &PVPMatchCompleteResponse::matchId);
        f("drops", &PVPMatchCompleteResponse::drops);
        f("trophy_delta", &PVPMatchCompleteResponse::trophyDelta);
        f("received", &PVPMatchCompleteResponse::dropsRewarded);
        f("stars_received", &PVPMatchCompleteResponse::starsReceived);
        f("daily_rewards", &PVPMatchCompleteResponse::dailyRewards);
        f.Unserialised(&PVPMatchCompleteResponse::isTournament);
    }
};

} // namespace Tzor::Client::Model

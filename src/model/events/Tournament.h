#pragma once
// Draft tournaments: the player puts a deck together from cards that they are offered, and plays until they have lost
// too often. Replies change the Tournament in place, for the screens that hold it.

#include "model/player/Card.h"
#include "model/store/ProductDrop.h"
#include "json/Fields.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

struct TournamentConfig
{
    std::string id;
    std::string gamedataId; // a row of the tournaments table
    int startTime = 0;      // UTC seconds
    int endTime = 0;

    template <class F> static void Fields(F& f)
    {
        f("_id", &TournamentConfig::id);
        f("gamedata_id", &TournamentConfig::gamedataId);
        f("start_time", &TournamentConfig::startTime);
        f("end_time", &TournamentConfig::endTime);
    }
};

struct Tournament
{
    enum class CardTypes
    {
        TOWER,
        SPECIAL,
        CARD,
    };

    std::string activeTournamentId;                                    // a row of the tournaments table
    std::string instanceTournamentId;                                  // a TournamentConfig::id
    std::optional<std::vector<TournamentConfig>> availableTournaments; // if absent, the list stays as it was
    std::vector<std::string> draftCardOptions;
    std::optional<UserCards> loadout;
    int wins = 0;
    int losses = 0;
    bool completed = false;
    std::map<std::string, int> winsClaimed; // the most wins that were rewarded so far, by TournamentConfig::id

    template <class F> static void Fields(F& f)
    {
        f("a_id", &Tournament::activeTournamentId);
        f("i_id", &Tournament::instanceTournamentId);
        f("available_tournaments", &Tournament::availableTournaments);
        f("draft_card_options", &Tournament::draftCardOptions);
        f("loadout", &Tournament::loadout);
        f("wins", &Tournament::wins);
        f("losses", &Tournament::losses);
        f("completed", &Tournament::completed);
        f("i_wins_claimed", &Tournament::winsClaimed);
    }
};

struct TournamentClaimRewardResponse
{
    std::shared_ptr<Tournament> tournament; // as it is after the claim
    std::optional<ProductDropWrapper> drops;

    template <class F> static void Fields(F& f)
    {
        f("tournament", &TournamentClaimRewardResponse::tournament);
        f("drops", &TournamentClaimRewardResponse::drops);
    }
};

} // namespace Tzor::Client::Model

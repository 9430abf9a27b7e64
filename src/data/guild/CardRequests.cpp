/*
 * Answers questions about a card request in the chat from the message, the current player and the
 * game data. The limit on donations comes from the player's league and the card's rarity, and is
 * compared with the player's own entries among the message's donors. Nothing is stored here, so
 * each call reads the current state.
 */
#include "data/guild/CardRequests.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/Leagues.h"
#include "data/gamedata/TableLookup.h"
#include "foundation/Neighbour.h"
#include "foundation/text/TimeText.h"
#include "net/client/ClientManager.h"
#include "net/neighbours/ICards.h"

#include <algorithm>

namespace Tzor::Client::Model {

int GetTotalDonations(const ChatMessage& message)
{
    const User* user = ClientManager::Instance().User();
    if (!user || !user->shortHash)
        return 0;
    // A player who gave several cards is listed several times, and each entry counts.
    return static_cast<int>(std::ranges::count(message.donatedBy, *user->shortHash));
}

bool HasReachedMaxDonations(const ChatMessage& message)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    const UserStat* stat = ClientManager::Instance().UserStat();
    if (!message.payload || !message.payload->itemId || !gamedata || !stat)
        return true;
    const Gamedata::CardModel* card = Gamedata::FindByPK(gamedata->cards, *message.payload->itemId);
    const Gamedata::PvpLeagueData* league = Gamedata::GetLeagueByIndex(*gamedata, stat->league);
    if (!card || !league)
        return true;
    const auto rarity = static_cast<size_t>(card->rarity);
    // The rarity is the index into the league's amounts. A rarity beyond the list has no limit, so
    // the answer is false; a negative one becomes a huge index and ends the same way.
    return rarity < league->guildDonateAmounts.size() &&
           GetTotalDonations(message) >= league->guildDonateAmounts[rarity];
}

std::shared_ptr<UserCard> GetDonationItemCard(const ChatMessagePayload& payload)
{
    // An empty id counts as no id, and the cards aren't asked.
    return payload.itemId && !payload.itemId->empty() ? Neighbour<ICards>().GetUserCardById(*payload.itemId) : nullptr;
}

std::string GetTimeStampInDeltaTextFormat(int64_t timestampMs)
{
    // Milliseconds are cut off: the age counts from the beginning of the second.
    return Trevane::GetTimeStampInDeltaTextFormat(timestampMs / 1000 * 1000, ClientManager::Instance().GetUTCTime());
}

} // namespace Tzor::Client::Model

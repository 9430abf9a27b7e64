/*
 * Works out a player's donations to a card request, and puts the age of a message into words. The
 * donation limit is looked up by the player's league and the card's rarity, through the game data
 * that the registered provider hands out. The age is tried against a list of units from the
 * largest to the smallest, and the first that fits at least once gives the text.
 */
#include "data/guild/ChatMessages.h"

#include "data/gamedata/Leagues.h"
#include "data/gamedata/Tables.h"
#include "foundation/Providers.h"
#include "foundation/ServiceLocator.h"
#include "foundation/Text.h"
#include "net/ClientManager.h"
#include "net/neighbours/ICards.h"
#include "net/neighbours/Neighbour.h"

#include <algorithm>

namespace Tzor::Client::Model {

namespace {

using Trevane::Services::ServiceLocator;

// One step of the age, with the keys of its texts for exactly one and for more. The list must run
// from large to small, since the search stops at the first unit that fits.
struct TimeUnit
{
    int seconds;
    const char* one;
    const char* several;
};

// A month counts 30 days and a year 12 months.
constexpr TimeUnit units[] = {{31104000, "ID_YEAR_AGO", "ID_YEARS_AGO"}, {2592000, "ID_MONTH_AGO", "ID_MONTHS_AGO"},
                              {86400, "ID_DAY_AGO", "ID_DAYS_AGO"},      {3600, "ID_HOUR_AGO", "ID_HOURS_AGO"},
                              {60, "ID_MINUTE_AGO", "ID_MINUTES_AGO"},   {1, "ID_SECOND_AGO", "ID_SECONDS_AGO"}};

} // namespace

int GetTotalDonations(const ChatMessage& message)
{
    const User* user = ClientManager::Instance().User();
    if (!user || !user->shortHash)
        return 0;
    return static_cast<int>(std::ranges::count(message.donatedBy, *user->shortHash));
}

bool HasReachedMaxDonations(const ChatMessage& message)
{
    const auto* provider = ServiceLocator::Get<Trevane::Services::IGamedataProvider>();
    // Without a provider there is no game data either, and the check below then reports the limit
    // as reached.
    const auto gamedata = provider ? provider->Gamedata() : nullptr;
    const UserStat* stat = ClientManager::Instance().UserStat();
    if (!message.payload || !message.payload->itemId || !gamedata || !stat)
        return true;
    const Gamedata::CardModel* card = Gamedata::FindByPK(gamedata->cards, *message.payload->itemId);
    const Gamedata::PvpLeagueData* league = Gamedata::GetLeagueByIndex(*gamedata, stat->league);
    if (!card || !league)
        return true;
    const auto rarity = static_cast<size_t>(card->rarity);
    // Amounts are indexed by rarity. One that lies outside the list is not limited, and the size
    // check keeps it from being read.
    return rarity < league->guildDonateAmounts.size() &&
           GetTotalDonations(message) >= league->guildDonateAmounts[rarity];
}

std::shared_ptr<UserCard> GetDonationItemCard(const ChatMessagePayload& payload)
{
    return payload.itemId && !payload.itemId->empty() ? Neighbour<ICards>().GetUserCardById(*payload.itemId) : nullptr;
}

std::string GetTimeStampInDeltaTextFormat(int64_t timestampMs)
{
    // The server's time is in milliseconds and the clock's in seconds; the integer division drops
    // the fraction.
    const double elapsed = ClientManager::Instance().GetUTCTime() - static_cast<double>(timestampMs / 1000);
    for (const TimeUnit& unit : units) {
        // Whole units only: 5400 seconds are 0 days and 1 hour, so the hour is shown and the other
        // 30 minutes are dropped. Under one second, or with a time in the future, no unit fits and
        // the text is "ID_NOW".
        const auto count = static_cast<int64_t>(elapsed) / unit.seconds;
        if (count < 1)
            continue;
        const std::string text = Trevane::Localize(count == 1 ? unit.one : unit.several);
        // If the number can't be put in, the text is shown as it is.
        return Trevane::FormatText(text, {std::to_string(count)}).value_or(text);
    }
    return Trevane::Localize("ID_NOW");
}

} // namespace Tzor::Client::Model

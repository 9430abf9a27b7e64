/*
 * Fills an account that so far has only its id, which is copied into each part of it. The steps
 * build on each other: the stats give the league, the league decides which cards are owned, and
 * the decks are made from the account once it holds those cards.
 */
#include "server/rules/NewPlayer.h"

#include "data/gamedata/CardLevels.h"
#include "data/gamedata/Cards.h"
#include "data/gamedata/Leagues.h"
#include "server/Calendar.h"
#include "server/records/Accounts.h"
#include "server/rules/Decks.h"
#include "server/rules/Mailbox.h"

#include <fmt/format.h>

#include <charconv>

namespace Tzor::Server {

using namespace Client;
using Gamedata::CardModel;
using GameplayCommon::CardTypes;

namespace {

bool IsOwnedFromTheStart(const CardModel& card, int league)
{
    // The king tower is owned even if it isn't marked as available, but it too must be unlocked by
    // this league.
    return card.cardType != CardTypes::SPANWED && card.arenaUnlock <= league &&
           (Gamedata::GetAvailableType(card) == Gamedata::AvailableType::AVAILABLE || card.id == KING_TOWER);
}

} // namespace

void SetUpNewPlayer(Account& account, const Gamedata::GamedataWrapper& gamedata)
{
    const auto now = static_cast<int>(UtcSeconds());
    Model::User& user = account.user.Change();
    user.id = account.id;
    unsigned number = 0;
    // Reads up to five hex digits of the id, so an id that begins with 0001f gives Guest31, and
    // the highest number is 1048575. Without a leading hex digit it stays 0. Names may repeat.
    std::from_chars(account.id.data(), account.id.data() + std::min<size_t>(account.id.size(), 5), number, 16);
    user.nickname = fmt::format("Guest{}", number); // "Guest" tells the client that the player hasn't chosen a name
    user.shortHash = account.id.substr(0, 8);
    user.requireConsent = true;
    user.createdAt = now;
    account.settings.fte.emplace();

    auto& stat = account.stat.Change();
    const auto* league = Gamedata::GetLeagueByTrophies(gamedata, 0);
    stat = {.level = 1,
            .softCurrency = 250,
            .premiumCurrency = 100,
            .prismCurrency = 100,
            .trophies = 0,
            .guildSeasonTrophies = 0,
            .donations = 0,
            .league = league ? league->number : 0,
            .tournamentStats = Model::TournamentStats{0, 0}};
    // Has to follow the assignment above, which replaces the whole of the stats.
    stat.highestLeague = stat.league;

    auto& cards = account.cards.Change();
    cards.id = account.id;
    // Each card starts with as many duplicates as level 2 requires for its rarity; a negative
    // requirement counts as 0.
    for (const CardModel& card : gamedata.cards.items)
        if (IsOwnedFromTheStart(card, stat.league))
            cards.userCards.push_back(std::make_shared<Model::UserCard>(
                Model::UserCard{.id = card.id,
                                .level = 1,
                                .accumulated = std::max(0, Gamedata::RequiredDuplicatesForLevel(
                                                               gamedata.cardLevelRequirements, 2, card.rarity))}));

    auto& deck = account.deck.Change();
    deck.id = account.id; // the decks have no names, so the client calls them by their numbers
    for (int id = 0; id < DECKS; ++id)
        deck.userDecks.push_back(std::make_shared<Model::UserDeck>(MakeDeck(account, gamedata, {.id = id})));

    account.inventory.Change().id = account.id;
    // Can't be refused, since it brings items. Nothing is pushed, so the player finds it when the
    // mail is listed.
    PutMail(account, {.id = "welcome",
                      .subject = "ID_GIFT_WELCOME_SUBJECT",
                      .from = "ID_GIFT_FROM",
                      .message = "ID_GIFT_WELCOME_MESSAGE",
                      .items = {{"sc", 100}},
                      .timeStamp = now,
                      .type = "gift"});
}

} // namespace Tzor::Server

/*
 * Checks how a card's availability is read from its date field, and that the list of card keys
 * names each id once, in table order.
 */
#include "data/gamedata/Cards.h"

#include <gmock/gmock.h>

using namespace Tzor::Client::Gamedata;
using testing::ElementsAre;

TEST(CardsTest, SortsByAvailabilityAndType)
{
    GamedataWrapper tables;
    // Only -2, -1 and positive dates are special. Zero and any other negative number, here -7,
    // count as available.
    for (const auto& [id, date, type] : std::vector<std::tuple<const char*, int, GameplayCommon::CardTypes>>{
             {"hidden", -2, GameplayCommon::CardTypes::TOWER},
             {"unreleased", -1, GameplayCommon::CardTypes::TROOP},
             {"there", 0, GameplayCommon::CardTypes::TOWER},
             {"later", 2017010112, GameplayCommon::CardTypes::TROOP},
             {"odd", -7, GameplayCommon::CardTypes::TROOP},
             {"there", 0, GameplayCommon::CardTypes::TROOP}})
        tables.cards.items.push_back({.id = id, .availableDate = date, .cardType = type});

    std::vector<AvailableType> types;
    for (const CardModel& card : tables.cards.items)
        types.push_back(GetAvailableType(card));
    using enum AvailableType;
    EXPECT_THAT(types, ElementsAre(HIDDEN, UNRELEASED, AVAILABLE, RELEASE_DATE, AVAILABLE, AVAILABLE));
    // "there" occurs twice with different types and is listed once, at its first place. Hidden and
    // unreleased cards are not left out.
    EXPECT_THAT(GetCardKeys(tables), ElementsAre("hidden", "unreleased", "there", "later", "odd"));
}

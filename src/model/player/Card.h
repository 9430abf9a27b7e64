#pragma once
// The cards that the player owns. Replies change a UserCard in place, for the screens that hold it.

#include "json/Fields.h"

#include <memory>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

struct UserCard
{
    std::string id; // a row of the cards table
    int level = 0;
    int accumulated = 0; // duplicates collected towards the next level

    bool shouldShowInActive = false; // set by screens to show the card grey and disabled; not stored

    template <class F> static void Fields(F& f)
    {
        f("id", &UserCard::id);
        f("level", &UserCard::level);
        f("acc", &UserCard::accumulated);
    }
};

// Reading leaves out null entries, as in every list of shared records.
using UserCards = std::vector<std::shared_ptr<UserCard>>;

// All cards that the player owns, in spite of the name.
struct Card
{
    std::string id;
    UserCards userCards;

    template <class F> static void Fields(F& f)
    {
        f("_id", &Card::id);
        f("cards", &Card::userCards);
    }
};

} // namespace Tzor::Client::Model

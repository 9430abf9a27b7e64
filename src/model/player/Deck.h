#pragma once
// The decks that the player fights with. Replies change a UserDeck in place, for the screens that hold it.

#include "json/Fields.h"

#include <memory>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

struct UserDeck
{
    int id = 0;
    std::string name;
    std::vector<std::string> abilities; // card ids, as in the two lists below
    std::vector<std::string> towers;
    std::vector<std::string> cards; // by slot

    template <class F> static void Fields(F& f)
    {
        f("id", &UserDeck::id);
        f("name", &UserDeck::name);
        f("specials", &UserDeck::abilities);
        f("towers", &UserDeck::towers);
        f("cards", &UserDeck::cards);
    }
};

struct Deck
{
    std::string id;
    int selectedDeckId = 0; // an index into userDecks; may be out of range
    std::vector<std::shared_ptr<UserDeck>> userDecks;

    template <class F> static void Fields(F& f)
    {
        f("_id", &Deck::id);
        f("selected_deck", &Deck::selectedDeckId);
        f("decks", &Deck::userDecks);
    }
};

} // namespace Tzor::Client::Model

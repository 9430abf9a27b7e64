// The collection, the decks, and upgrades.

#include "data/gamedata/CardLevels.h"
#include "data/gamedata/TableLookup.h"
#include "foundation/text/NamePattern.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"
#include "server/rules/Decks.h"
#include "server/rules/Rewards.h"
#include "server/rules/WordFilter.h"

namespace Tzor::Server {

using Client::Gamedata::CardModel;
using Client::Gamedata::FindByPK;

namespace {

constexpr size_t MAX_NAME = 100;

} // namespace

Reply GetCards(Call& call)
{
    return *call.Player().cards;
}

Reply GetDecks(Call& call)
{
    return *call.Player().deck;
}

// Saves all decks or none. If one can't be played, the next reply brings the stored decks.
Reply UpdateDecks(Call& call)
{
    Account& player = call.Player();
    const auto sent = call.Body<Model::Deck>();
    // Change() comes before the checks, so that a refused call also makes the stored decks go out
    // with the next reply. Nothing is written into them until all checks have passed.
    Model::Deck& deck = player.deck.Change();
    const size_t count = deck.userDecks.size();
    // Equal sizes and the test for null let the loops below use one index for both lists and
    // dereference each sent deck. MAX_NAME applies to the name as sent, before it is trimmed.
    const bool playable =
        sent.userDecks.size() == count && std::ranges::all_of(sent.userDecks, [&](const auto& other) {
            return other && other->name.size() <= MAX_NAME && IsPlayable(player, call.world.content.Gamedata(), *other);
        });
    if (!playable)
        return Refuse();
    // A name that stays the same isn't checked again, so a stored name can't block a change of
    // cards. This loop is apart from the one that saves, because a refusal at the last deck must
    // not leave earlier ones overwritten.
    for (size_t i = 0; i < count; ++i) // everybody can see a deck's name in the player's profile
        if (sent.userDecks[i]->name != deck.userDecks[i]->name && HasCoarseWords(sent.userDecks[i]->name))
            return Refuse(400, COARSE_WORDS_ERROR);
    for (size_t i = 0; i < count; ++i) {
        *deck.userDecks[i] = *sent.userDecks[i];
        deck.userDecks[i]->name = Trevane::TrimName(deck.userDecks[i]->name);
        // The position decides the id, whatever the client sent: the third deck gets 2.
        deck.userDecks[i]->id = static_cast<int>(i);
    }
    // An index out of range keeps the former selection, and the decks are saved all the same.
    // SelectDeck refuses such an index.
    if (sent.selectedDeckId >= 0 && static_cast<size_t>(sent.selectedDeckId) < count)
        deck.selectedDeckId = sent.selectedDeckId;
    return {};
}

Reply SelectDeck(Call& call)
{
    Model::Deck& deck = call.Player().deck.Change();
    const int64_t selected = call.Number("selected_deck");
    if (selected < 0 || selected >= static_cast<int64_t>(deck.userDecks.size()))
        return Refuse();
    deck.selectedDeckId = static_cast<int>(selected);
    return {};
}

Reply LevelUpCard(Call& call)
{
    const auto& gamedata = call.world.content.Gamedata();
    Account& player = call.Player();
    const CardModel* model = FindByPK(gamedata.cards, call.Text("id"));
    const Model::UserCard* owned = model ? FindCard(player, model->id) : nullptr;
    if (!owned || IsCardMaxLevel(gamedata, owned->level, model->rarity))
        return Refuse();
    const int level = owned->level + 1;
    const int duplicates = RequiredDuplicatesForLevel(gamedata.cardLevelRequirements, level, model->rarity);
    const int price = RequiredSoftCurrencyForLevel(gamedata.cardCostRequirements, level, model->rarity);
    // Pay stands last, so it isn't reached if duplicates are missing. A negative number of
    // duplicates also means that this level can't be bought.
    if (duplicates < 0 || owned->accumulated < duplicates ||
        !Pay(player, Client::Consumables::Types::SOFT_CURRENCY, price))
        return Refuse();

    // `owned` is read-only, so the card is looked up again for writing. With 50 duplicates and a
    // requirement of 20, it keeps 30.
    player.cards.Change();
    Model::UserCard& card = *FindCard(player, model->id);
    card.level = level;
    card.accumulated -= duplicates;
    GainExperience(player, gamedata, GetXpReward(gamedata, level, model->rarity));
    return card;
}

} // namespace Tzor::Server

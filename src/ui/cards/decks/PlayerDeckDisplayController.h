#pragma once
// Shows any player's deck: its name, its average cost, and two rows of cards, which begin with the tower and the
// ability. Templates use the piece `deck_display`. A deck's first tower, the king's, isn't shown. Null entries and
// cards that the game data lacks are shown as empty places.

#include "canvas/layout/LayoutGroup.h"
#include "model/player/Deck.h"
#include "ui/cards/views/UICharacterCardController.h"

namespace Krel::UI {

class PlayerDeckDisplayController : public Engine::Component
{
public:
    using Cells = std::vector<Engine::Handle<UICharacterCardController>>;

    void Init(const UserCards& units, const UserCards& towers, const UserCards& abilities,
              std::string_view deckName = {});
    // The cards are shown at the levels that their owner has. A null deck changes nothing.
    void Init(const Tzor::Client::Model::UserDeck* deck, const UserCards& ownedCards, int playerLevel);
    void InitUnfiltered(const UserCards& cards); // takes cards of all kinds, in the order in which they were drafted

    // Shows empty cells, which a draft then fills one by one. `loadout` includes the drafted card.
    void InitForDraft(int totalCells);
    void InitDraftCard(const UserCard& drafted, const UserCards& loadout, int totalCells);

    void SetDeckName(std::string_view name); // never read as markup; an empty name changes nothing
    const Cells& Cards() const { return cells; }

    template <class F> static void Fields(F& f)
    {
        f("deckName", &PlayerDeckDisplayController::deckNameText);
        f("deckCost", &PlayerDeckDisplayController::deckCostText);
        f("container", &PlayerDeckDisplayController::container);
    }

private:
    struct CellOptions
    {
        bool blockLocked;
        bool blockReleaseDate;
        bool abreviate;
    };

    void ShowDeck(UserCards units, const UserCards& towers, const UserCards& abilities, CellOptions options);
    void CreateCards(size_t count);
    void SetStartCorner(Engine::Corner corner) const;
    void SetCost(const UserCards& units) const;

    Engine::Handle<Engine::Label> deckNameText;
    Engine::Handle<Engine::Label> deckCostText;
    Engine::Handle<Engine::SceneObject> container; // has a grid layout
    Cells cells;
};

} // namespace Krel::UI

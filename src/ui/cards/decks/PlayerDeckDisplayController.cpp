/*
 * Lays out the cards of a deck or a draft in one grid of cells. A whole deck goes to ShowDeck,
 * which orders it for a grid that fills from the right and overwrites or clears each cell. A draft
 * fills the grid from the left, one cell for each pick, and leaves the cards in the other cells
 * alone. Both paths reuse existing cells where they can, so a cell keeps what it showed until
 * something replaces it.
 */
#include "ui/cards/decks/PlayerDeckDisplayController.h"

#include "engine/scene/ComponentClass.h"
#include "ui/cards/CardTexts.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {
namespace {

const Engine::ComponentClasses<PlayerDeckDisplayController> deckDisplayClasses;

// An id that the game data lacks counts as a unit, so it still takes a place in the rows, which
// ShowDeck then leaves empty.
CardTypes TypeOfCard(const std::string& id)
{
    const CardModelPtr model = CardRules::Find(id);
    return model ? model->cardType : CardTypes::TROOP;
}

// Splits mixed cards by kind and keeps their order within each kind. Null entries are dropped, so
// the sizes count real cards.
struct SortedLoadout
{
    explicit SortedLoadout(const UserCards& cards)
    {
        for (const UserCardPtr& card : cards)
            if (card) {
                const CardTypes type = TypeOfCard(card->id);
                UserCards& sameKind = type == CardTypes::TOWER     ? towers
                                      : type == CardTypes::SPECIAL ? abilities
                                                                   : units;
                sameKind.push_back(card);
            }
    }

    UserCards units;
    UserCards towers;
    UserCards abilities;
};

// The tower and the odd picks make the upper row, the ability and the even picks the lower one.
int DraftCell(CardTypes type, int unitsPicked, int totalCells)
{
    if (type == CardTypes::TOWER)
        return 0;
    if (type == CardTypes::SPECIAL)
        return totalCells / 2;
    // Picks count from 1, since the loadout already includes the new card. With ten cells, pick 3
    // goes to cell 2, and pick 4 to 8 / 2 + 4 / 2 + 1 = 7, two places after the ability in cell 5.
    // The limit holds a ninth unit on the last cell, 9.
    const int pick = std::min(unitsPicked, totalCells - 2);
    return pick % 2 == 1 ? (pick - 1) / 2 + 1 : (totalCells - 2) / 2 + pick / 2 + 1;
}

} // namespace

void PlayerDeckDisplayController::Init(const UserCards& units, const UserCards& towers, const UserCards& abilities,
                                       std::string_view deckName)
{
    ShowDeck(units, towers, abilities, {.blockLocked = true, .blockReleaseDate = true, .abreviate = true});
    SetDeckName(deckName);
}

void PlayerDeckDisplayController::Init(const Tzor::Client::Model::UserDeck* deck, const UserCards& ownedCards,
                                       int playerLevel)
{
    if (!deck)
        return;
    const auto withLevels = [&](const std::vector<std::string>& ids, bool growsWithPlayer) {
        UserCards cards;
        for (const std::string& id : ids) {
            const auto owned =
                std::ranges::find_if(ownedCards, [&](const auto& card) { return card && card->id == id; });
            // A card that isn't owned shows level 1. With a player level of 9, an owned tower or
            // ability at level 1 shows 9, while a unit at level 1 stays at 1.
            const int level = owned == ownedCards.end()                ? 1
                              : growsWithPlayer && (*owned)->level < 2 ? playerLevel
                                                                       : (*owned)->level;
            cards.push_back(CardRules::DisplayCard(id, level));
        }
        return cards;
    };
    ShowDeck(withLevels(deck->cards, false), withLevels(deck->towers, true), withLevels(deck->abilities, true),
             {.blockLocked = false, .blockReleaseDate = true, .abreviate = true});
    SetDeckName(UICardUtility::DeckName(deck->id, deck->name));
}

void PlayerDeckDisplayController::InitUnfiltered(const UserCards& cards)
{
    if (cards.empty())
        return SetCost({});
    SortedLoadout loadout(cards);
    if (loadout.towers.size() == 1)
        loadout.towers.insert(loadout.towers.begin(), nullptr); // in place of the king's tower, which ShowDeck skips
    // ShowDeck makes a row of each half, so the 1st, 3rd, 5th and 7th of eight picks go before the
    // 2nd, 4th, 6th and 8th. The cards then stand where DraftCell puts them.
    UserCards inRows;
    for (const size_t row : {0, 1})
        for (size_t pick = row; pick < loadout.units.size(); pick += 2)
            inRows.push_back(loadout.units[pick]);
    ShowDeck(inRows, loadout.towers, loadout.abilities,
             {.blockLocked = false, .blockReleaseDate = false, .abreviate = false});
}

// The grid fills from the right, so that a missing ability leaves its gap on the left.
void PlayerDeckDisplayController::ShowDeck(UserCards units, const UserCards& towers, const UserCards& abilities,
                                           CellOptions options)
{
    // Comes before the move below, which empties the list. The average leaves out towers and
    // abilities.
    SetCost(units);
    UserCards order = std::move(units);
    const auto half = std::ssize(order) / 2;
    // Each half is turned round so that it reads from left to right again. Units 1 to 8, a tower T
    // and an ability A become 4 3 2 1 T 8 7 6 5 A, which rows of five show as T 1 2 3 4 above A 5
    // 6 7 8.
    std::reverse(order.begin(), order.begin() + half);
    std::reverse(order.begin() + half, order.begin() + 2 * half);
    if (towers.size() > 1)
        order.insert(order.begin() + half, towers[1]);
    if (!abilities.empty())
        order.push_back(abilities.front());

    SetStartCorner(Engine::Corner::TOP_RIGHT);
    CreateCards(order.size());
    for (size_t index = 0; index < cells.size(); index++) {
        UICharacterCardController& cell = *cells[index].Get();
        if (const UserCardPtr& card = order[index]; card && CardRules::Find(card->id)) {
            cell.Init(card->id, card->level, UICharacterCardController::AlwaysActive, options.blockLocked,
                      options.blockReleaseDate, options.abreviate);
        } else {
            cell.ClearCard(); // the cell may still show another deck's card
            cell.Init("", -1);
        }
    }
}

void PlayerDeckDisplayController::InitForDraft(int totalCells)
{
    // Cells that already exist keep their cards, and only the cost is reset.
    if (cells.empty()) {
        SetStartCorner(Engine::Corner::TOP_LEFT);
        CreateCards(std::max(totalCells, 0));
        for (const auto& cell : cells)
            cell.Get()->Init("", -1);
    }
    SetCost({});
}

void PlayerDeckDisplayController::InitDraftCard(const UserCard& drafted, const UserCards& loadout, int totalCells)
{
    // A display that has no cells yet first replays the loadout, with the list growing card by
    // card so that each finds its own cell. The inner calls see cells and skip this block. If none
    // could be made, the check inside the loop prevents endless recursion.
    if (cells.empty()) {
        InitForDraft(totalCells);
        UserCards soFar;
        for (const UserCardPtr& card : loadout)
            if (card && !cells.empty())
                InitDraftCard(*soFar.emplace_back(card), soFar, totalCells);
    }
    const UserCards units = SortedLoadout(loadout).units;
    SetCost(units);
    const int index = DraftCell(TypeOfCard(drafted.id), static_cast<int>(units.size()), totalCells);
    if (index < 0 || index >= std::ssize(cells))
        return;
    for (const auto& cell : cells)
        cell.Get()->ResetCellAnim();
    cells[index].Get()->InitWithIntro(drafted.id, drafted.level, UICharacterCardController::AlwaysActive, false, false,
                                      true);
}

void PlayerDeckDisplayController::CreateCards(size_t count)
{
    // Cells are reused for an equal count and otherwise made anew. A prefab that fails to load is
    // left out, so there may be fewer cells than asked for.
    if (cells.size() == count || !container)
        return;
    container.Get()->DestroyChildren();
    cells.clear();
    for (size_t index = 0; index < count; index++)
        if (auto* cell = UIPrefabsManager::Load<UICharacterCardController>(UICharacterCardController::CELL_PREFAB,
                                                                           container.Get()))
            cells.emplace_back(cell);
}

void PlayerDeckDisplayController::SetStartCorner(Engine::Corner corner) const
{
    if (auto* grid = container ? container.Get()->Get<Engine::GridLayout>() : nullptr)
        grid->SetStartCorner(corner);
}

void PlayerDeckDisplayController::SetCost(const UserCards& units) const
{
    std::vector<std::string> ids;
    for (const UserCardPtr& card : units)
        if (card)
            ids.push_back(card->id);
    ::UI::RichTextExtension::Text(deckCostText, UICardUtility::AverageCostText(ids));
}

void PlayerDeckDisplayController::SetDeckName(std::string_view name)
{
    if (!name.empty())
        ::UI::RichTextExtension::PlainText(deckNameText, name);
}

} // namespace Krel::UI

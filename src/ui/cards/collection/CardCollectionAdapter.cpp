/*
 * Builds the flat list of cells for the cards page. GetCollection sorts the manager's cards into
 * three groups, and GetConfigs walks the page's sections and turns each into a single cell or into
 * rows of cards. The groups are fetched once per call, so all sections show the same state of the
 * collection. Nothing is kept between calls; after a change of cards, sort mode or width the
 * caller has to ask again.
 */
#include "ui/cards/collection/CardCollectionAdapter.h"

#include "data/player/CardManager.h"
#include "foundation/text/Culture.h"
#include "ui/cards/CardTexts.h"

namespace Krel::UI::CardCollectionAdapter {
namespace {

struct CardLists
{
    UserCards owned;
    UserCards notFound;
    UserCards comingSoon;
};

// The card manager must exist, as Instance is called here without asking Existing.
CardLists GetCollection(SortMode mode)
{
    const CardManager& manager = CardManager::Instance();
    CardLists lists{manager.GetCardCollection(), {}, manager.GetUnreleasedCards()};
    // `owned` is a list of its own, so erasing from it leaves the manager's collection alone.
    std::erase_if(lists.owned, [&](const UserCardPtr& card) { return manager.IsCardEquipped(card->id); });
    // The player has no card object for these, so each gets a display card at level 1.
    for (const std::string& id : manager.GetAllCardsAvailable())
        if (!manager.IsCardUnlocked(id) && manager.IsCardReleased(id))
            lists.notFound.push_back(CardRules::DisplayCard(id, 1));
    // The loop takes pointers because a braced list of the vectors themselves would sort copies.
    for (UserCards* list : {&lists.owned, &lists.notFound, &lists.comingSoon})
        SortUserCardList(*list, mode);
    return lists;
}

// Arrays compare from the first element on, so the first key that differs decides. By league, {2,
// 0, 5} comes before {2, 1, 3}: the leagues are equal, and the lower rarity wins despite the
// higher cost.
std::array<int, 3> SortKeys(const CardModel& card, SortMode mode)
{
    if (mode == SortMode::RARITY)
        return {card.rarity, card.arenaUnlock, card.cost};
    if (mode == SortMode::LEAGUE)
        return {card.arenaUnlock, card.rarity, card.cost};
    return {card.cost, card.rarity, card.arenaUnlock};
}

} // namespace

std::vector<CellConfig> GetConfigs(const std::vector<Sections>& layout, SortMode mode, bool isWide)
{
    const CardLists lists = GetCollection(mode);
    std::vector<CellConfig> cells;
    const auto addRows = [&](const UserCards& cards) {
        CellConfig::AddRows(cells, cards, LoadoutSlotController::CHARACTER_SLOT, isWide);
    };
    // A section that matches no branch adds nothing. That covers DECK_HEADER and DECK_FOOTER, and
    // also the two headers whose lists are empty. COLLECTION_HEADER is added even without cards
    // below it, since it carries the button for the sort mode.
    for (const Sections section : layout) {
        if (section == Sections::DECK_CARDS)
            cells.push_back({isWide ? CellConfig::WIDE_DECKS : CellConfig::DECKS});
        else if (section == Sections::COLLECTION_HEADER)
            cells.push_back({CellConfig::COLLECTION_HEADER, "ID_CARD_COLLECTION_TITLE"});
        else if (section == Sections::COLLECTION_CARDS)
            addRows(lists.owned);
        else if (section == Sections::NOT_FOUND_HEADER && !lists.notFound.empty())
            cells.push_back({CellConfig::HEADER, CellConfig::NOT_FOUND_TITLE});
        else if (section == Sections::NOT_FOUND_CARDS)
            addRows(lists.notFound);
        else if (section == Sections::UNRELEASED_HEADER && !lists.comingSoon.empty())
            cells.push_back({CellConfig::HEADER, CellConfig::COMING_SOON_TITLE});
        else if (section == Sections::UNRELEASED_CARDS)
            addRows(lists.comingSoon);
    }
    return cells;
}

void SortUserCardList(UserCards& cards, SortMode mode)
{
    const auto culture = Tzor::Trevane::Culture::Current();
    std::ranges::stable_sort(cards, [&](const UserCardPtr& left, const UserCardPtr& right) {
        const CardModelPtr a = CardRules::Find(left->id), b = CardRules::Find(right->id);
        // Cards missing from the game data go to the end. Two such cards compare as equal, which
        // the sort needs for a consistent order, and stay as they were.
        if (!a || !b)
            return a && !b;
        // By rarity or cost, cards with equal keys keep their order, as the sort is stable. Only
        // the league mode goes on to compare names.
        if (SortKeys(*a, mode) != SortKeys(*b, mode) || mode != SortMode::LEAGUE)
            return SortKeys(*a, mode) < SortKeys(*b, mode);
        return culture.SortsBefore(UICardUtility::GetLocalizedName(*a), UICardUtility::GetLocalizedName(*b));
    });
}

} // namespace Krel::UI::CardCollectionAdapter

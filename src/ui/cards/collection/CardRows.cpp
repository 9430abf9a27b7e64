/*
 * Turns a flat list of cards into the rows of a scrolling list, and fills the row and header cells
 * that show them. AddRows cuts the cards into configs, one for each row. When the list hands over
 * a cell, Fill finds out what kind it is and passes the config on to it. Cells can be filled again
 * and again, so a row reuses its slots and hides the ones it has no card for. Taps on a slot go to
 * the listener that is given with each fill.
 */
#include "ui/cards/collection/CardRows.h"

#include "data/player/CardManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "tutorial/FtueComponent.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<LoadoutCardRowController, LoadoutHeaderController,
                                      LoadoutCollectionHeaderController>
    collectionCellClasses;

void CellConfig::AddRows(std::vector<CellConfig>& cells, const UserCards& cards, std::string_view slotPath, bool isWide)
{
    const size_t perRow = isWide ? CARDS_PER_WIDE_ROW : CARDS_PER_ROW;
    for (size_t index = 0; index < cards.size(); index++) {
        // With 10 cards and 4 to a row, indices 0, 4 and 8 open new rows, which hold 4, 4 and 2
        // cards. Index 0 always opens one, so a card never lands in a cell that was in the vector
        // before. No cards add no rows.
        if (index % perRow == 0)
            cells.push_back({.prefab = isWide ? WIDE_ROW : ROW,
                             .cardSlotPrefabPath = std::string(slotPath),
                             .indexInList = static_cast<int>(cells.size())});
        cells.back().cardConfigs.push_back(cards[index]);
    }
}

void CellConfig::Fill(ScrollViewCell& cell, LoadoutSlotController::ISlotEventListener* listener) const
{
    // The collection's header is also a LoadoutHeaderController, so the second cast finds it too,
    // and the virtual Init fills in its additional parts.
    if (auto* row = dynamic_cast<LoadoutCardRowController*>(&cell))
        row->Init(*this, listener);
    else if (auto* title = dynamic_cast<LoadoutHeaderController*>(&cell))
        title->Init(header);
}

// Makes a slot that the tutorial can point at. It usually points at a card in the deck, but the player may have moved
// that card to the collection.
static LoadoutSlotController* CreateCollectionSlot(Engine::SceneObject* place, std::string_view path)
{
    LoadoutSlotController* slot = LoadoutSlotController::Create(place, path);
    if (slot) {
        auto& target = slot->Object().Add<Tzor::FTE::FtueComponent>();
        target.SetId("COLLECTION_SLOT_");
        target.NeverLift();
    }
    return slot;
}

void LoadoutCardRowController::Init(const CellConfig& config, LoadoutSlotController::ISlotEventListener* listener)
{
    slots.resize(anchors.size());
    for (size_t index = 0; index < slots.size(); index++) {
        // The anchors set the limit: a config with more cards than the row has anchors would show
        // only the first ones. With 2 cards and 4 anchors, slots 2 and 3 are hidden, or not even
        // made yet.
        const bool hasCard = index < config.cardConfigs.size();
        if (hasCard && !slots[index])
            slots[index] = CreateCollectionSlot(anchors[index].Get(), config.cardSlotPrefabPath);
        SafeSetActive(slots[index], hasCard);
        if (LoadoutSlotController* slot = slots[index].Get(); slot && hasCard) {
            slot->scrollIndex = config.indexInList;
            slot->Init(config.cardConfigs[index], listener);
        }
    }
}

void LoadoutHeaderController::Init(const std::string& titleKey)
{
    RichTextExtension::Text(header, Localize(titleKey));
}

void LoadoutCollectionHeaderController::Init(const std::string& titleKey)
{
    LoadoutHeaderController::Init(titleKey);
    const CardManager& cards = CardManager::Instance();
    RichTextExtension::Text(
        foundText, Localize("ID_CARD_COLLECTION_FOUND_FORMAT", {std::to_string(cards.GetUserCardCollectionCount()),
                                                                std::to_string(cards.GetTotalCardCollectionCount())}));
    if (sortButton)
        sortButton.Get()->SetState(Tzor::Trevane::UI::ButtonState::ACTIVE);
}

void LoadoutCollectionHeaderController::SetOnClickSort(std::string_view modeName, std::function<void()> action)
{
    onClickSort = std::move(action);
    if (sortButton)
        sortButton.Get()->SetText(Localize(fmt::format("ID_SORT_{}", modeName)));
}

void LoadoutCollectionHeaderController::OnClickSort()
{
    if (const auto action = onClickSort) // a copy, since sorting fills this cell again and replaces the callback
        action();
}

} // namespace Krel::UI

#pragma once
// The cells of every list of cards: the collection, the choice of a tower, a guild's requests. The list's delegate
// keeps a vector of CellConfig, and answers from it:
//
//     CellConfig::AddRows(cells, cards);
//     std::string GetCellPath(int index) const override { return cells[index].prefab; }
//     void SetCell(int index, ScrollViewCell& cell) override { cells[index].Fill(cell, this); }
//
// A row is 297 canvas units wide, a wide one 450. A card's menu reaches 10 beyond the row on either side.

#include "ui/cards/views/LoadoutSlotController.h"
#include "ui/framework/lists/ScrollViewCell.h"

namespace Krel::UI {

using Tzor::Trevane::UI::ScrollViewCell;

struct CellConfig
{
    static constexpr int CARDS_PER_ROW = 4;
    static constexpr char ROW[] = "Krel/3.0_DeckManagement/CardRow";
    static constexpr char HEADER[] = "Krel/3.0_DeckManagement/Header";
    static constexpr char COLLECTION_HEADER[] = "Krel/3.0_DeckManagement/Header_Collection";
    static constexpr char DECKS[] = "Krel/3.0_DeckManagement/Section_Decks_v2";

    // For a list that is as wide as a tablet's screen.
    static constexpr int CARDS_PER_WIDE_ROW = 6;
    static constexpr char WIDE_ROW[] = "Krel/3.0_DeckManagement/WideCardRow";
    static constexpr char WIDE_DECKS[] = "Krel/3.0_DeckManagement/WideDecks";

    static constexpr char NOT_FOUND_TITLE[] = "ID_CARD_COLLECTION_NOT_FOUND_HEADER";
    static constexpr char COMING_SOON_TITLE[] = "ID_CARD_COLLECTION_COMING_SOON_HEADER";

    static void AddRows(std::vector<CellConfig>& cells, const UserCards& cards,
                        std::string_view slotPath = LoadoutSlotController::CHARACTER_SLOT, bool isWide = false);

    // Fills the cell if it is a row or a header, and leaves any other cell alone.
    void Fill(ScrollViewCell& cell, LoadoutSlotController::ISlotEventListener* listener) const;

    std::string prefab;
    std::string header{}; // the key of the header's title

    // These are only set for rows.
    UserCards cardConfigs{};
    std::string cardSlotPrefabPath{};
    int indexInList = -1;
};

// A row of card slots. A slot is made from the template that the first CellConfig names, and then kept.
class LoadoutCardRowController : public ScrollViewCell
{
public:
    void Init(const CellConfig& config, LoadoutSlotController::ISlotEventListener* listener);

    template <class F> static void Fields(F& f) { f("slots", &LoadoutCardRowController::anchors); }

private:
    std::vector<Engine::Handle<Engine::SceneObject>> anchors;
    std::vector<Engine::Handle<LoadoutSlotController>> slots;
};

class LoadoutHeaderController : public ScrollViewCell
{
public:
    virtual void Init(const std::string& titleKey);

    template <class F> static void Fields(F& f) { f("header", &LoadoutHeaderController::header); }

private:
    Engine::Handle<Engine::Label> header;
};

// The header of the collection: it also shows the number of cards found, and the button that sorts them.
class LoadoutCollectionHeaderController : public LoadoutHeaderController
{
public:
    void Init(const std::string& titleKey) override;
    void SetOnClickSort(std::string_view modeName, std::function<void()> action);
    void OnClickSort();

    template <class F> static void Fields(F& f)
    {
        LoadoutHeaderController::Fields(f);
        f("found", &LoadoutCollectionHeaderController::foundText);
        f("sort", &LoadoutCollectionHeaderController::sortButton);
        f.Method("OnClickSort", &LoadoutCollectionHeaderController::OnClickSort);
    }

private:
    Engine::Handle<Engine::Label> foundText;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> sortButton;
    std::function<void()> onClickSort;
};

} // namespace Krel::UI

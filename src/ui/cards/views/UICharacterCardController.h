#pragma once
// A cell that shows any card of the game by its id, and opens the card's popup when it is tapped. Templates use the
// piece `card_cell`, code loads CELL_PREFAB.

#include "ui/cards/views/UICharacterCardView.h"

namespace Krel::UI {

class UICharacterCardController : public Engine::Component
{
public:
    static constexpr char CELL_PREFAB[] = "Krel/Cards/DeckDisplayCardCell";

    // Decides whether the card is shown in colour. Without a condition, only owned cards are.
    using ActiveCondition = std::function<bool(const CardModel&)>;
    static bool AlwaysActive(const CardModel&) { return true; }

    // An empty id shows an empty place, unless a card is already shown. An unknown id is logged and changes nothing. If
    // the popup is blocked, a tap shows a callout that says where or when the player can get the card.
    void Init(const std::string& cardId, int level, ActiveCondition activeCondition = {},
              bool blockPopupForLockedCards = false, bool blockPopupForReleaseDateCards = false,
              bool abreviateText = false);
    void InitWithIntro(const std::string& cardId, int level, ActiveCondition activeCondition = {},
                       bool blockPopupForLockedCards = false, bool blockPopupForReleaseDateCards = false,
                       bool abreviateText = false);
    void ResetCellAnim(); // ends the intro at once
    void ClearCard();

    void OnClick();
    void OpenPopup();

    const CardModelPtr& Card() const { return card; } // null while no card is shown
    UICharacterCardView* View() const { return characterCard.Get(); }

    template <class F> static void Fields(F& f)
    {
        f("cardContainer", &UICharacterCardController::cardContainer);
        f("cellAnim", &UICharacterCardController::cellAnim);
        f.Method("OnClick", &UICharacterCardController::OnClick);
    }

private:
    std::string LevelLabel(bool abreviate) const;

    Engine::Handle<Engine::SceneObject> cardContainer;
    Engine::Handle<Engine::ClipPlayer> cellAnim;

    Engine::Handle<UICharacterCardView> characterCard;
    Engine::Handle<Engine::SceneObject> emptyCard;
    CardModelPtr card;
    int cardLevel = 0;
    ActiveCondition isActive;
    bool blocksLocked = false;
    bool blocksReleaseDate = false;
};

} // namespace Krel::UI

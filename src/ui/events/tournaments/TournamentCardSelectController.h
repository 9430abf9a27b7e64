#pragma once
// The draft: the player picks one of the cards that the server offers, again and again, until their deck is full.
// RankingsTabController makes this screen, and destroys it when it calls back.

#include "ui/cards/decks/PlayerDeckDisplayController.h"
#include "ui/events/tournaments/TournamentHelpers.h"
#include "ui/framework/windows/ServerRequest.h"

namespace Krel::UI {

// One of the cards that are offered. The object is used again for each pick.
class TournamentCardController : public Engine::Component
{
public:
    static constexpr char PATH[] = "Krel/10.0_Tournament/DraftCardContainer";
    static constexpr char ANIM_INTRO[] = "BtnDraftChooseIntro";
    static constexpr char ANIM_SELECTED[] = "BtnDraftChooseSelected";

    void Init(std::string cardId, std::function<void(const std::string&)> select, std::function<void()> animComplete);
    void OnClickCard();

    template <class F> static void Fields(F& f)
    {
        f("cardView", &TournamentCardController::cardView);
        f("cardName", &TournamentCardController::cardName);
        f("anim", &TournamentCardController::anim);
        f.Method("OnClickCard", &TournamentCardController::OnClickCard);
    }

private:
    // The template sets all of these, so none of them is null.
    Engine::Handle<UICharacterCardController> cardView;
    Engine::Handle<Engine::Label> cardName;
    Engine::Handle<Engine::ClipPlayer> anim;

    std::string card;
    std::function<void(const std::string&)> onSelect;
    std::function<void()> onAnimComplete;
};

class TournamentCardSelectController : public Engine::Component
{
public:
    static constexpr char PATH[] = "Krel/10.0_Tournament/10.2_ChooseCard";

    void Init(std::function<void()> complete); // shows nothing if no cards are offered

    template <class F> static void Fields(F& f)
    {
        using This = TournamentCardSelectController;
        f("cardContainer", &This::cardContainer);
        f("deckController", &This::deckController);
        f("cardsLeftText", &This::cardsLeftText);
        f("tournamentName", &This::tournamentName);
        f("icon", &This::icon);
        f("bgIcon", &This::bgIcon);
    }

private:
    void OnEnable() override;
    void OnDisable() override;

    void SetUpCardOptions(const Tournament& tournament); // ends the screen if the deck is full
    void SetUpCurrentDeck(const Tournament& tournament);
    void OnCardSelected(const std::string& cardId);
    void OnCardSelectedAnimComplete();
    void OnCardSelectionComplete();
    void AllowInput() { inputBlock.reset(); }

    // The template sets all of these, so none of them is null.
    Engine::Handle<Engine::SceneObject> cardContainer;
    Engine::Handle<PlayerDeckDisplayController> deckController;
    Engine::Handle<Engine::Label> cardsLeftText;
    Engine::Handle<Engine::Label> tournamentName;
    Engine::Handle<Engine::Image> icon;
    Engine::Handle<Engine::Image> bgIcon;

    std::function<void()> onComplete;
    std::vector<Engine::Handle<TournamentCardController>> cardControllers;

    // The next cards are offered after both the reply and the picked card's animation. They can be picked only half a
    // second later, or an impatient second tap would take one of them before the player has seen it.
    ServerRequest selectCard{this};
    bool waitingForSelectCardAnim = false;
    std::shared_ptr<void> inputBlock;
};

} // namespace Krel::UI

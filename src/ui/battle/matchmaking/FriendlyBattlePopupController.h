#pragma once
// Asks for the details of a challenge to the guild: a message, an arena that the player has reached, and a deck. The
// caller sends the challenge.

#include "ui/framework/windows/WindowController.h"

class TextInputController;

namespace Krel::UI {

class ArrowListSelectorController;
class DeckPicker;

class FriendlyBattlePopupController : public WindowController
{
public:
    static constexpr char PATH[] = "Krel/2.0_MainHub/Guilds/6.1.2.1_FriendlyBattlePopup_v2";

    struct Config
    {
        std::string message;
        std::string levelId;
        int selectedDeck = 0;
    };

    // Calls back at most once, and not at all if the popup is just closed.
    void Init(std::function<void(const Config&)> confirmed);

    void OnClickFight();

    template <class F> static void Fields(F& f)
    {
        using This = FriendlyBattlePopupController;
        WindowController::Fields(f);
        f("battleMessage", &This::battleMessage);
        f("stageNameSelector", &This::stageNameSelector);
        f("stageNumberSelector", &This::stageNumberSelector);
        f("deckPicker", &This::deckPicker);
        f.Method("OnClickFight", &This::OnClickFight);
    }

private:
    void SetUpStages();

    Engine::Handle<TextInputController> battleMessage;
    Engine::Handle<ArrowListSelectorController> stageNameSelector;
    Engine::Handle<ArrowListSelectorController> stageNumberSelector;
    Engine::Handle<DeckPicker> deckPicker;

    std::function<void(const Config&)> onConfirm;
    std::vector<std::string> levelIds; // the ids of the arenas, in the order in which the selectors list them
};

} // namespace Krel::UI

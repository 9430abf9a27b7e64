#pragma once
// The opening of a chest: it drops in, gives its treasures one by one, and ends with all of them side by side. Taps
// shorten how a treasure comes out, unless it is a legendary card. It only shows what the player has already got, and
// closes itself:
//
//     TreasureRevealController::Open({.treasures = drops, .chestId = product.id});
//
// A screen that asks the server for the drops uses RewardClaim instead.

#include "ui/framework/windows/WindowController.h"
#include "ui/store/reveal/TreasureRevealToasterController.h"
#include "ui/store/reveal/TreasureViews.h"

namespace Krel::UI {

class TreasureRevealController : public WindowController
{
public:
    static constexpr char TEMPLATE[] = "Krel/2.0_MainHub/2.2.2_ChestOpening";

    static void Open(TreasureRevealConfig config); // if the template is missing, calls onComplete at once

    void Init(TreasureRevealConfig newConfig);
    void OnTapScreen() { screenTapped = true; }

    // Both call the config's onComplete, even if other code closes the window, so that nobody waits for ever.
    void Close() override { Close({}); }
    void Close(Callback onScreenClosed) override;

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("animation", &TreasureRevealController::animation);
        f("layoutsContainer", &TreasureRevealController::layoutsContainer);
        f("chestContainer", &TreasureRevealController::chestContainer);
        f("summaryContainer", &TreasureRevealController::summaryContainer);
        f("rarityImages", &TreasureRevealController::rarityImages);
        f("flightSeconds", &TreasureRevealController::flightSeconds);
        f("cardFlyFX", &TreasureRevealController::cardFlyFX);
        f("hint", &TreasureRevealController::hint);
        f("tournamentGroup", &TreasureRevealController::tournamentGroup);
        f("tournamentWins", &TreasureRevealController::tournamentWins);
        f("tournamentName", &TreasureRevealController::tournamentName);
        f.Method("OnTapScreen", &TreasureRevealController::OnTapScreen);
    }

private:
    Engine::Routine RunReveal();
    Engine::Routine Reveal(RevealStep step);
    Engine::Routine BringIn(Engine::Handle<TreasureRevealLayoutBase> layout);
    Engine::Routine ShowSummary();
    Engine::Routine WaitForTap();
    Engine::Routine WaitOrSkip(std::function<bool()> isRunning, bool canSkip, Callback skip);

    // The template sets all of these, so none of them is null.
    Engine::Handle<Engine::ClipPlayer> animation;
    Engine::Handle<Engine::SceneObject> layoutsContainer;
    Engine::Handle<Engine::SceneObject> chestContainer;
    Engine::Handle<Engine::SceneObject> summaryContainer;
    std::vector<Engine::Handle<Engine::Image>> rarityImages; // images that take the colour of the treasure's rarity
    float flightSeconds = 0.5f;                              // seconds from the chest to the treasure's place
    Engine::Handle<UIFXController> cardFlyFX;
    Engine::Handle<Engine::SceneObject> hint; // shown while the window waits for a tap
    Engine::Handle<Engine::SceneObject> tournamentGroup;
    Engine::Handle<Engine::Label> tournamentWins;
    Engine::Handle<Engine::Label> tournamentName;

    TreasureRevealConfig config;
    std::vector<RevealStep> steps;
    Engine::Handle<TreasureRevealToasterController> chest; // null if its template is missing
    bool screenTapped = false;
};

} // namespace Krel::UI

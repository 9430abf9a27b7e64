#pragma once
// The opening of a chest: it drops in, gives its treasures one by one, and ends with all of them side by side. Taps
// hurry it on. It only shows what the player has got already, and closes itself:
//
//     TreasureRevealController::Open({.treasures = drops, .chestId = product.id});
//
// A screen that asks the server for the drops uses RewardClaim instead.

#include "animation/ClipPlayer.h"
#include "canvas/Image.h"
#include "canvas/text/Label.h"
#include "ui/framework/windows/WindowController.h"
#include "ui/store/reveal/Treasures.h"

namespace Krel::UI {

class TreasureRevealLayoutBase;
class TreasureRevealToasterController;
class UIFXController;

class TreasureRevealController : public WindowController
{
public:
    static constexpr char TEMPLATE[] = "Krel/2.0_MainHub/2.2.2_ChestOpening";

    static void Open(TreasureRevealConfig config); // without its template it completes at once

    void Init(TreasureRevealConfig newConfig);
    void OnTapScreen() { screenTapped = true; }

    // Also from outside, this runs the completion, so that nobody waits for ever.
    using WindowController::Close;
    void Close(Callback onScreenClosed) override;

private:
    TreasureRevealConfig config;
    bool screenTapped = false;
};

} // namespace Krel::UI

#pragma once
// The chests that the player gets for nothing every few hours. The server counts them as the free tokens of a product.

#include "animation/ClipPlayer.h"
#include "canvas/Image.h"
#include "model/store/Product.h"
#include "ui/common/callouts/GlobalTooltipController.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/widgets/TimerWidgetController.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

// The button for free chests on the battle page. Every few chests, a tap first offers a better one for watching an ad.
class FreeChestController : public Engine::Component
{
public:
    void Refresh();
    void OnClick();

    template <class F> static void Fields(F& f)
    {
        f("timer", &FreeChestController::timer);
        f("openText", &FreeChestController::openText);
        f("chestsAnim", &FreeChestController::chestsAnim);
        f("chestImages", &FreeChestController::chestImages);
        f("tooltip", &FreeChestController::tooltip);
        f.Method("OnClick", &FreeChestController::OnClick);
    }

private:
    void OnEnable() override;
    void OnDisable() override;

    void OfferUpgrade();
    void WatchAd(Engine::Handle<WindowController> offer);
    void Claim(const std::string& shownChestId);

    // The template sets all of these, so none of them is null.
    Engine::Handle<::UI::TimerWidgetController> timer;
    Engine::Handle<Engine::SceneObject> openText;
    Engine::Handle<Engine::ClipPlayer> chestsAnim;
    std::vector<Engine::Handle<Engine::Image>> chestImages; // one image for each free chest that the player can save up
    Engine::Handle<OpenGlobalTooltipComponent> tooltip;
};

// The offer to upgrade the free chest. Closing it claims nothing.
class FreeChestUpgradePopupController : public WindowController
{
public:
    static constexpr char TEMPLATE[] = "Krel/2.0_MainHub/2.2.1.1_FreeChestUpgrade";

    void Init(Callback watch, Callback deny); // the caller closes the popup after `watch`
    void OnClickWatch();
    void OnClickDeny();

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("betterChest", &FreeChestUpgradePopupController::betterChest);
        f("deny", &FreeChestUpgradePopupController::denyButton);
        f("accept", &FreeChestUpgradePopupController::acceptButton);
        f.Method("OnClickWatch", &FreeChestUpgradePopupController::OnClickWatch);
        f.Method("OnClickDeny", &FreeChestUpgradePopupController::OnClickDeny);
    }

private:
    Engine::Handle<Engine::Image> betterChest;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> denyButton;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> acceptButton;
    Callback onClickWatch;
    Callback onClickDeny;
};

} // namespace Krel::UI

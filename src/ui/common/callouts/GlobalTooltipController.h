#pragma once
// A bubble that points at something, is kept inside the view, and closes at the next touch:
//
//     if (auto* tooltip = UIPrefabsManager::Load<GlobalTooltipController>("Krel/Tooltips/GlobalTooltip")) {
//         tooltip->Init(text);
//         GlobalTooltipController::ShowTooltip(tooltip, icon, UILayer::DIALOGUE);
//     }
//
// Fill it before ShowTooltip, which lays it out. A template with other contents begins with `use: pointing_tooltip`.
// All functions ignore a null tooltip.

#include "canvas/text/Label.h"
#include "ui/common/callouts/BubblePlace.h"
#include "ui/framework/UIComponentBase.h"
#include "ui/framework/windows/UILayer.h"

namespace Krel::UI {

class GlobalTooltipController : public Tzor::Trevane::UI::UIComponentBase
{
public:
    float yOffset = 0;      // canvas units from the target; above 0 the tooltip is above the target, else below
    bool closeOnTap = true; // whether a touch closes the tooltip; a static tooltip stays anyway

    void Init(std::string text) { SetText(std::move(text)); }
    void SetText(std::string text);

    static GlobalTooltipController* Current(); // null if no tooltip is open

    // Both replace the current tooltip. The touch that opened the new one doesn't close it.
    static void ShowTooltip(GlobalTooltipController* tooltip, BubbleTarget target, UILayer layer);
    static void ShowStatsTooltip(GlobalTooltipController* tooltip, BubbleTarget target, UILayer layer)
    {
        ShowTooltip(tooltip, std::move(target), layer);
    }
    static void HideStatsTooltip(); // destroys the current tooltip

    // Shows a tooltip that doesn't become the current one, and so stays until its owner closes it.
    static void ShowStaticTooltip(GlobalTooltipController* tooltip, BubbleTarget target, UILayer layer);
    static void CloseTooltip(GlobalTooltipController* tooltip);

    template <class F> static void Fields(F& f)
    {
        f("label", &GlobalTooltipController::label);
        f("arrow", &GlobalTooltipController::arrow);
        f("yOffset", &GlobalTooltipController::yOffset);
        f("closeOnTap", &GlobalTooltipController::closeOnTap);
    }

protected:
    void OnLateUpdate() override;

private:
    void StandAbove();

    Engine::Handle<Engine::Label> label;
    Engine::Handle<Engine::RectTransform> arrow;
    int shownFrames = 0;  // counted up to 2: the touch of the first frame is the one that opened the tooltip
    glm::vec2 pointer{0}; // where the pointer was in the frame before
};

// Shows an explanation of a button: bind the button's click to "OpenGlobalTooltip". A second tap closes the tooltip.
class OpenGlobalTooltipComponent : public Tzor::Trevane::UI::UIComponentBase
{
public:
    std::string textLocId;
    Engine::Handle<Engine::SceneObject> origin; // what the tooltip points at; null: this component's object
    float yOffset = 0;
    std::string tooltipPrefab = "GlobalTooltip"; // in Krel/Tooltips

    void OpenGlobalTooltip();
    void ToggleActive(bool on) { opens = on; }

    template <class F> static void Fields(F& f)
    {
        f("textLocId", &OpenGlobalTooltipComponent::textLocId);
        f("origin", &OpenGlobalTooltipComponent::origin);
        f("yOffset", &OpenGlobalTooltipComponent::yOffset);
        f("tooltipPrefab", &OpenGlobalTooltipComponent::tooltipPrefab);
        f("opens", &OpenGlobalTooltipComponent::opens);
        f.Method("OpenGlobalTooltip", &OpenGlobalTooltipComponent::OpenGlobalTooltip);
    }

private:
    bool opens = true;
    Engine::Handle<GlobalTooltipController> activeTooltip;
};

// The tooltip of the template "Krel/Tooltips/ProfileTooltip": a player's name, and a button to their profile.
class ProfileTooltipController : public Engine::Component
{
public:
    struct Config
    {
        std::string nickname;
    };

    static void Show(std::string nickname, BubbleTarget target); // replaces the current tooltip

    void Init(Config newConfig);
    void OnClickProfile();

    template <class F> static void Fields(F& f)
    {
        f("profileName", &ProfileTooltipController::profileName);
        f.Method("OnClickProfile", &ProfileTooltipController::OnClickProfile);
    }

private:
    Engine::Handle<Engine::Label> profileName;
    Config config;
};

} // namespace Krel::UI

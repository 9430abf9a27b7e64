#pragma once
// Tooltips with the contents of a chest, shown where the player taps on it.

#include "ui/common/callouts/GlobalTooltipController.h"
#include "ui/store/chests/ChestViews.h"

#include <optional>

namespace Krel::UI {

// A bubble that lists the contents of a chest. At most one is open, and any touch closes it.
class ChestInfoTooltipController : public Engine::Component
{
public:
    static constexpr char TEMPLATE[] = "Krel/2.0_MainHub/ChestContentsTooltip";

    // If the tooltip of this chest is already open, this only closes it.
    static void OpenChestInfoTooltip(const std::string& chestId, const std::optional<ChestData>& data,
                                     BubbleTarget target, UILayer layer);
    static void CloseCurrentTooltip();

    template <class F> static void Fields(F& f) { f("contents", &ChestInfoTooltipController::contents); }

private:
    void OnLateUpdate() override;

    Engine::Handle<ChestContentsView> contents;
    std::string chestId;
    bool isNew = true; // the touch that opened the tooltip mustn't close it
};

// A button with a chest and its name, which opens the tooltip. Its template, WIDGET, is 72 by 96 canvas units.
class ChestInfoButtonController : public Engine::Component
{
public:
    static constexpr char WIDGET[] = "Krel/2.0_MainHub/ArenaChestWidget";

    struct Config
    {
        int league = 0;
        std::string nameLoc{};
        std::string image{};
        std::optional<ChestData> contents{};
    };

    void Init(Config newConfig);
    void OnClick();

    template <class F> static void Fields(F& f)
    {
        f("icon", &ChestInfoButtonController::icon);
        f("amountText", &ChestInfoButtonController::amountText);
        f("nameText", &ChestInfoButtonController::nameText);
        f("tooltipOrigin", &ChestInfoButtonController::tooltipOrigin);
        f.Method("OnClick", &ChestInfoButtonController::OnClick);
    }

private:
    Engine::Handle<Engine::Image> icon;
    Engine::Handle<Engine::Label> amountText;
    Engine::Handle<Engine::Label> nameText;
    Engine::Handle<Engine::SceneObject> tooltipOrigin; // where the tooltip opens; if null, at this object
    Config config;
};

// Shows a chest's contents in a tooltip with an arrow. Its template has `Contents: {use: chest_contents}`.
class ChestContentsTooltipController : public GlobalTooltipController
{
public:
    void Init(const std::string& chestId, const std::optional<ChestData>& data); // doesn't change the tooltip's text
    const std::string& ChestId() const { return shownChestId; }

    template <class F> static void Fields(F& f)
    {
        GlobalTooltipController::Fields(f);
        f("contents", &ChestContentsTooltipController::contents);
    }

private:
    Engine::Handle<ChestContentsView> contents;
    std::string shownChestId;
};

} // namespace Krel::UI

#pragma once
// What a chest holds, told where the player taps on it.

#include "ui/common/callouts/GlobalTooltipController.h"
#include "ui/store/chests/ChestViews.h"

#include <optional>

namespace Krel::UI {

// A bubble of which one is open at most. Any touch closes it.
class ChestInfoTooltipController : public Engine::Component
{
public:
    static constexpr char TEMPLATE[] = "Krel/2.0_MainHub/ChestContentsTooltip";

    // For the chest whose tooltip is open, this only closes it.
    static void OpenChestInfoTooltip(const std::string& chestId, const std::optional<ChestData>& data,
                                     glm::vec3 worldTarget, UILayer layer);
    static void CloseCurrentTooltip();

    template <class F> static void Fields(F& f) { f("contents", &ChestInfoTooltipController::contents); }

private:
    void OnLateUpdate() override;

    Engine::Handle<ChestContentsView> contents;
    std::string chestId;
    bool isNew = true; // opened in this frame
};

// A chest with its name that opens this tooltip: the template WIDGET, 72 by 96.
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
    Engine::Handle<Engine::SceneObject> tooltipOrigin; // none: its own object
    Config config;
};

// The same contents in a tooltip that points. Its template has `Contents: {use: chest_contents}`.
class ChestContentsTooltipController : public GlobalTooltipController
{
public:
    void Init(const std::string& chestId, const std::optional<ChestData>& data); // leaves its text alone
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

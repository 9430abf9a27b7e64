/*
 * Opens and closes the bubble that shows what a chest holds, and fills the button that opens it. A
 * tap on the button goes to OpenChestInfoTooltip, which replaces the open bubble or, for the same
 * chest, only closes it. The open bubble is kept in one static handle, which its late update
 * clears again when the player lets go.
 */
#include "ui/store/chests/ChestTooltips.h"

#include "engine/device/Input.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Constants.h"
#include "foundation/text/Text.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/images/KrelSpriteManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<ChestInfoTooltipController, ChestInfoButtonController,
                                      ChestContentsTooltipController>
    chestTooltipClasses;

static Engine::Handle<ChestInfoTooltipController> currentChestTooltip;

void ChestInfoTooltipController::OpenChestInfoTooltip(const std::string& chestId, const std::optional<ChestData>& data,
                                                      BubbleTarget target, UILayer layer)
{
    // Compared before the close, which empties the handle. With "amber3" open, a second tap on it
    // loads nothing, while a tap on "amber4" closes the old bubble and loads a new one.
    const bool wasOpen = currentChestTooltip && currentChestTooltip.Get()->chestId == chestId;
    CloseCurrentTooltip();
    auto* tooltip = wasOpen ? nullptr : UIPrefabsManager::Load<ChestInfoTooltipController>(TEMPLATE);
    if (!tooltip)
        return;
    currentChestTooltip = tooltip;
    tooltip->chestId = chestId;
    if (data && tooltip->contents)
        tooltip->contents.Get()->Show(*data);
    WindowsManager::AddToCanvas(tooltip->Object(), layer);
    BubblePlace::Set(Engine::RectTransform::Of(tooltip->Object()), std::move(target));
}

void ChestInfoTooltipController::CloseCurrentTooltip()
{
    if (const ChestInfoTooltipController* tooltip = std::exchange(currentChestTooltip, nullptr).Get())
        WindowsManager::RemoveFromCanvas(tooltip->Object());
}

// Closes the tooltip when the finger lifts, not when it touches the screen. Otherwise a second tap on the same chest
// would close the tooltip with the touch and open it again with the click. The mouse wheel closes it too, since a list
// moves what the tooltip points at.
void ChestInfoTooltipController::OnLateUpdate()
{
    using Engine::Input;
    // The exchange comes first, so the first late update only clears the flag and skips the test,
    // even if a pointer was released in that frame.
    if (!std::exchange(isNew, false) && (Input::WasPointerReleased() || Input::Wheel() != glm::vec2(0)))
        CloseCurrentTooltip();
}

void ChestInfoButtonController::Init(Config newConfig)
{
    config = std::move(newConfig);
    if (icon) {
        // Tries the sprite manager, then the common icons, and last the picture for a chest, so
        // `image` may also be a chest's id.
        auto sprite = KrelSpriteManager::Find(config.image);
        if (!sprite)
            sprite = UIPrefabsManager::LoadSprite(Constants::COMMON_ICONS_DIR + config.image);
        icon.Get()->SetSprite(sprite ? sprite : GetChestPicture(config.image));
    }
    if (amountText && config.contents)
        amountText.Get()->SetText(std::to_string(config.contents->totalCards));
    if (nameText)
        nameText.Get()->SetText(Tzor::Trevane::Localize(config.nameLoc));
}

void ChestInfoButtonController::OnClick()
{
    const Engine::SceneObject& origin = tooltipOrigin ? *tooltipOrigin.Get() : Object();
    // This key only tells whether the same tooltip is already open. Image "amber" with league 3
    // gives "amber3", so one picture in two leagues counts as two chests.
    ChestInfoTooltipController::OpenChestInfoTooltip(config.image + std::to_string(config.league), config.contents,
                                                     origin, UILayer::DIALOGUE);
}

void ChestContentsTooltipController::Init(const std::string& chestId, const std::optional<ChestData>& data)
{
    shownChestId = chestId;
    if (data && contents)
        contents.Get()->Show(*data);
}

} // namespace Krel::UI

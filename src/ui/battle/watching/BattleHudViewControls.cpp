/*
 * Turns clicks on the view buttons into calls of the functions given to Init, and remembers
 * whether the battle plays and which speed is chosen. Init and a click on the speed button both
 * end in UpdateSpeed, which reports the speed and then redraws the label and the images to match.
 */
#include "ui/battle/watching/BattleHudViewControls.h"

#include "engine/scene/ComponentClass.h"
#include "render/profiles/PlayerGFXLevel.h"
#include "render/profiles/RenderProfileManager.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

static const Engine::ComponentClasses<BattleHudViewControls> viewControlsClass;

void BattleHudViewControls::Init(Config actions)
{
    config = std::move(actions);
    if (playToggleImage)
        playToggleImage.Get()->Toggle(playing);
    // A weak device couldn't keep up with a faster battle.
    if (const auto* profiles = RenderProfileManager::Existing();
        profiles && profiles->ServerProfile() && PlayerGFXLevel::GetGFXLevelFromProfile(profiles->ServerProfile()) <= 1)
        SafeSetActive(speedToggleButton, false);
    currentSpeedIndex = 0;
    UpdateSpeed();
}

void BattleHudViewControls::OnClickCloseButton()
{
    if (config.onClose)
        config.onClose();
}

void BattleHudViewControls::OnClickCameraButton()
{
    if (config.onChangeCamera)
        config.onChangeCamera();
}

void BattleHudViewControls::OnClickPlayToggleButton()
{
    playing = !playing;
    if (playToggleImage)
        playToggleImage.Get()->Toggle(playing);
    if (config.onTogglePlay)
        config.onTogglePlay(playing);
}

void BattleHudViewControls::OnClickSpeedButton()
{
    // With the speeds 1, 2 and 3, the index goes 0, 1, 2 and then (2 + 1) % 3 = 0, back to 1x. The
    // list must hold at least one speed.
    currentSpeedIndex = (currentSpeedIndex + 1) % viewSpeedModifiers.size();
    UpdateSpeed();
}

void BattleHudViewControls::UpdateSpeed()
{
    // A watched match sets no onChangeSpeed, so its label and images stay as the template has
    // them.
    if (!config.onChangeSpeed)
        return;
    const float speed = viewSpeedModifiers[currentSpeedIndex];
    config.onChangeSpeed(speed);
    if (speedToggleButton)
        speedToggleButton.Get()->SetText(fmt::format("{}x", speed));
    for (size_t i = 0; i < speedToggles.size(); ++i)
        speedToggles[i].Get()->SetColor(i <= currentSpeedIndex ? speedToggleActiveColor : speedToggleInactiveColor);
}

} // namespace Krel::UI

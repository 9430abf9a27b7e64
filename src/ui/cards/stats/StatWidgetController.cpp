#include "ui/cards/stats/StatWidgetController.h"

#include "animation/AnimatorExtension.h"
#include "audio/AudioManager.h"
#include "engine/device/Input.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Template.h"
#include "foundation/Constants.h"
#include "foundation/text/Culture.h"
#include "foundation/text/Text.h"
#include "ui/cards/stats/StatsTooltipController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/widgets/CountUp.h"

namespace Krel::UI {

using Tzor::Trevane::AnimatorExtension::PlayWithCallback;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<StatWidgetBaseController, StatWidgetController> statWidgetClasses;

void StatWidgetBaseController::PlayIntro(Callback onComplete)
{
    StartRoutine(PlayWithCallback(animation, std::move(onComplete)));
}

void StatWidgetBaseController::PlayAnimationWithOptions(Engine::ClipPlayer* player, const std::string& clip,
                                                        bool queued, Callback callback)
{
    if (callback)
        StartRoutine(PlayWithCallback(player, clip, std::move(callback)));
    else if (player && queued)
        player->Queue(clip);
    else if (player)
        player->Play(clip);
}

void StatWidgetController::Set(Config value)
{
    config = std::move(value);
    upgradable = config.upgradable && config.Delta() > 0;
    const bool showsGain = upgradable && !config.startHidden;
    RichTextExtension::Text(statNameText, config.line.parsedName);
    RichTextExtension::Text(
        statValueText,
        config.line.parsedValue +
            (showsGain ? fmt::format(Constants::INLINE_POSITIVE_DELTA_FORMAT, config.line.parsedDeltaValue) : ""));
    ShowIcon();
    PlayAnim(config.startHidden ? Anims::HIDDEN : upgradable ? Anims::PULSE_LOOP : Anims::IDLE);
    SafeSetActive(infoButton, !config.popUpStats.empty());
}

// The symbols are white; their templates give them their colours.
void StatWidgetController::ShowIcon()
{
    const auto source = UIPrefabsManager::LoadTemplate(config.line.GetIconPath());
    const auto* look = source ? source->Root().Get<Engine::Image>() : nullptr;
    if (Engine::Image* image = statIcon.Get(); image && look) {
        image->SetSprite(look->GetSprite());
        image->SetColor(look->GetColor());
        image->SetBottomColor(look->BottomColor());
    }
}

void StatWidgetController::PlayIntro(Callback onComplete)
{
    PlayAnim(Anims::INTRO, false, [this, onComplete = std::move(onComplete)] {
        PlayAnim(upgradable ? Anims::PULSE : Anims::IDLE);
        if (onComplete)
            onComplete();
    });
}

void StatWidgetController::PlayAnim(Anims anim, bool queued, Callback callback)
{
    constexpr std::array CLIPS{"StatWidgetIdle",    "StatWidgetHidden",      "StatWidgetIntro",
                               "StatWidgetLevelUp", "StatWidgetLevelUpLoop", "StatWidgetIdleFast"};
    const auto index = static_cast<size_t>(anim);
    const bool isIdle =
        index >= CLIPS.size() || ((anim == Anims::PULSE || anim == Anims::PULSE_LOOP) && config.Delta() < 1);
    PlayAnimationWithOptions(animation.Get(), CLIPS[isIdle ? 0 : index], queued, std::move(callback));
}

void StatWidgetController::PlayAnimateDelta(Callback onComplete, float seconds)
{
    if (config.Delta() > 0)
        StartRoutine(AnimateDeltaRoutine(std::move(onComplete), seconds));
    else if (onComplete)
        onComplete();
}

std::string StatWidgetController::ValueText(int value, int secondary) const
{
    if (config.line.timeStat)
        return ParseToTime(value / 100);
    return config.line.GetSecondaryIntValue() > 0 ? fmt::format("{}-{}", value, secondary) : std::to_string(value);
}

Engine::Routine StatWidgetController::AnimateDeltaRoutine(Callback onComplete, float seconds)
{
    const StatInfoUtility::IStatInfo& line = config.line;
    std::string shown;
    for (::UI::CountUp count(seconds); count.Advance();) {
        const std::string text = ValueText(count.Between(line.GetIntValue(), line.GetIntNextValue()),
                                           count.Between(line.GetSecondaryIntValue(), line.GetSecondaryIntNextValue()));
        if (std::exchange(shown, text) != text && !audioBankProgressId.empty())
            AudioManager::PlayTick(audioBankProgressId);
        RichTextExtension::Text(statValueText, text);
        co_await Engine::NextFrame();
    }
    SetTextToTarget();
    if (onComplete)
        onComplete();
}

// A stat that the upgrade doesn't change keeps its text, which may be a word.
void StatWidgetController::SetTextToTarget()
{
    const StatInfoUtility::IStatInfo& line = config.line;
    PlayAnim(Anims::IDLE);
    if (config.Delta() == 0)
        return;
    const std::string value = ValueText(line.GetIntNextValue(), line.GetSecondaryIntNextValue());
    const std::string gain = ValueText(config.Delta(), line.GetSecondaryIntNextValue() - line.GetSecondaryIntValue());
    const bool showsGain = upgradable || line.timeStat;
    RichTextExtension::Text(statValueText,
                            value + (showsGain ? fmt::format(Constants::INLINE_POSITIVE_DELTA_FORMAT, gain) : ""));
}

std::string StatWidgetController::ParseToTime(int tenths)
{
    return fmt::format("{} {}", Tzor::Trevane::Culture::Current().FormatNumber(tenths / 10.0, tenths % 10 != 0 ? 1 : 0),
                       Tzor::Trevane::Localize("ID_STAT_CARD_SECONDS"));
}

void StatWidgetController::OnClickInfo()
{
    if (statsTooltip)
        StatsTooltipController::HideStatsTooltip();
    else if (!config.popUpStats.empty())
        StartRoutine(ShowUnitTooltip());
}

// The button is off while the tooltip is open, so that the tap which closes the tooltip doesn't open it again.
Engine::Routine StatWidgetController::ShowUnitTooltip()
{
    statsTooltip = UIPrefabsManager::Load<StatsTooltipController>("Krel/3.0_DeckManagement/CardSpawnUnitInfoTooltip");
    if (!statsTooltip)
        co_return;
    statsTooltip.Get()->SetStats(config.popUpStats, config.upgradable,
                                 "Krel/3.0_DeckManagement/CardSpawnUnitInfoStatWidget");
    const Engine::SceneObject& origin = infoButton ? infoButton.Get()->Object() : Object();
    StatsTooltipController::ShowStatsTooltip(statsTooltip.Get(), origin, UILayer::DIALOGUE);
    if (infoButton)
        infoButton.Get()->interactable = false;
    co_await Engine::Until([this] { return !statsTooltip; });
    if (infoButton)
        infoButton.Get()->interactable = true;
}

// In the windows that appear after a level-up, which set startHidden, the space bar repeats the count-up to the new
// value.
void StatWidgetController::OnUpdate()
{
    if (config.startHidden && Engine::Input::WasKeyPressed(Engine::Key::SPACE))
        PlayAnimateDelta({}, 1);
}

void StatWidgetController::OnDestroy()
{
    if (statsTooltip)
        StatsTooltipController::HideStatsTooltip();
}

} // namespace Krel::UI

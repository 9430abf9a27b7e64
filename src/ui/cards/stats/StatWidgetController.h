#pragma once
// One line of stats: icon, name and value, what an upgrade adds, and a button for the stats of the unit that the line
// is about. Callbacks may be empty, and are dropped if the widget is hidden first.

#include "animation/ClipPlayer.h"
#include "canvas/Image.h"
#include "ui/cards/stats/CardStats.h"
#include "ui/framework/controls/ButtonBaseController.h"

namespace Krel::UI {

class StatsTooltipController;

// The base of lines that have an intro: those of stats, and those of a guild's perks.
class StatWidgetBaseController : public Tzor::Trevane::UI::UIComponentBase
{
public:
    using Callback = std::function<void()>;

    std::string audioBankProgressId = "ui_progress"; // the sound of a counting number; empty for none
    Engine::Handle<Engine::ClipPlayer> animation;

    virtual void PlayIntro(Callback onComplete = {}); // plays the default clip
    // A clip with a callback starts at once, even with `queued`.
    void PlayAnimationWithOptions(Engine::ClipPlayer* player, const std::string& clip, bool queued, Callback callback);

    template <class F> static void Fields(F& f)
    {
        f("audioBankProgressId", &StatWidgetBaseController::audioBankProgressId);
        f("animation", &StatWidgetBaseController::animation);
    }
};

class StatWidgetController : public StatWidgetBaseController
{
public:
    struct Config
    {
        StatInfoUtility::IStatInfo line;
        bool upgradable = false;  // shows what the next level adds
        bool startHidden = false; // the line stays invisible until its intro
        StatInfoUtility::StatList popUpStats{};

        int Delta() const { return line.GetIntNextValue() - line.GetIntValue(); }
    };

    enum class Anims
    {
        IDLE,
        HIDDEN,
        INTRO,
        PULSE, // PULSE and PULSE_LOOP only play for a value that grows
        PULSE_LOOP,
        IDLE_FAST,
    };

    void Set(Config value);
    void PlayIntro(Callback onComplete = {}) override;
    void PlayAnim(Anims anim, bool queued = false, Callback callback = {});
    void PlayAnimateDelta(Callback onComplete, float seconds); // counts up to the next level's value
    void SetTextToTarget(); // shows the next level's value, followed by the gain: "3022 + 102"
    static std::string ParseToTime(int tenths);

    void OnClickInfo();

    template <class F> static void Fields(F& f)
    {
        StatWidgetBaseController::Fields(f);
        f("statIcon", &StatWidgetController::statIcon);
        f("statName", &StatWidgetController::statNameText);
        f("statValue", &StatWidgetController::statValueText);
        f("infoButton", &StatWidgetController::infoButton);
        f.Method("OnClickInfo", &StatWidgetController::OnClickInfo);
    }

private:
    void OnUpdate() override;
    void OnDestroy() override;
    void ShowIcon();
    std::string ValueText(int value, int secondary) const;
    Engine::Routine AnimateDeltaRoutine(Callback onComplete, float seconds);
    Engine::Routine ShowUnitTooltip();

    Engine::Handle<Engine::Image> statIcon;
    Engine::Handle<Engine::Label> statNameText;
    Engine::Handle<Engine::Label> statValueText;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> infoButton;

    Config config;
    bool upgradable = false;
    Engine::Handle<StatsTooltipController> statsTooltip;
};

} // namespace Krel::UI

#pragma once
// The health bars of a battle, on the layer BATTLE. They come from the effects' pool and go back to it. This component
// of the battle's object hides them during the intro, and removes them when the match is over.

#include "battle/events/BattleEvents.h"
#include "engine/scene/Singleton.h"

namespace Krel {
class KrelActor;
}

namespace Krel::UI {

class HealthBarBaseController;

class HealthBars : public Engine::Singleton<HealthBars>
{
public:
    HealthBarBaseController* AddHealthBar(KrelActor& actor); // null without the UI, or after the match
    void RemoveHpBar(HealthBarBaseController& bar);          // ignores a bar that has already been removed

    void RefreshHealthBars(bool hide);
    void CleanUp();

    const std::vector<Engine::Handle<HealthBarBaseController>>& All() const { return bars; }

private:
    void OnCreate() override;
    void OnDestroy() override { CleanUp(); }
    void OnGameEvent(const KrelGameEvent& event);

    std::vector<Engine::Handle<HealthBarBaseController>> bars;
    bool areHidden = false;
};

} // namespace Krel::UI

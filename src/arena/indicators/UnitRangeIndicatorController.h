#pragma once
// A ring on the ground that shows the reach of a building or a spell. It lies below the ghost of a card that is being
// placed, below an actor, or where splash damage lands. The ring of a spell's actor turns into a timer when the spell
// takes effect. Rings destroy themselves, so keep a Handle.

#include "arena/indicators/SpawnIndicatorController.h"
#include "simulation/match/AIEvent.h"

namespace Krel {

class KrelActor;

class UnitRangeIndicatorController : public Engine::Component
{
public:
    // Makes the ring that a unit names, or the plain one if the name is empty, in a team's colour or white. Null if its
    // template is missing.
    static UnitRangeIndicatorController* Create(std::string_view name, std::optional<int> team);

    void Init(float diameter, bool spawnPreview); // the diameter is in tiles; a preview's ring isn't rotated
    void Follow(Engine::SceneObject& object);     // keeps the ring below this object from now on
    void Toggle(bool on);
    bool IsShown() const { return indicatorRect && indicatorRect.Get()->IsActive(); }

    void RegisterRangeIndicator(KrelActor& owner); // the ring follows the actor, reacts to its events and ends with it
    void ValidateSpellTimer();                     // turns the ring into a timer if its actor has a lifetime
    void StartPlayOutToDeath();
    void CleanUp() { Object().Destroy(); }

    template <class F> static void Fields(F& f)
    {
        using R = UnitRangeIndicatorController;
        f("anim", &R::anim);
        f("adjust", &R::adjust);
        f("removeOnDeploy", &R::removeOnDeploy);
        f("showClock", &R::showClock);
        f("indicatorRect", &R::indicatorRect);
        f("spellDropArea", &R::spellDropArea);
        f("radialTimer", &R::radialTimer);
    }

private:
    void OnLateUpdate() override;
    void OnAIEvent(const Tzor::Simulation::AIEvent& event);
    Engine::Routine PlayOut();

    Engine::Handle<Engine::ClipPlayer> anim;
    bool adjust = true; // false: the ring keeps the size of its template
    bool removeOnDeploy = false;
    bool showClock = true;
    Engine::Handle<Engine::SceneObject> indicatorRect;    // one tile wide
    Engine::Handle<Engine::SceneObject> spellDropArea;    // hidden once the timer starts
    Engine::Handle<SpawnIndicatorController> radialTimer; // the template's own timer; none: a new one is made

    Engine::Handle<Engine::SceneObject> followed;
    Engine::Handle<KrelActor> actor;
    bool hasActor = false;
    bool isPlayingOut = false;
};

} // namespace Krel

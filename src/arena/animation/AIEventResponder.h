#pragma once
// One rule of a unit's template: when an event of its agent comes, it plays a state, an effect, a move or a sound, or
// changes props. Each unit has its own copy, in its KrelAnimator.

#include "arena/animation/AIEventConditions.h"
#include "audio/AudioEvent.h"
#include "engine/scene/Template.h"

class FX;

namespace Krel {

class KrelActor;

struct AnimProp
{
    enum class PropAction
    {
        SHOW,
        HIDE,
        SPAWN_DESTROY, // leaves a copy of the template `spawned` where the unit stands
    };

    struct PropCondition
    {
        int statType = 0; // a number of Tzor::Simulation::StatTypes
        Comparison comparison = Comparison::EQUAL;
        int value = 0;

        template <class F> static void Fields(F& f)
        {
            f("statType", &PropCondition::statType);
            f("comparison", &PropCondition::comparison);
            f("value", &PropCondition::value);
        }
    };

    PropAction action = PropAction::HIDE;
    Engine::Handle<Engine::SceneObject> prop;
    Engine::AssetRef<Engine::Template> spawned;
    float duration = 1; // how many seconds the copy of `spawned` stays; 0: for good
    std::string destroyEffect;
    std::vector<PropCondition> conditions;
    bool needsAll = false;

    bool Check(const Tzor::Simulation::AgentData& data) const;
    void Run(KrelActor& actor) const;

    template <class F> static void Fields(F& f)
    {
        f("action", &AnimProp::action);
        f("prop", &AnimProp::prop);
        f("spawned", &AnimProp::spawned);
        f("duration", &AnimProp::duration);
        f("destroyEffect", &AnimProp::destroyEffect);
        f("conditions", &AnimProp::conditions);
        f("needsAll", &AnimProp::needsAll);
    }
};
JSON_ENUM(AnimProp::PropAction, SHOW, HIDE, SPAWN_DESTROY)

struct AIEventResponder
{
    AnimEventConditionSet when;
    AnimEventConditionSet until; // events that stop a persistent effect
    int configID = -1;           // only units with this prefabConfig in their data obey the rule; -1: all do
    int maxActivationCount = -1; // how often the rule may run; -1: any number of times

    std::string state; // the animator's state to play
    std::string move;
    std::vector<AnimProp> props;

    std::string effect;
    bool persistent = false; // the effect loops, and meanwhile the rule doesn't run again
    bool stopOnDeath = true;
    bool playECOnTarget = false;
    bool invertECAttachment = false; // the effect plays on the unit, with its particles aimed at the target
    bool useTeamForEC = false;
    bool useActorRendererForEC = false; // the effect's models get the team's colour

    AudioEventRef audioToTrigger;
    std::string playAudioId; // a name for the sound, by which another rule can stop it
    std::string stopAudioId;

    bool CheckID(int config) const { return configID == -1 || configID == config; }
    void Run(const Tzor::Simulation::AIEvent& event, KrelActor& actor);
    void Stop();

    template <class F> static void Fields(F& f)
    {
        using R = AIEventResponder;
        f("when", &R::when);
        f("until", &R::until);
        f("configID", &R::configID);
        f("times", &R::maxActivationCount);
        f("state", &R::state);
        f("move", &R::move);
        f("props", &R::props);
        f("effect", &R::effect);
        f("persistent", &R::persistent);
        f("stopOnDeath", &R::stopOnDeath);
        f("onTarget", &R::playECOnTarget);
        f("aimed", &R::invertECAttachment);
        f("byTeam", &R::useTeamForEC);
        f("inTeamColor", &R::useActorRendererForEC);
        f("sound", &R::audioToTrigger);
        f("playAudioId", &R::playAudioId);
        f("stopAudioId", &R::stopAudioId);
    }

private:
    void PlayState(const Tzor::Simulation::AIEvent& event, KrelActor& actor) const;
    void PlayEffect(const Tzor::Simulation::AIEvent& event, KrelActor& actor);

    int activationCount = 0;
    Engine::Handle<FX> currentFx;
};

} // namespace Krel

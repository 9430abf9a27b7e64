#pragma once
// On the root of a unit's template. Answers the events of the unit's agent with animator states, effects and moves, by
// the template's rules. It adapts the animator's speed to the agent's, and advances the moves by the ticks of the
// battle. Its actor calls Init and passes it the events; on a placement ghost it does nothing.

#include "animation/Animator.h"
#include "animation/Curve.h"
#include "arena/animation/AIEventResponder.h"
#include "graphics/materials/Material.h"

#include <map>

class Move;

namespace Tzor::Simulation {
struct AIDamageOrder;
}

namespace Krel {

class KrelAnimator : public Engine::Component
{
public:
    static constexpr std::string_view ANIM_ABILITY_TRIGGER = "an_chr_ability0_default";
    static constexpr std::string_view ANIM_INTRO = "an_chr_intro";
    static constexpr std::string_view ANIM_ACT_INTRO = "an_chr_act_intro";

    enum class IntroStates
    {
        DEPLOY,
        SPAWN,
        ACT,
    };

    enum class SpeedModTypes
    {
        HIT_SPEED, // the state and its move last as long as one attack
        MOVE_SPEED,
        NONE,
    };

    // The move that plays with one state of the animator.
    struct AnimMoveSet
    {
        std::string move;
        SpeedModTypes speedMod = SpeedModTypes::HIT_SPEED;
        bool forceMoveAnim = false; // plays the move on the unit itself, not on the targets of its hit
        // The effects of the move that look different for the opponent's units, each with its replacement.
        // "ec_hit_small_default" is replaced even without an entry.
        Json::OrderedMap<std::string, std::string> opponentsEffects;

        Engine::Handle<Move> running;
        float speed = 1;

        template <class F> static void Fields(F& f)
        {
            f("move", &AnimMoveSet::move);
            f("speedMod", &AnimMoveSet::speedMod);
            f("forceMoveAnim", &AnimMoveSet::forceMoveAnim);
            f("opponentsEffects", &AnimMoveSet::opponentsEffects);
        }
    };

    struct MaterialConfig
    {
        Engine::AssetRef<Engine::Material> material;
        glm::vec2 uvSpeed{0, 0};

        template <class F> static void Fields(F& f)
        {
            f("material", &MaterialConfig::material);
            f("uvSpeed", &MaterialConfig::uvSpeed);
        }
    };

    // The rules have names only so that a template can replace single rules of the piece that it is based on.
    Json::OrderedMap<std::string, AIEventResponder> eventResponders;
    Json::OrderedMap<std::string, AnimMoveSet> animMoveSets; // by the animator's state
    std::vector<MaterialConfig> materialConfigs;
    std::vector<CustomFXConfig> fxConfigs;      // effects that the unit's hits put on their targets
    std::vector<CustomFXConfig> statusConfigs;  // effects on the unit itself while it has a status
    std::optional<ScaleUnitConfig> scaleConfig; // how the unit's hits squash their targets; none: they don't
    Engine::AssetRef<Engine::Template> remains; // the ruin that a tower leaves

    bool startSleeping = false;
    bool startHidden = false;
    bool loopAttackAnimation = false;
    std::optional<IntroStates> introState; // none: the unit has no intro
    bool lerpIn = true;                    // the unit drops in from above when it is deployed
    bool lerpInOnSpawn = false;
    bool buildingLerp = false; // the unit drops in even if it is a building

    AnimEventConditionSet scaleEvent; // the events that start a KrelAnimatorScaler with these curves
    Engine::Curve scaleCurveX, scaleCurveY, scaleCurveZ;
    float scaleDuration = 1;

    Engine::Handle<Engine::SceneObject> rotateObjectOnTarget; // the turret; if empty, "cannonbase" or "cannonpivot"
    Engine::Handle<Engine::SceneObject> rotationObject;       // spins all the time; the unit itself then never turns
    float rotationDelay = 0;                                  // seconds without a target until the turret turns back
    float rotationSpeed = 1; // turns per second of rotationObject; for the turret, a factor on its usual speed

    std::vector<Engine::AssetRef<Engine::AnimatorController>> overrideControllers; // by the unit's index in its horde

    void Init(KrelActor& owner);
    void OnAIEvent(const Tzor::Simulation::AIEvent& event);
    void UpdateTicks(float dt);
    void PlayAsProp(); // to be called in place of Init on a prop that a rule has spawned

    Engine::Animator* Anim() const { return animator.Get(); } // null for a unit with keyframes, and for most spells
    void PlayState(std::string_view state, int special);
    void PlayIntroAnimation(IntroStates now); // plays the intro if introState equals `now`

    void PauseAnimator();
    void FreezeAnimation();     // for good, as in death
    void SetActive(bool value); // an inactive KrelAnimator ignores events
    void StopPersistentEffects();

    void PlayMove(std::string_view id);
    void PlayMoveSetAfterTick(std::string_view state) { dueMoveSet = state; } // the hit is known only after the tick
    void StopAllMoves(); // except for abilities and the move that PlayMove has started

    void PlayCustomAudio(const std::string& id, AudioEvent* sound);
    void StopCustomAudio(const std::string& id);

    static bool AgentIsMoving(const Tzor::Simulation::AgentView& agent);

    template <class F> static void Fields(F& f)
    {
        using A = KrelAnimator;
        f("rules", &A::eventResponders);
        f("moves", &A::animMoveSets);
        f("materialConfigs", &A::materialConfigs);
        f("hitEffects", &A::fxConfigs);
        f("statusEffects", &A::statusConfigs);
        f("scaleOnHit", &A::scaleConfig);
        f("remains", &A::remains);
        f("startSleeping", &A::startSleeping);
        f("startHidden", &A::startHidden);
        f("loopAttackAnimation", &A::loopAttackAnimation);
        f("introState", &A::introState);
        f("lerpIn", &A::lerpIn);
        f("lerpInOnSpawn", &A::lerpInOnSpawn);
        f("buildingLerp", &A::buildingLerp);
        f("scaleEvent", &A::scaleEvent);
        f("scaleCurveX", &A::scaleCurveX);
        f("scaleCurveY", &A::scaleCurveY);
        f("scaleCurveZ", &A::scaleCurveZ);
        f("scaleDuration", &A::scaleDuration);
        f("rotateObjectOnTarget", &A::rotateObjectOnTarget);
        f("rotationObject", &A::rotationObject);
        f("rotationDelay", &A::rotationDelay);
        f("rotationSpeed", &A::rotationSpeed);
        f("overrideControllers", &A::overrideControllers);
    }

private:
    void OnUpdate() override;
    void OnDestroy() override;

    void BindMoveSets();
    void PlayMoveSet(std::string_view state);
    Move* LoadMove(std::string_view id);
    bool PlayAtTargets(Move& move, float speed) const;

    Engine::Handle<KrelActor> actor;
    Engine::Handle<Engine::Animator> animator;
    Engine::Handle<Move> singleMove;
    std::map<std::string, int> activeAudioEvents;
    std::string dueMoveSet;
    bool hasIntroClip = false;
    bool hasActIntroClip = false;
    bool isActive = true;
    bool isFrozen = false;
};
JSON_ENUM(KrelAnimator::IntroStates, DEPLOY, SPAWN, ACT)
JSON_ENUM(KrelAnimator::SpeedModTypes, HIT_SPEED, MOVE_SPEED, NONE)

} // namespace Krel

/*
 * Turns what happens to a unit's agent into animator states, effects and moves. For a unit, Init
 * must come first: it ties the component to its actor, fits the state speeds to the unit's data
 * and registers UpdateTicks. Entering an animator state leads through PlayMoveSet to a move, aimed
 * at the targets of the pending hit or played on the unit itself. A running move advances by
 * frames in OnUpdate or by battle ticks in UpdateTicks, as its useStandardUpdate says, so that no
 * move gets both.
 */
#include "arena/animation/KrelAnimator.h"

#include "arena/KrelTickManager.h"
#include "arena/actors/ActorRegistry.h"
#include "arena/animation/AnimatorHelpers.h"
#include "audio/AudioManager.h"
#include "battle/game/KrelGame.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "fx/FXManager.h"
#include "fx/props/FXPropController.h"

namespace Krel {

using namespace Tzor::Simulation;

namespace {

const Engine::ComponentClasses<KrelAnimator> unitAnimatorClass;

constexpr Engine::AnimatorParameter MOVING = "moving";
constexpr std::string_view SMALL_HIT = "ec_hit_small_default";

// The name alone decides. Such a state plays its move without a pending hit, keeps its pace when
// the agent's speed changes, and survives StopAllMoves.
bool IsAbilityState(std::string_view state)
{
    return state.find("special") != std::string_view::npos;
}

void DestroyMove(Engine::Handle<Move>& move)
{
    // Empties the handle before destroying the object, and does nothing if the move is already
    // gone.
    if (Move* running = std::exchange(move, {}).Get())
        running->Object().Destroy();
}

} // namespace

void KrelAnimator::Init(KrelActor& owner)
{
    actor = &owner;
    animator = Object().Get<Engine::Animator>();
    if (Engine::Animator* states = Anim()) {
        // The controller must be set before BindMoveSets, which reads the clips and behaviours in
        // use.
        if (const int place = owner.Agent().HordeIndex(); place >= 0 && place < std::ssize(overrideControllers))
            states->SetController(overrideControllers[place]);
        // A sleeping unit or one with an intro skips the idle start. Otherwise agent 3, for
        // example, begins at fract(1.14) = 0.14.
        if (startSleeping)
            states->SetTrigger("sleep");
        else if (!introState) // each unit begins at a different time, or neighbours would blink and sway together
            states->Play("an_chr_idle_default", glm::fract(0.38f * static_cast<float>(owner.AgentIndex())));
        BindMoveSets();
    }
    if (auto* props = Object().Get<FXPropController>(); props && owner.Agent().ProgramIndex() > 0)
        props->RestorePropStates();
    for (const MaterialConfig& config : materialConfigs)
        if (Engine::Material* material = config.material.Get()) {
            material->SetFloat("_MainTexUVSpeedX", config.uvSpeed.x);
            material->SetFloat("_MainTexUVSpeedY", config.uvSpeed.y);
        }
    if (KrelTickManager* ticks = KrelTickManager::Existing())
        ticks->RegisterTickUpdate({this, &KrelAnimator::UpdateTicks});
}

// Fits the clips to the unit's data: a clip of 1.5 seconds with a hitSpeed of 1200 ms gets the
// speed 1500 / 1200 = 1.25. The same factor goes to the animator, as the state's name plus
// "_speed", and to the move, so both stay in step. With NONE, or a time or length of 0, the speed
// stays 1.
void KrelAnimator::BindMoveSets()
{
    Engine::Animator& states = *Anim();
    const AgentData& data = actor.Get()->Data();
    for (const auto& [name, clip] : states.ClipsInUse()) {
        hasIntroClip |= name == ANIM_INTRO;
        hasActIntroClip |= name == ANIM_ACT_INTRO;
        for (auto& [state, set] : animMoveSets) {
            const int ms = set.speedMod == SpeedModTypes::HIT_SPEED ? data.hitSpeed : data.moveSpeed;
            if (state != name || set.speedMod == SpeedModTypes::NONE || ms <= 0 || clip->length <= 0)
                continue;
            set.speed = clip->length * 1000 / ms;
            states.SetFloat(state + "_speed", set.speed);
        }
    }
    // Only ENTER may start a move: PlayMoveSet destroys the running one, so answering UPDATE or IK
    // would restart it over and over.
    for (auto* behaviour : states.Behaviours<KrelAnimatorStateBehaviour>())
        behaviour->onEvent.Add({this, [this](const KrelAnimatorStateBehaviour::StateEvent& event) {
                                    if (event.eventType == KrelAnimatorStateBehaviour::StateEventTypes::ENTER)
                                        PlayMoveSet(event.state);
                                }});
}

// The moves have objects of their own, so they are destroyed here explicitly, abilities included.
void KrelAnimator::OnDestroy()
{
    for (auto& [name, responder] : eventResponders)
        responder.Stop();
    for (auto& [state, set] : animMoveSets)
        DestroyMove(set.running);
    DestroyMove(singleMove);
}

void KrelAnimator::OnAIEvent(const AIEvent& event)
{
    KrelActor* owner = actor.Get();
    if (!owner || !isActive || ActorManager::IsCatchingUp())
        return;
    const int config = owner->Data().prefabConfig;
    // Starting comes before stopping, so if an event matches both `when` and `until` of a
    // persistent rule, the rule ends up stopped.
    for (auto& [name, responder] : eventResponders)
        if (responder.when.Matches(event) && responder.CheckID(config))
            responder.Run(event, *owner);
    for (auto& [name, responder] : eventResponders)
        if (responder.persistent && responder.until.Matches(event) && responder.CheckID(config))
            responder.Stop();
    if (scaleEvent.Matches(event))
        Object().Add<KrelAnimatorScaler>().Set(scaleDuration, scaleCurveX, scaleCurveY, scaleCurveZ);
}

void KrelAnimator::StopPersistentEffects()
{
    for (auto& [name, responder] : eventResponders)
        if (responder.persistent)
            responder.Stop();
}

// Only switching off has an immediate effect. Switching on lets later events through but doesn't
// bring back the stopped effects.
void KrelAnimator::SetActive(bool value)
{
    isActive = value;
    if (isActive)
        return;
    StopPersistentEffects();
    StopAllMoves();
}

void KrelAnimator::OnUpdate()
{
    const auto dt = static_cast<float>(Engine::Clock::Instance().FrameTime());
    if (Move* move = singleMove.Get())
        move->UpdateState(dt);
    for (auto& [state, set] : animMoveSets)
        if (Move* move = set.running.Get(); move && move->useStandardUpdate)
            move->UpdateState(set.speed * dt);

    const KrelGame* game = KrelGame::Existing();
    Engine::Animator* states = Anim();
    // Returning here leaves the animator's speed as it was, which keeps a frozen unit still and
    // holds a speed set before the battle runs.
    if (!states || !actor || isFrozen || !game || game->GameState() != KrelGame::GameStates::RUNNING)
        return;
    const AgentView& agent = actor.Get()->Agent();
    // A program speed of 100 is the normal pace, so 150 gives 1.5.
    states->speed = agent.FreezeFrame() || game->Clock().isTickingDisabled ? 0 : agent.GetProgramSpeed() / 100.f;
    states->SetBool(MOVING, AgentIsMoving(agent));
}

bool KrelAnimator::AgentIsMoving(const AgentView& agent)
{
    const AgentData& data = agent.Data();
    // A spell that does no damage on its way doesn't count as moving, even if its position
    // changes.
    const bool isStillSpell = data.GetMoveType() == GameplayCommon::MovementTypes::SPELL && data.moveDamage == 0;
    return !isStillSpell && agent.StunCount() <= 0 && agent.FreezeCount() <= 0 &&
           (agent.MoveX() != 0 || agent.MoveY() != 0);
}

void KrelAnimator::UpdateTicks(float dt)
{
    // Emptied before playing, so a request is tried once. The move it starts also gets this tick's
    // time in the loop below.
    if (!dueMoveSet.empty())
        PlayMoveSet(std::exchange(dueMoveSet, {}));
    for (auto& [state, set] : animMoveSets)
        if (Move* move = set.running.Get(); move && actor && !move->useStandardUpdate) {
            const float pace = IsAbilityState(state) ? 1 : actor.Get()->Agent().GetProgramSpeed() / 100.f;
            move->UpdateState(set.speed * pace * dt);
        }
}

void KrelAnimator::PlayState(std::string_view state, int special)
{
    Engine::Animator* states = Anim();
    if (!states)
        return;
    states->SetBool(MOVING, false);
    states->SetInt("an_chr_ability_special_index", special);
    states->SetTrigger(state);
    if (state == ANIM_ABILITY_TRIGGER && loopAttackAnimation)
        states->SetBool("loop", true);
}

// DEPLOY and SPAWN share one clip and trigger; ACT has its own. A unit without introState never
// matches. The speed becomes 0 even if the clip is missing, until OnUpdate sets it again in a
// running game.
void KrelAnimator::PlayIntroAnimation(IntroStates now)
{
    Engine::Animator* states = Anim();
    if (!states || introState != now || ActorManager::IsCatchingUp())
        return;
    states->speed = 0;
    if (now == IntroStates::ACT ? hasActIntroClip : hasIntroClip)
        states->SetTrigger(now == IntroStates::ACT ? "act_intro" : "intro");
}

// Holds only until OnUpdate next sets the speed; FreezeAnimation also sets isFrozen to prevent
// that.
void KrelAnimator::PauseAnimator()
{
    if (Engine::Animator* states = Anim())
        states->speed = 0;
}

void KrelAnimator::FreezeAnimation()
{
    PauseAnimator();
    isFrozen = true;
}

// Loads a move. It plays on the unit itself unless it gets other targets.
Move* KrelAnimator::LoadMove(std::string_view id)
{
    Move* move = FXManager::Instance().LoadMove(id, Object());
    if (move) {
        move->currentTime = 0;
        move->SetTargets({FXHitData{.target = &Object()}});
    }
    return move;
}

void KrelAnimator::PlayMove(std::string_view id)
{
    DestroyMove(singleMove);
    singleMove = LoadMove(id);
    if (Move* move = singleMove.Get()) {
        // Going by frames lets the move run without Init, which is what registers the ticks;
        // PlayAsProp relies on this.
        move->useStandardUpdate = true;
        move->Play();
    }
}

void KrelAnimator::PlayAsProp()
{
    for (const auto& [state, set] : animMoveSets)
        if (state == ANIM_INTRO)
            PlayMove(set.move);
}

// Starts the move of a state afresh, replacing one that still runs. The callbacks are set before
// Play so that they apply from its first effect. If the move needs a hit and PlayAtTargets finds
// none to show, it is destroyed unplayed.
void KrelAnimator::PlayMoveSet(std::string_view state)
{
    const auto found = std::ranges::find_if(animMoveSets, [&](const auto& entry) { return entry.first == state; });
    KrelGame* game = KrelGame::Existing();
    if (found == animMoveSets.end() || !actor || !game || !isActive)
        return;
    AnimMoveSet& set = found->second;
    DestroyMove(set.running);
    Move* move = LoadMove(set.move);
    set.running = move;
    if (!move)
        return;

    // The callbacks hold copies of the team and the replacements, so they depend on neither the
    // actor nor the set.
    const int team = actor.Get()->Team();
    move->useStandardUpdate = game->Simulation().MatchOver();
    move->FXPropCreatedCallback = [team](Engine::SceneObject& prop) {
        KrelActor::InitializeActorRenderer(prop, team, nullptr);
    };
    if (team == 1)
        move->FXECStart = [others = set.opponentsEffects](const std::string& id) {
            // An entry of the template wins over the built-in replacement of the small hit.
            for (const auto& [own, other] : others)
                if (own == id)
                    return other;
            return id == SMALL_HIT ? OpponentsEffect(id) : id;
        };
    if (set.forceMoveAnim || IsAbilityState(state))
        move->Play();
    else if (!PlayAtTargets(*move, set.speed))
        DestroyMove(set.running);
}

// Plays the move against the targets of the unit's pending hit. False if there is no such hit, or the unit will be dead
// before it strikes.
bool KrelAnimator::PlayAtTargets(Move& move, float speed) const
{
    const KrelActor& owner = *actor.Get();
    const AISystem& simulation = KrelGame::Instance().Simulation();
    const AgentView& agent = owner.Agent();
    const bool isOnSelf = owner.Data().attackOriginOnSelf == 1 || owner.Data().IsSpellOrSpecial();
    const auto order = simulation.FindDamageOrder(owner.AgentIndex(), isOnSelf ? 0 : agent.TargetID());
    const int now = simulation.TotalTicks();
    // A KillFrame below 1 means that no death is set. At tick 100, with an attackSpeedTick of 10
    // and a KillFrame of 105, the strike would come at 110, so the move isn't played.
    if (!order || (agent.KillFrame() >= 1 && now + order->attackSpeedTick > agent.KillFrame()))
        return false;

    const ActorRegistry& registry = ActorRegistry::Instance();
    const KrelActor* primary = isOnSelf ? &owner : registry.GetActor(order->targetID);
    if (!primary)
        return false;
    std::vector<FXHitData> targets{{.target = &primary->Object()}};
    // A further target without an actor is left out, while a missing primary target cancels the
    // move.
    for (const int id : order->secondaryTargetIDs)
        if (const KrelActor* further = registry.GetActor(id))
            targets.push_back({.target = &further->Object()});
    move.SetTargets(std::move(targets));
    if (owner.Data().projectileSpeed > 0) {
        const auto flight = std::make_shared<FXKrelCustomInfo>();
        flight->ProjectileTime = static_cast<float>(order->tick);
        flight->TeamId = owner.Team();
        move.SetCustomInfo(flight);
    }
    move.Play();
    // Catches up with the simulation: if the order was created at tick 97 and it is now 100, the
    // move skips ahead by three ticks, times its speed.
    move.UpdateState(speed * static_cast<float>(now - order->createdTick) * KrelTickManager::TICK_SECONDS);
    return true;
}

void KrelAnimator::StopAllMoves()
{
    for (auto& [state, set] : animMoveSets)
        if (!IsAbilityState(state))
            DestroyMove(set.running);
}

void KrelAnimator::PlayCustomAudio(const std::string& id, AudioEvent* sound)
{
    if (AudioManager* audio = AudioManager::Existing())
        activeAudioEvents.try_emplace(id, audio->PlayUI(sound, true, nullptr, true));
}

void KrelAnimator::StopCustomAudio(const std::string& id)
{
    // The entry is removed even if there is no AudioManager; an unknown id does nothing.
    const auto played = activeAudioEvents.extract(id);
    if (AudioManager* audio = AudioManager::Existing(); audio && played)
        audio->StopFromId(played.mapped());
}

} // namespace Krel

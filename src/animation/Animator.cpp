/*
 * Runs a state machine and poses an object from it. Each animation phase leads to Advance, which
 * enters the current state if that hasn't happened yet, follows the first transition that is due,
 * moves the time on, tells the state's behaviours, poses through the Poser and sends the clip's
 * events. Setting a controller or clips only marks the binding as stale, and Prepare renews it at
 * the next use. Hooks of behaviours may change the state or the controller, so Prepare is called
 * again after them.
 */
#include "animation/Animator.h"

#include "animation/ClipPlayer.h"
#include "animation/Poser.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "json/Find.h"

namespace Engine {

namespace {

const ComponentClasses<Animator> animatorClass;

constexpr int MOST_CONTROLLER_BASES = 8; // a limit, in case a controller is its own base

} // namespace

Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::SetController(AssetRef<AnimatorController> value)
{
    controller = std::move(value);
    isBound = false;
}

void Animator::SetClips(std::vector<AssetRef<Clip>> value)
{
    clips = std::move(value);
    isBound = false;
}

// Gets the states ready. False if there are none.
bool Animator::Prepare()
{
    if (!std::exchange(isBound, true))
        Bind();
    return !states.empty();
}

// Follows `base` to the controller that holds the states. If it is the same one as before, the
// state, its time and the behaviours stay, and only the clips are looked up again.
void Animator::Bind()
{
    std::shared_ptr<AnimatorController> withStates = controller.Shared();
    for (int i = 0; i < MOST_CONTROLLER_BASES && withStates && withStates->base; i++)
        withStates = withStates->base.Shared();
    if (!poser)
        poser = std::make_unique<Poser>(Object());
    // The clips may have changed, so the next pose must be applied even if the time is the same.
    shownTime.reset();

    if (withStates != machine) {
        machine = std::move(withStates);
        states.assign(machine ? machine->states.size() : 0, {});
        current = 0;
        time = 0;
        hasEntered = hasAdvanced = false;
        for (size_t i = 0; i < states.size(); i++)
            for (const StateBehaviourDescription& description : machine->states[i].second.behaviours)
                states[i].behaviours.push_back(description.Create());
        // Only missing parameters get the controller's default. A value that was set before the
        // binding stays.
        for (size_t i = 0; machine && i < machine->parameters.size(); i++)
            if (const auto& [name, value] = machine->parameters[i]; !FindParameter(NameHash(name)))
                parameters.push_back({NameHash(name), value});
    }
    for (size_t i = 0; i < states.size(); i++) {
        const auto& [name, state] = machine->states[i];
        const bool hasNamedClip = state.clip && !state.clip.Get()->name.empty();
        states[i].clipName = !state.clipName.empty() ? state.clipName : hasNamedClip ? state.clip.Get()->name : name;
        states[i].clip = ClipFor(state, states[i].clipName);
    }
}

// Searches the overrides of the controller before those of its bases, so the outermost one wins.
// Then come the state's own clip, the list of clips, and last a ClipPlayer. Null if none has it.
std::shared_ptr<Clip> Animator::ClipFor(const AnimatorState& state, const std::string& clipName) const
{
    const AnimatorController* layer = controller.Get();
    for (int i = 0; i < MOST_CONTROLLER_BASES && layer; i++, layer = layer->base.Get())
        if (const AssetRef<Clip>* replacement = layer->overrides.Find(clipName); replacement && *replacement)
            return replacement->Shared();
    if (state.clip)
        return state.clip.Shared();
    for (const AssetRef<Clip>& clip : clips)
        if (clip && clip.Get()->name == clipName)
            return clip.Shared();
    auto* model = Object().GetBelow<ClipPlayer>(Search::ALL);
    const ClipState* entry = model ? model->State(clipName) : nullptr;
    if (!entry)
        return nullptr;
    model->SetEnabled(false); // otherwise the ClipPlayer would pose the same bones as this animator
    return entry->clip;
}

Json::OrderedMap<std::string, std::shared_ptr<Clip>> Animator::ClipsInUse()
{
    Prepare();
    Json::OrderedMap<std::string, std::shared_ptr<Clip>> used;
    for (const BoundState& state : states)
        if (state.clip && !used.Find(state.clipName))
            used.emplace_back(state.clipName, state.clip);
    return used;
}

std::vector<StateBehaviour*> Animator::AllBehaviours()
{
    Prepare();
    std::vector<StateBehaviour*> all;
    for (const BoundState& state : states)
        for (const auto& behaviour : state.behaviours)
            all.push_back(behaviour.get());
    return all;
}

Animator::Parameter* Animator::FindParameter(int hash)
{
    return Json::FindRow(parameters, hash, &Parameter::hash);
}

Animator::Parameter& Animator::ParameterOf(int hash)
{
    Parameter* found = FindParameter(hash);
    // Adding can move the vector's contents, so the reference mustn't be kept while other
    // parameters are added.
    return found ? *found : parameters.emplace_back(Parameter{hash});
}

void Animator::SetFloat(AnimatorParameter parameter, float value)
{
    // Replaces the whole parameter, so isTrigger becomes false too, which ResetTrigger relies on.
    ParameterOf(parameter.hash) = {parameter.hash, value};
}

void Animator::SetTrigger(AnimatorParameter parameter)
{
    ParameterOf(parameter.hash) = {parameter.hash, 1, true};
}

float Animator::GetFloat(AnimatorParameter parameter)
{
    Prepare();
    const Parameter* found = FindParameter(parameter.hash);
    return found ? found->value : 0;
}

WrapMode Animator::CurrentWrap() const
{
    const WrapMode own = machine->states[current].second.wrap;
    return own != WrapMode::DEFAULT || !states[current].clip ? own : states[current].clip->wrap;
}

AnimatorStateInfo Animator::CurrentState()
{
    if (!Prepare())
        return {};
    const float length = states[current].clip ? states[current].clip->length : 0;
    // Goes on past 1 in later passes: 3 seconds into a clip of 2 seconds give 1.5.
    const float played = length > 0 ? time / length : hasAdvanced; // a state without a clip is over after one step
    return {machine->states[current].first, length, played, CurrentWrap() == WrapMode::LOOP};
}

bool Animator::Play(std::string_view state, float normalizedTime, float fadeSeconds)
{
    const int index = Prepare() ? machine->IndexOf(state) : -1;
    if (index >= 0)
        Enter(index, normalizedTime, fadeSeconds);
    return index >= 0;
}

// Returns whether all conditions hold. If so, their triggers are used up.
bool Animator::Take(const AnimatorConditions& conditions)
{
    for (const AnimatorCondition& condition : conditions.all)
        if (!condition.Holds(GetFloat(condition.parameter)))
            return false;
    // Reached only when every condition holds, so a failed check uses up no trigger.
    for (const AnimatorCondition& condition : conditions.all)
        if (Parameter* parameter = FindParameter(condition.parameter); parameter && parameter->isTrigger)
            *parameter = {condition.parameter};
    return true;
}

bool Animator::IsTriggered(const AnimatorConditions& conditions)
{
    return std::ranges::any_of(conditions.all, [this](const AnimatorCondition& condition) {
        const Parameter* parameter = FindParameter(condition.parameter);
        return parameter && parameter->isTrigger;
    });
}

// Tries the `when` conditions of the states in order, then the current state's transitions, then
// `next`.
void Animator::FollowTransitions()
{
    // The current state doesn't begin again while its conditions still hold, unless one of them is a trigger.
    for (int i = 0; i < static_cast<int>(states.size()); i++)
        if (const auto& when = machine->states[i].second.when; !when.all.empty())
            if ((i != current || IsTriggered(when)) && Take(when))
                return Enter(i, 0, std::nullopt);

    const AnimatorState& state = machine->states[current].second;
    const float played = CurrentState().normalizedTime + 1e-5f;
    for (const AnimatorTransition& way : state.to)
        if (played >= way.after.value_or(way.when.all.empty() ? 1 : 0) && Take(way.when))
            return Enter(machine->IndexOf(way.state), 0, way.fade);
    if (!state.next.empty() && played >= 1)
        Enter(machine->IndexOf(state.next), 0, std::nullopt);
}

void Animator::Enter(int state, float normalizedTime, std::optional<float> fadeSeconds)
{
    const std::shared_ptr<AnimatorController> before = machine;
    const bool wasShown = hasAdvanced || isFading;
    // Cleared before the hook runs, so that a hook which changes the state itself doesn't cause a
    // second OnStateExit.
    if (std::exchange(hasEntered, false))
        Tell(&StateBehaviour::OnStateExit);
    // If the exit hook has replaced the controller, the index belongs to the old one's states.
    if (state < 0 || machine != before)
        return;
    current = state;
    const std::shared_ptr<Clip>& clip = states[current].clip;
    time = clip ? normalizedTime * clip->length : 0;
    hasAdvanced = false;
    isFading = true;
    fadeTime = 0;
    // The caller's fade comes first, then the state's, then the controller's. If nothing has been
    // shown yet, there is no pose to fade from, and the new one appears at once.
    fadeLength = wasShown ? fadeSeconds.value_or(machine->states[current].second.fade.value_or(machine->fade)) : 0;
    if (clip)
        poser->Rebind(clip);
    poser->BeginBlend();
    // Set before the hook, so that a state which is left again from within OnStateEnter still gets
    // its OnStateExit.
    hasEntered = true;
    Tell(&StateBehaviour::OnStateEnter);
}

// Calls the hook of each behaviour. If one of them changes the state or the controller, the others aren't called.
void Animator::Tell(Hook hook)
{
    const AnimatorStateInfo info = CurrentState();
    const std::shared_ptr<AnimatorController> before = machine;
    const int state = current;
    for (size_t i = 0; machine == before && current == state && !states.empty(); i++) {
        if (i == states[state].behaviours.size())
            break;
        // This copy keeps the behaviour alive during its own hook, even if the hook makes Bind
        // replace the states.
        const std::shared_ptr<StateBehaviour> behaviour = states[state].behaviours[i];
        (behaviour.get()->*hook)(*this, info, 0);
    }
}

void Animator::Advance(float seconds)
{
    if (Prepare() && !hasEntered)
        Enter(current, 0, 0);
    if (Prepare())
        FollowTransitions();
    if (!Prepare())
        return;

    const AnimatorState& state = machine->states[current].second;
    // A parameter that doesn't exist counts as a factor of 1, not 0.
    const Parameter* factor = state.speedParameter.empty() ? nullptr : FindParameter(NameHash(state.speedParameter));
    // Kept for SendEvents below: the hooks may switch to another state, but the span from `from`
    // to `to` belongs to this clip.
    const std::shared_ptr<Clip> clip = states[current].clip;
    const WrapMode wrap = CurrentWrap();
    const float from = time;
    const float to = time += seconds * state.speed * (factor ? factor->value : 1);
    const bool hasJustBegun = !std::exchange(hasAdvanced, true);

    Tell(&StateBehaviour::OnStateUpdate);
    if (Prepare())
        Pose(seconds);
    Tell(&StateBehaviour::OnStateIK);
    if (clip)
        clip->SendEvents(Object(), from, to, wrap, hasJustBegun);
}

void Animator::Pose(float seconds)
{
    const std::shared_ptr<const Clip> clip = states[current].clip;
    const float local = clip ? clip->LocalTime(time, CurrentWrap()) : 0;
    const bool hasMoved = std::exchange(shownTime, local) != local;
    if (isFading) {
        // Uses the step's length without its sign, so a fade also goes forward when the animator
        // runs backwards.
        fadeTime += std::abs(seconds);
        // With a fadeLength of 0 this is false at once, which avoids the division by zero. The
        // last step of a fade still blends, with the full weight of 1, and later steps use Apply.
        isFading = fadeTime < fadeLength;
        poser->Blend(clip, local, isFading ? SmoothStep(0, 1, fadeTime / fadeLength) : 1);
    } else if (clip && hasMoved) {
        poser->Apply(clip, local);
    }
}

void Animator::OnEnable()
{
    World::Instance().At(FramePhase::ANIMATION).Add({this, &Animator::OnAnimationPhase});
}

void Animator::OnDisable()
{
    World::Instance().At(FramePhase::ANIMATION).RemoveAllOf(this);
    // Only the component was switched off, so everything is kept for when it goes on.
    if (Object().IsActive())
        return;
    std::erase_if(parameters, [](const Parameter& parameter) { return parameter.isTrigger; });
    if (std::exchange(hasEntered, false))
        Tell(&StateBehaviour::OnStateExit);
    // Reset after the hook, because Tell still needs the index of the state that is being left. As
    // hasEntered is false now, the next Advance enters the first state.
    current = 0;
    time = 0;
    hasAdvanced = isFading = false;
}

void Animator::OnAnimationPhase()
{
    const double seconds = Clock::Instance().MotionTime(realTime);
    // `speed` is applied here and not in Advance, so direct callers of Advance pass the exact
    // step.
    if (IsActive())
        Advance(static_cast<float>(seconds) * speed);
}

} // namespace Engine

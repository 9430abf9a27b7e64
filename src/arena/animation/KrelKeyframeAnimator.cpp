/*
 * Animates a unit by swapping whole meshes and placing bones, frame by frame, instead of using an
 * Animator. Initialize finds the clips and the bones, shows the first idle frame and registers
 * UpdateTicks, which then turns the elapsed battle time into a frame for Show. PlayState changes
 * the clip and restarts the time.
 */
#include "arena/animation/KrelKeyframeAnimator.h"

#include "arena/KrelTickManager.h"
#include "arena/actors/KrelActor.h"
#include "engine/scene/ComponentClass.h"

namespace Krel {

static const Engine::ComponentClasses<KrelKeyframeAnimator> keyframeAnimatorClass;

void KrelKeyframeAnimator::Initialize(std::string unitId)
{
    constexpr std::string_view UNIT = "unit_";
    constexpr std::string_view CLIP_NAMES[] = {"idle", "run", "attack", "intro"};
    if (manager || !KrelKeyframeManager::Existing() || !body)
        return;
    manager = KrelKeyframeManager::Existing();
    // "unit_knight" becomes "knight", which gives the clip "an_chr_knight_idle". The order of
    // CLIP_NAMES must follow KeyframeState, because ClipOf uses the state as the index.
    for (size_t at; (at = unitId.find(UNIT)) != std::string::npos;)
        unitId.erase(at, UNIT.size());
    for (size_t i = 0; i < clips.size(); ++i)
        clips[i] = manager.Get()->FindClip(fmt::format("an_chr_{}_{}", unitId, CLIP_NAMES[i]));

    const Clip* idle = ClipOf(KeyframeState::IDLE);
    if (!idle)
        return;
    body.Get()->materials = idle->materials;
    // Bones that aren't found keep an empty place, since frames address bones by index. The other
    // clips must list theirs in the order of the idle clip.
    for (const std::string& name : idle->bones)
        bones.emplace_back(body.Get()->Object().Find(name));
    Show(idle->frameInfo.front());
    PlayState(KeyframeState::IDLE);
    if (KrelTickManager* ticks = KrelTickManager::Existing())
        ticks->RegisterTickUpdate({this, &KrelKeyframeAnimator::UpdateTicks});
}

const KrelKeyframeAnimator::Clip* KrelKeyframeAnimator::ClipOf(KeyframeState state) const
{
    // Once the manager is gone, the pointers it gave out are no longer used.
    return manager && state != KeyframeState::UNKNOWN ? clips[static_cast<int>(state)] : nullptr;
}

void KrelKeyframeAnimator::PlayState(KeyframeState state)
{
    if (state == currentState || !HasState(state))
        return;
    currentState = state;
    currentTime = 0;
    // No frame has the index -1, so the new clip's first frame is shown even if the old clip stood
    // at 0.
    currentFrame = -1;
    isRunning = true;
}

void KrelKeyframeAnimator::UpdateTicks(float dt)
{
    const Clip* clip = ClipOf(currentState);
    if (!isRunning || !clip || !body)
        return;
    if (!actor)
        actor = Object().Get<KrelActor>();
    const int frames = static_cast<int>(clip->frameInfo.size());
    // Rounds to the nearest frame: with 10 frames in a length of 1, time 0.34 gives frame 3, and
    // 0.96 gives 10, which is past the end. There the intro passes to idle and other states start
    // again.
    int frame = clip->animLength > 0 ? static_cast<int>(std::lrint(currentTime / clip->animLength * frames)) : 0;
    currentTime += actor ? dt * actor.Get()->Agent().GetProgramSpeed() / 100 : dt;
    if (frame >= frames) {
        if (currentState == KeyframeState::INTRO)
            return PlayState(KeyframeState::IDLE);
        frame = 0;
        currentTime = 0;
    }
    // A frame can last several ticks; stopping here keeps its footstep from sounding at each of
    // them.
    if (std::exchange(currentFrame, frame) == frame)
        return;
    Show(clip->frameInfo[frame]);
    if (clip->frameInfo[frame].playFootstep && actor)
        actor.Get()->Playfootstep();
}

void KrelKeyframeAnimator::Show(const KrelKeyframeInfo::FrameInfo& frame)
{
    body.Get()->mesh = frame.mesh;
    for (size_t i = 0; i < std::min(bones.size(), frame.boneList.size()); ++i)
        if (Engine::SceneObject* bone = bones[i].Get()) {
            bone->SetPosition(frame.boneList[i].position);
            bone->SetRotation(frame.boneList[i].rotation);
        }
}

} // namespace Krel

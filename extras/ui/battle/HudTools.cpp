/*
 * Tells whether the pointer is over the board, and starts the clips of a hand's slots.
 */
#include "extras/ui/battle/HudTools.h"

#include "animation/AnimatorExtension.h"
#include "battle/Coordinates.h"
#include "camera/SuperCamManager.h"
#include "graphics/cameras/Camera.h"
#include "simulation/match/AIWorld.h"

namespace Krel::UI {

bool InBounds(glm::vec2 mousePosition)
{
    const Engine::Camera* camera = SuperCamManager::BattleCamera();
    // The ray is cut with the plane y = 0. A ray that misses it counts as out of bounds, and so
    // does a missing battle camera.
    const auto ground = camera ? camera->ScreenPointToRay(mousePosition).HitPlane({0, 0, 0}, {0, 1, 0}) : std::nullopt;
    return ground && Tzor::Simulation::AIWorld::InBounds(WorldToPosition(*ground));
}

void PlaySlotAnim(BattleHudLoadoutSlot& slot, SlotAnim anim, bool queued, std::function<void()> onComplete)
{
    constexpr std::array CLIPS{"BtnLoadoutSlotIdle", "BtnLoadoutSlotDown", "BtnLoadoutSlotSelected"};
    // The enum's value is the index, so CLIPS must keep the order of SlotAnim: WIGGLE is 2 and
    // gives "BtnLoadoutSlotSelected".
    const char* clip = CLIPS.at(static_cast<size_t>(anim));
    Engine::ClipPlayer& player = slot.CardAnimation();
    if (queued && !onComplete)
        player.Queue(clip);
    else
        slot.StartRoutine(Tzor::Trevane::AnimatorExtension::PlayWithCallback(&player, clip, std::move(onComplete)));
}

} // namespace Krel::UI

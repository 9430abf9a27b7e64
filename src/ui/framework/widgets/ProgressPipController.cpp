#include "ui/framework/widgets/ProgressPipController.h"

#include "animation/AnimatorExtension.h"
#include "engine/scene/ComponentClass.h"

namespace Krel::UI {

static const Engine::ComponentClasses<ProgressPipController> progressPipClasses;

void ProgressPipController::ToggleBar(bool on)
{
    if (const Engine::ClipState* clip = fillAnim ? fillAnim.Get()->State(ANIM_FILL) : nullptr)
        Tzor::Trevane::AnimatorExtension::SampleAtTime(fillAnim.Get(), ANIM_FILL, on ? clip->Length() : 0);
}

void ProgressPipController::PlayFill(std::function<void()> callback)
{
    if (fillAnim)
        StartRoutine(
            Tzor::Trevane::AnimatorExtension::PlayWithCallback(fillAnim, std::string(ANIM_FILL), std::move(callback)));
}

} // namespace Krel::UI

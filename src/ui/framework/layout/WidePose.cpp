/*
 * Watches the size of its object and blends between two arrangements when the object crosses the
 * wide limit.
 */
#include "ui/framework/layout/WidePose.h"

#include "animation/Poser.h"
#include "canvas/RectTransform.h"
#include "engine/scene/ComponentClass.h"

namespace Krel::UI {

static const Engine::ComponentClasses<WidePose> widePoseClass;

// Defined here because destroying the unique_ptr needs the complete Poser, which the header only
// declares.
WidePose::WidePose() = default;
WidePose::~WidePose() = default;

void WidePose::OnEnable()
{
    Engine::RectTransform::Of(Object()).onResized.Add({this, &WidePose::Arrange});
    Arrange();
}

void WidePose::Arrange()
{
    const glm::vec2 size = Engine::RectTransform::Of(Object()).Size();
    // With a ratio of 1.5, 1200 by 800 is just wide. As isWide starts out false, a narrow object
    // needs no blend at first.
    const bool wasWide = std::exchange(isWide, size.x >= size.y * ratio);
    if (!clip || wasWide == isWide)
        return;
    if (!poser)
        poser = std::make_unique<Engine::Poser>(Object());
    poser->BeginBlend(); // without a clip, it blends back to the template's own arrangement
    poser->Blend(isWide ? clip.Shared() : nullptr, 0, 1);
}

} // namespace Krel::UI

#include "extras/ui/framework/SuperRectMask2D.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "graphics/materials/ShaderValues.h"

#include <glm/matrix.hpp>

using namespace Engine;

static const ComponentClasses<SuperRectMask2D> superRectClasses;

SuperRectManager& SuperRectManager::Instance()
{
    return World::Instance().System<SuperRectManager>();
}

int SuperRectManager::GetNewSuperRectIndex()
{
    constexpr int MostInUse = 3;
    if (std::ranges::count(slotsUsed, true) >= MostInUse) {
        LogError("Too many Super Rect Masks in the scene!");
        return DefaultSuperRectIndex;
    }
    const auto slot = std::ranges::find(slotsUsed, false);
    *slot = true;
    return static_cast<int>(slot - slotsUsed.begin());
}

void SuperRectManager::RemoveSuperRect(int index)
{
    if (index < 0 || index >= MaxSuperRects)
        LogError("Invalid index!");
    else if (index != DefaultSuperRectIndex && !std::exchange(slotsUsed[index], false))
        LogError("Attempting to remove a super rect from a slot that is already free (or looks that way)");
}

void SuperRectManager::Step()
{
    constexpr float Far = 1e12f;
    constexpr glm::vec4 Turns[] = {
        {-Far, -Far, Far, Far}, {Far, -Far, -Far, Far}, {Far, Far, -Far, -Far}, {-Far, Far, Far, -Far}};
    frameCount = (frameCount + 1) % 4;
    const glm::mat4 rows(Turns[frameCount], Turns[0], Turns[0], Turns[0]);
    ShaderGlobals::Instance().SetMatrix("_SuperRectMasks", glm::transpose(rows));
}

void SuperRectMask2D::OnStart()
{
    globalMaskIndex = SuperRectManager::Instance().GetNewSuperRectIndex();
}

void SuperRectMask2D::OnDestroy()
{
    SuperRectManager::Instance().RemoveSuperRect(globalMaskIndex);
}

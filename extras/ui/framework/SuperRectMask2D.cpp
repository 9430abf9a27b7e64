/*
 * Gives each mask a slot number and sends the shaders one matrix of four endless rectangles. A
 * mask takes its slot at its start and returns it when destroyed; slot 0 is marked as used from
 * the beginning.
 */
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
    constexpr int MOST_IN_USE = 3;
    // Slot 0 counts too, so two masks get slots 1 and 2 and a third one gets 0. Below this limit
    // one of the four slots is free, so the search needs no check for the end.
    if (std::ranges::count(slotsUsed, true) >= MOST_IN_USE) {
        LogError("Too many Super Rect Masks in the scene!");
        return DEFAULT_SUPER_RECT_INDEX;
    }
    const auto slot = std::ranges::find(slotsUsed, false);
    *slot = true;
    return static_cast<int>(slot - slotsUsed.begin());
}

void SuperRectManager::RemoveSuperRect(int index)
{
    // Index 0 is accepted silently, because several masks may hold it, as does one that never
    // started.
    if (index < 0 || index >= MAX_SUPER_RECTS)
        LogError("Invalid index!");
    else if (index != DEFAULT_SUPER_RECT_INDEX && !std::exchange(slotsUsed[index], false))
        LogError("Attempting to remove a super rect from a slot that is already free (or looks that way)");
}

void SuperRectManager::Step()
{
    constexpr float FAR = 1e12f;
    constexpr glm::vec4 TURNS[] = {
        {-FAR, -FAR, FAR, FAR}, {FAR, -FAR, -FAR, FAR}, {FAR, FAR, -FAR, -FAR}, {-FAR, FAR, FAR, -FAR}};
    frameCount = (frameCount + 1) % 4;
    // glm fills a matrix by columns; the transpose makes each rectangle a row.
    const glm::mat4 rows(TURNS[frameCount], TURNS[0], TURNS[0], TURNS[0]);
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

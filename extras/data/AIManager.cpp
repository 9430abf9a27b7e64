/*
 * Fills both repositories as soon as the manager is created, after making it the current instance,
 * so a later manager replaces an earlier one.
 */
#include "extras/data/AIManager.h"

namespace Tzor::Trevane::DynamicAI {

namespace {

Engine::Handle<AIManager> instance;

} // namespace

AIManager* AIManager::Instance()
{
    return instance.Get();
}

void AIManager::OnCreate()
{
    instance = this;
    LoadTasks();
    LoadWeightings();
}

void AIManager::LoadTasks()
{
    taskRepository = AIUtility::Load<AITaskBase>(AIConstants::AI_TASKS_PATH);
}

void AIManager::LoadWeightings()
{
    weightingRepository = AIUtility::Load<AIWeightingBase>(AIConstants::AI_WEIGHTINGS_PATH);
}

} // namespace Tzor::Trevane::DynamicAI

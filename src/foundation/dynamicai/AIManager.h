#pragma once
// Knows the tasks and weightings that the game ships, and finds them by their class. Loads them once, when it is
// created; lives as long as its object.

#include "engine/scene/SceneObject.h"
#include "foundation/ServiceLocator.h"
#include "foundation/dynamicai/DynamicAI.h"

#include <memory>
#include <string_view>
#include <vector>

namespace Tzor::Trevane::DynamicAI {

struct AIConstants
{
    static constexpr char AI_TASKS_PATH[] = "DynamicAI/Tasks/";
    static constexpr char AI_WEIGHTINGS_PATH[] = "DynamicAI/Weightings/";
};

struct AIUtility
{
    // The T of every built-in template under the path that has one.
    template <class T> static std::vector<Engine::Handle<T>> Load(std::string_view path)
    {
        std::vector<Engine::Handle<T>> loaded;
        if (auto* provider = Services::ServiceLocator::Get<Services::ITemplateProvider>())
            for (const Engine::SceneObject* object : provider->LoadBuiltIn(path))
                if (T* component = object->Get<T>())
                    loaded.push_back(component);
        return loaded;
    }
};

class AIManager : public Engine::Component
{
public:
    static AIManager* Instance(); // the latest one; null without any

    void LoadTasks();
    void LoadWeightings();

    // The first that is a T, or null.
    template <class T> T* GetTask() const { return First<T>(taskRepository); }
    template <class T> T* GetWeighting() const { return First<T>(weightingRepository); }

    // Null without such a task.
    template <class T> std::unique_ptr<AITaskResultBase> StartTask(const Interest& source) const
    {
        T* task = GetTask<T>();
        return task ? task->Run(source) : nullptr;
    }

private:
    void OnCreate() override;

    template <class T, class Base> static T* First(const std::vector<Engine::Handle<Base>>& repository)
    {
        for (const auto& entry : repository)
            if (T* match = dynamic_cast<T*>(entry.Get()))
                return match;
        return nullptr;
    }

    std::vector<Engine::Handle<AITaskBase>> taskRepository;
    std::vector<Engine::Handle<AIWeightingBase>> weightingRepository;
};

} // namespace Tzor::Trevane::DynamicAI

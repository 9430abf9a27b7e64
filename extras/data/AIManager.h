#pragma once
// Loads the tasks and weightings of DynamicAI.h from the built-in resources when it is created, and finds them by their
// class. Lives as long as its object. Only games that have such resources create it.

#include "assets/AssetLibrary.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "extras/data/DynamicAI.h"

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
    // Returns the components of class T in the built-in templates under the path. Each keeps its template loaded.
    template <class T> static std::vector<std::shared_ptr<T>> Load(std::string_view path)
    {
        path.remove_suffix(path.ends_with('/'));
        std::vector<std::shared_ptr<T>> loaded;
        for (const auto& source : Engine::Resources::LoadAll<Engine::Template>(path))
            if (T* component = source->Root().template Get<T>())
                loaded.emplace_back(source, component);
        return loaded;
    }
};

class AIManager : public Engine::Component
{
public:
    static AIManager* Instance(); // the latest manager; null without any

    void LoadTasks();
    void LoadWeightings();

    // Returns the first task or weighting of class T, or null.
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

    template <class T, class Base> static T* First(const std::vector<std::shared_ptr<Base>>& repository)
    {
        for (const auto& entry : repository)
            if (T* match = dynamic_cast<T*>(entry.get()))
                return match;
        return nullptr;
    }

    std::vector<std::shared_ptr<AITaskBase>> taskRepository;
    std::vector<std::shared_ptr<AIWeightingBase>> weightingRepository;
};

} // namespace Tzor::Trevane::DynamicAI

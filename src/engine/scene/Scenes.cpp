#include "engine/scene/Scenes.h"

#include "engine/scene/Template.h"
#include "engine/scene/World.h"

namespace Engine {

void Scenes::Load(std::string name, SceneMode mode, std::function<void(bool)> done)
{
    requests.push_back({std::move(name), mode, std::move(done)});
}

void Scenes::Open(const Template& scene, const std::string& name, SceneMode mode)
{
    // The scene is copied first: leaving the old scene may destroy the template, and the name with it.
    Copies copies;
    const std::unique_ptr<SceneObject> holder = scene.Root().Clone(copies);
    const std::string sceneName = name;

    World& world = World::Instance();
    if (mode == SceneMode::REPLACE) {
        world.LeaveScene();
        activeName = sceneName;
    }
    const std::vector<SceneObject*> roots = holder->Children();
    for (SceneObject* root : roots)
        world.top.Attach(root->Detach());
    for (SceneObject* root : roots)
        root->Arrive();
    onLoaded.Call(sceneName, mode);
}

void Scenes::LoadRequested()
{
    for (const Request& request : std::exchange(requests, {})) {
        const auto scene = std::dynamic_pointer_cast<Template>(ResolveAsset(request.name, KIND));
        if (scene)
            Open(*scene, request.name, request.mode);
        try {
            if (request.done)
                request.done(scene != nullptr);
        } catch (const std::exception& error) {
            LogError("the answer to loading {} failed: {}", request.name, error.what());
        }
    }
}

} // namespace Engine

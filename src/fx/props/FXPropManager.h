#pragma once
// Props are objects that outlive the effect that made them, such as a dropped shield. The manager knows them by id, is
// made at its first use, and destroys them all when the scene ends.

#include "engine/scene/SceneObject.h"
#include "engine/scene/Singleton.h"

#include <map>

class FXProp final : public Engine::Component
{
public:
    std::string propId; // the id by which effects name the prop; may be empty
};

class FXPropManager final : public Engine::LazySingleton<FXPropManager>
{
public:
    // Makes a prop as a copy of the original; it is active if the original is. Null if a prop with this id exists.
    Engine::SceneObject* RegisterProp(const Engine::SceneObject& original, const std::string& id);
    void UnRegisterPropById(const std::string& id); // destroys the prop
    static void DeleteProp(Engine::SceneObject& prop) { prop.Destroy(); }
    void ClearPool();

private:
    void OnDestroy() override { ClearPool(); }

    std::map<std::string, Engine::Handle<Engine::SceneObject>> PropList;
    std::vector<Engine::Handle<Engine::SceneObject>> NoIdPropList;
};

#pragma once
// Finds the template from which an object was made, by a GUID that both have. For our other games; this one finds
// templates by their ids.

#include "engine/scene/Component.h"

#include <string>
#include <vector>

namespace Tzor {

class PrefabPointer : public Engine::Component
{
public:
    // The template's object with the same GUID. Null if BuildPrefabPointers hasn't listed it.
    Engine::SceneObject* GetPrefab();

    bool Is(const PrefabPointer* other) const;
    void GenerateGUID();
    std::string GetGUIDAsString() const; // in lower case
    bool IsGUIDEmpty() const { return guid.find_first_not_of("0-") == std::string::npos; }

    // Lists the PrefabPointers of all loaded templates for GetPrefab. Does so only once, unless forceRebuild is set.
    static void BuildPrefabPointers(bool forceRebuild = false);

    template <class F> static void Fields(F& f) { f("guid", &PrefabPointer::guid); }

private:
    void OnCreate() override { BuildPrefabPointers(); }

    std::string guid = "00000000-0000-0000-0000-000000000000";
    Engine::Handle<Engine::SceneObject> prefab;
};

} // namespace Tzor

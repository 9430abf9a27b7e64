/*
 * Leads an object back to its template by comparing GUIDs. The PrefabPointers inside loaded
 * templates are gathered in one list that the world keeps, and GetPrefab searches it and remembers
 * the match. Templates loaded after the list was built are absent until a forced rebuild.
 */
#include "extras/assets/PrefabPointer.h"

#include "assets/AssetId.h"
#include "assets/AssetLibrary.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"

#include <random>

namespace Tzor {

namespace {

const Engine::ComponentClasses<PrefabPointer> pointerClass;

struct TemplatePointers
{
    bool isBuilt = false;
    std::vector<Engine::Handle<PrefabPointer>> all;
};

} // namespace

void PrefabPointer::BuildPrefabPointers(bool forceRebuild)
{
    auto& pointers = Engine::World::Instance().System<TemplatePointers>();
    if (pointers.isBuilt && !forceRebuild)
        return;
    // Assigning a new struct also drops the old list, so a rebuild adds no entry twice.
    pointers = {.isBuilt = true};
    if (const auto* library = Engine::AssetLibrary::Existing())
        for (const auto& [id, asset] : library->Loaded())
            if (const auto* loaded = dynamic_cast<const Engine::Template*>(asset.get()))
                for (PrefabPointer* pointer : loaded->Root().GetAllBelow<PrefabPointer>(Engine::Search::ALL))
                    pointers.all.emplace_back(pointer);
}

Engine::SceneObject* PrefabPointer::GetPrefab()
{
    if (prefab)
        return prefab.Get();
    BuildPrefabPointers();
    // The first match wins if several templates share a GUID.
    for (const auto& pointer : Engine::World::Instance().System<TemplatePointers>().all)
        if (Is(pointer.Get())) {
            prefab = &pointer.Get()->Object();
            break;
        }
    return prefab.Get();
}

bool PrefabPointer::Is(const PrefabPointer* other) const
{
    // Both sides are normalized, so upper and lower case compare as equal.
    return other && other->GetGUIDAsString() == GetGUIDAsString();
}

void PrefabPointer::GenerateGUID()
{
    std::random_device random;
    // The fixed 4 and 8 mark a random GUID of version 4 and its variant; only the places with an x
    // are filled.
    guid = "xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx";
    for (char& digit : guid)
        if (digit == 'x')
            digit = "0123456789abcdef"[random() % 16];
}

std::string PrefabPointer::GetGUIDAsString() const
{
    return Engine::NormalId(guid);
}

} // namespace Tzor

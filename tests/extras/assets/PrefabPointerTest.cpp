/*
 * Follows a pointer component from an instance back to the root of the template it was loaded
 * from.
 */
#include "extras/assets/PrefabPointer.h"

#include "../../assets/AssetScene.h"
#include "engine/scene/Template.h"

using namespace Engine;
using Tzor::PrefabPointer;

using PrefabPointers = AssetScene;

TEST_F(PrefabPointers, APointerLeadsToItsTemplate)
{
    WriteBundle("Resources", {{"oak.prefab", R"({"components": [{"type_name": "PrefabPointer", "guid": "AB"}]})"}});
    const auto oak = Resources::Load<Template>("oak");
    EXPECT_EQ(oak->Instantiate().Get<PrefabPointer>()->GetPrefab(), &oak->Root());

    auto& stranger = world.Create("Stranger").Add<PrefabPointer>();
    EXPECT_TRUE(stranger.IsGUIDEmpty());
    // Even a GUID that has been generated leads to nothing when no template carries it.
    stranger.GenerateGUID();
    EXPECT_FALSE(stranger.IsGUIDEmpty() || stranger.GetPrefab());
}

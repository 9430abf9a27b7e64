/*
 * Checks how a pool hands out, takes back and adds objects, by following the same few acorns
 * through it. The pool makes its objects from a template registered under the path with ".prefab"
 * added, so that comes first.
 */
#include "extras/ui/framework/PoolManager.h"

#include "../../../ui/framework/windows/WindowScene.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Template.h"

using namespace Engine;

using Pools = WindowScene;

struct PooledAcorn : Engine::Component, Krel::IPoolObject
{
    int uses = 0;

    std::string GetPrefabPath() const override { return "ui_bundle/acorn"; }
    Engine::SceneObject& GetTransform() const override { return Object(); }
    void OnReuse() override { ++uses; }
    void OnRelease() override {}
};
// Makes the type known by its name, which the template below uses as type_name.
static const Engine::ComponentClasses<PooledAcorn> pooledAcornClasses;

TEST_F(Pools, APoolHandsOutItsOldestAndGrowsWhenEmpty)
{
    using Krel::PoolManager;
    const std::string path = "ui_bundle/acorn";
    Tzor::AssetManager::Instance().RegisterAsset(
        Tzor::AssetStorage::PERMANENT,
        std::make_shared<Template>(Json::ParseText(R"({"components": [{"type_name": "PooledAcorn"}]})")),
        path + ".prefab");
    const auto take = [&] { return PoolManager::GetObject<PooledAcorn>(path); };
    EXPECT_EQ(take(), nullptr);
    PoolManager::InitPool(path, 2);
    // A second InitPool for the same path changes nothing: 2 objects, and one more for the third
    // take, make the 3 children counted below.
    PoolManager::InitPool(path, 9);
    const std::array acorns{take(), take(), take()};
    ASSERT_THAT(acorns, testing::Each(testing::NotNull()));
    EXPECT_EQ(acorns[2]->Object().Parent()->ChildCount(), 3);

    // An acorn that was moved away from its parent must still find its way back on release.
    acorns[1]->Object().SetParent(nullptr, Placement::LOCAL);
    // The second release of acorn 1 must not queue it twice, or the second take below would give
    // it again instead of acorn 0.
    for (const int index : {1, 1, 0})
        PoolManager::ReleaseObject(acorns[index]);
    EXPECT_EQ(acorns[1]->Object().WorldPosition(), PoolManager::OFF_SCREEN_POS);
    EXPECT_EQ(take(), acorns[1]);
    EXPECT_EQ(take(), acorns[0]);
    // One use from the first round of takes, one from the last.
    EXPECT_EQ(acorns[0]->uses, 2);
}

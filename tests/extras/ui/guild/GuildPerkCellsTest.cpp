/*
 * Compares the computed height of a guild perk cell with the height of a real one, for every level
 * in the tables.
 */
#include "extras/ui/guild/GuildPerkCells.h"

#include "../../../ui/cards/CardScene.h"
#include "canvas/layout/LayoutGroup.h"
#include "ui/guild/GuildHelpers.h"

using namespace Krel::UI;

using GuildPerkCells = CardScene;

// The sizes are computed before the cells exist, so they must match those that the layout gives the cells.
TEST_F(GuildPerkCells, AreAsHighAsTheListExpects)
{
    Engine::SceneObject& list = world.Create("List", Windows::GetLayer(UILayer::SCREEN));
    Engine::RectTransform::Of(list).SetSize({300, 2000});
    list.Add<Engine::ColumnLayout>();
    const auto& levels = Krel::PerksManager::Shared().GetAllGuildPerks();
    // With an empty table the loop would check nothing and the test would still pass.
    ASSERT_GT(levels.size(), 1u);
    for (const auto& perks : levels) {
        auto* cell = UIPrefabsManager::Load<GuildPerkCellController>(Guilds::TemplatePath("GuildPerkCell"), &list);
        cell->Init(perks, 1);
        // The layout sets the height during the step, so measuring earlier would give the size
        // from the prefab.
        Step();
        EXPECT_FLOAT_EQ(Engine::RectTransform::On(cell->Object())->Size().y, GetCellSizeForPerkCount(perks).y)
            << perks.level << " with " << GetPerkCount(perks);
        // Each cell goes before the next one is loaded, so the column has one cell to lay out at a
        // time.
        cell->Object().Destroy();
    }
}

/*
 * Works out a perk cell's size from its templates, without creating the cell, and passes on clicks
 * to a callback. The height is built as the cell's column layout would stack it: padding, the
 * template's own children, one line per perk, and the gaps between them.
 */
#include "extras/ui/guild/GuildPerkCells.h"

#include "canvas/layout/LayoutGroup.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Template.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/guild/GuildHelpers.h"

namespace Krel::UI {

static const Engine::ComponentClasses<GuildPerkCellClick> perkCellClickClass;

int GetPerkCount(const PerksManager::GuildPerks& perks)
{
    return static_cast<int>(perks.GetDescriptions().size());
}

glm::vec2 GetCellSizeForPerkCount(const PerksManager::GuildPerks& perks)
{
    const auto cell = UIPrefabsManager::LoadTemplate(Guilds::TemplatePath("GuildPerkCell"));
    const auto line = UIPrefabsManager::LoadTemplate(Guilds::TemplatePath("GuildPerkWidget"));
    const auto* rect = cell ? Engine::RectTransform::On(cell->Root()) : nullptr;
    const auto* column = cell ? cell->Root().Get<Engine::ColumnLayout>() : nullptr;
    if (!rect || !column || !line)
        return glm::vec2(0);

    const float lineHeight = Engine::RectTransform::On(line->Root())->Size().y;
    // 2 children and 3 perks make 5 items and 4 gaps. With spacing 10, padding 5 and 5, lines of
    // 20 and children of 30, the height is 40 + 10 + 60 + 60 = 170.
    const float gaps = static_cast<float>(cell->Root().ChildCount() + GetPerkCount(perks) - 1) * column->Spacing();
    float height = column->Padding().y + column->Padding().w + gaps + lineHeight * GetPerkCount(perks);
    for (const Engine::SceneObject* head : cell->Root().Children())
        height += Engine::RectTransform::On(*head)->Size().y;
    return {rect->Size().x, height};
}

void GuildPerkCellClick::OnClickPerkCell()
{
    // Calling an empty std::function would throw, so a cell without a callback ignores clicks.
    if (onClickPerkCell)
        onClickPerkCell();
}

} // namespace Krel::UI

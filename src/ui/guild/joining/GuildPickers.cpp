/*
 * Fills a popup with a list of ids and reports the one that is tapped. Each Init supplies the ids
 * and a function that draws one of them, and Offer binds both to the cells of the list. A cell
 * holds no id of its own: it runs the callback that Offer gave it, which calls the listener and
 * then closes the popup.
 */
#include "ui/guild/joining/GuildPickers.h"

#include "assets/AssetManager.h"
#include "canvas/Image.h"
#include "data/gamedata/Gamedata.h"
#include "data/guild/GuildTexts.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Constants.h"
#include "foundation/text/Text.h"
#include "ui/framework/text/RichTextExtension.h"

#include <filesystem>

namespace Krel::UI {

using namespace Guilds;

static const Engine::ComponentClasses<GuildChoiceCell, GuildBadgeSelectionController, GuildLocationSelectionController>
    guildPickerClasses;

void GuildChoiceCell::OnClickChoice()
{
    // The callback is empty until Offer's binding has filled the cell, and calling an empty
    // std::function throws.
    if (onChosen)
        onChosen();
}

void GuildPicker::Offer(std::vector<std::string> ids, std::string_view cellTemplate, Fill fill, Listener onPicked)
{
    choices.Attach<GuildChoiceCell>(scrollView, TemplatePath(cellTemplate),
                                    [=, this](GuildChoiceCell& cell, const std::string& id, int) {
                                        fill(cell, id);
                                        // The inner lambda copies the id, as the reference may be
                                        // gone by the time of the tap. It is set on each fill, so
                                        // a cell that is filled again reports its new id.
                                        cell.onChosen = [=, this] {
                                            onPicked.Call(id);
                                            Close();
                                        };
                                    });
    choices.SetItems(std::move(ids));
}

std::vector<std::string> GuildBadgeSelectionController::GetIconsAvailable()
{
    std::vector<std::string> ids;
    // The stem drops both the folder and the extension, so "a/b.prefab" is offered as "b" if "b"
    // has the prefix.
    for (const std::filesystem::path name :
         Tzor::AssetManager::Instance().GetAssetNamesFromBundle("ui_bundle", "/guildicons/"))
        if (name.extension() == ".prefab" && name.stem().string().starts_with(Constants::GUILDS_ICON_PREFIX))
            ids.push_back(name.stem());
    return ids;
}

void GuildBadgeSelectionController::Init(Listener onPicked)
{
    const Fill fill = [](GuildChoiceCell& cell, const std::string& id) { ShowBadge(cell.badge, id); };
    Offer(GetIconsAvailable(), "GuildBadgeCell", fill, onPicked);
}

std::string GuildLocationSelectionController::RegionText(const std::string& regionId)
{
    return regionId.empty() ? Tzor::Trevane::Localize("ID_GLOBAL_ANY")
                            : Model::GetLocalizedRegion({.region = regionId});
}

void GuildLocationSelectionController::Init(Listener onPicked, bool anyOption)
{
    // With anyOption the list starts with one empty id, which RegionText shows as any region. That
    // entry remains even when there is no gamedata.
    std::vector<std::string> ids(anyOption ? 1 : 0);
    if (const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata())
        for (const auto& row : gamedata->guildLocations.items)
            ids.push_back(row.id);
    const Fill fill = [](GuildChoiceCell& cell, const std::string& id) {
        ::UI::RichTextExtension::Text(cell.label, RegionText(id));
    };
    Offer(std::move(ids), "GuildLocationCell", fill, onPicked);
}

} // namespace Krel::UI

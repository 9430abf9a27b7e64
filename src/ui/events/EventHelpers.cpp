/*
 * Turns names and ids from the server or the gamedata into icons, products and popups. Each lookup
 * has a result for "not found", an empty sprite, null or false, which callers can test instead of
 * checking the input themselves.
 */
#include "ui/events/EventHelpers.h"

#include "data/store/Products.h"
#include "foundation/Constants.h"
#include "net/client/ClientManager.h"
#include "net/services/GuildService.h"
#include "store/ProductsManager.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/images/KrelSpriteManager.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/store/chests/ChestTooltips.h"

namespace Krel::UI {

using namespace Tzor::Client;

bool IsAssetName(std::string_view name)
{
    // Passes "Leaderboards/icon", but not "/icon", "../icon" or an empty name. Two dots are
    // refused anywhere, so "a..b" fails too.
    return !name.empty() && name.front() != '/' && name.find("..") == name.npos && name.find('\\') == name.npos;
}

Engine::AssetRef<Engine::Sprite> FindNamedIcon(std::string_view name)
{
    // The atlases may be asked for any name, but a name that fails the check never becomes part of
    // a path; the result is then the empty sprite.
    if (auto sprite = KrelSpriteManager::Find(name); sprite || !IsAssetName(name))
        return sprite;
    return UIPrefabsManager::LoadSprite(Constants::COMMON_ICONS_DIR + std::string(name));
}

Engine::AssetRef<Engine::Sprite> FindMedal(int place)
{
    if (place < 1 || place > 3)
        return {};
    return FindNamedIcon("Leaderboards/icon_leaderboard_place_" + std::to_string(place));
}

std::string TrophiesText(int64_t trophies)
{
    return Constants::INLINE_ICON_TROPHY + std::to_string(trophies);
}

std::shared_ptr<Product> FindProductById(const std::string& id)
{
    // Existing() is asked first, so that Instance() isn't called while there is no manager.
    return ProductsManager::Existing() && !id.empty() ? ProductsManager::Instance().GetProductById(id) : nullptr;
}

bool ShowChestProduct(ChestInfoButtonController& button, const std::string& productId, int league)
{
    const auto product = FindProductById(productId);
    if (!product)
        return false;
    // A product without a view of its own gets one made from its data, and a view without an image
    // falls back to the product's id.
    const ProductViewPtr known = StoreProductView::GetStoreProductViewForKey(productId);
    const StoreProductView view = known ? *known : StoreProductView(*product);
    button.Init(
        {league, view.nameLoc, view.image.empty() ? productId : view.image, Model::GetChestDataForProduct(*product)});
    return true;
}

void OpenGuildInfo(const std::string& guildId, ServerRequest& request)
{
    if (guildId.empty())
        return;
    // The reply may come without a guild; then no popup opens.
    ClientManager::Instance().Get<GuildService>().GetGuildInfo(
        guildId, request.Expect([](const Model::GuildInfoResponse& reply) {
            if (auto* popup = reply.guild ? OpenPopup<IGuildInfoPopup>() : nullptr)
                popup->Init(*reply.guild);
        }));
}

} // namespace Krel::UI

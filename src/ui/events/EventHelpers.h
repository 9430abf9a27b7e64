#pragma once
// Functions that the screens of leagues, quests, mail and news share.

#include "canvas/Image.h"
#include "ui/store/products/StoreProduct.h"
#include "ui/store/products/StoreProductView.h"

namespace Tzor::Client::Model {
struct GuildInfoResponse;
}

namespace Krel::UI {

class ChestInfoButtonController;
class ServerRequest;

// Whether a name that the server sent is safe to append to a folder's path: it can't lead out of the folder.
bool IsAssetName(std::string_view name);
Engine::AssetRef<Engine::Sprite> FindNamedIcon(std::string_view name); // from the atlases, or else the common icons

Engine::AssetRef<Engine::Sprite> FindMedal(int place); // empty unless the place is 1, 2 or 3

std::string TrophiesText(int64_t trophies);                      // the number with the symbol of trophies
std::shared_ptr<Product> FindProductById(const std::string& id); // null if there is no such product
// Lets the button show the chest `productId`. If there is no such product, returns false and changes nothing.
bool ShowChestProduct(ChestInfoButtonController& button, const std::string& productId, int league);

void OpenGuildInfo(const std::string& guildId, ServerRequest& request); // the popup opens when the server has answered

} // namespace Krel::UI

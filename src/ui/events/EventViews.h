#pragma once
// What the screens of leagues, quests, mail and news have in common.

#include "canvas/Image.h"
#include "model/player/Notification.h"
#include "ui/store/products/StoreProduct.h"
#include "ui/store/products/StoreProductView.h"

namespace Tzor::Client::Model {
struct GuildInfoResponse;
}

namespace Krel::UI {

class ChestInfoButtonController;
class ServerRequest;

// Whether a name that the server sent can only mean something inside the folder that it is appended to.
bool IsAssetName(std::string_view name);
Engine::AssetRef<Engine::Sprite> FindNamedIcon(std::string_view name); // in the atlases, then among the common icons

Engine::AssetRef<Engine::Sprite> FindMedal(int place); // empty beyond the first three

std::string TrophiesText(int64_t trophies);                      // behind their symbol
std::shared_ptr<Product> FindProductById(const std::string& id); // null if there is none
// False, and the button stays as it is, if there is no such product.
bool ShowChestProduct(ChestInfoButtonController& button, const std::string& productId, int league);

// The badge of a letter or of a news item.
bool IsUnread(Tzor::Events::NotificationType type, std::string_view id);
void MarkAsRead(Tzor::Events::NotificationType type, std::string_view id);

void OpenGuildInfo(const std::string& guildId, ServerRequest& request); // once the server has described the guild

} // namespace Krel::UI

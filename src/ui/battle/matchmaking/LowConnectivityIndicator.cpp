/*
 * While enabled, this follows the client's connection status and shows an icon whenever the status
 * isn't NORMAL.
 */
#include "ui/battle/matchmaking/LowConnectivityIndicator.h"

#include "engine/scene/ComponentClass.h"
#include "net/client/ClientManager.h"
#include "ui/framework/images/KrelSpriteManager.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

using Tzor::Client::ClientManager;
using Tzor::Client::SpeedConnectionStatus;

static const Engine::ComponentClasses<LowConnectivityIndicator> lowConnectivityClass;

void LowConnectivityIndicator::OnEnable()
{
    if (auto* client = ClientManager::Existing()) {
        client->Speed().onStatusChange.Add({this, &LowConnectivityIndicator::OnConnectionSpeedChange});
        // The event reports changes only. Without this call, a connection that was slow already
        // would go unmarked until its status changed again.
        OnConnectionSpeedChange(client->Speed().Status());
    }
}

void LowConnectivityIndicator::OnDisable()
{
    if (auto* client = ClientManager::Existing())
        client->Speed().onStatusChange.Remove({this, &LowConnectivityIndicator::OnConnectionSpeedChange});
}

void LowConnectivityIndicator::OnConnectionSpeedChange(SpeedConnectionStatus status)
{
    SafeSetActive(indicator, status != SpeedConnectionStatus::NORMAL);
    // SLOW gets one icon and any other status except NORMAL gets the second. For NORMAL the old
    // sprite can stay, since the indicator is hidden.
    if (image && status != SpeedConnectionStatus::NORMAL)
        image.Get()->SetSprite(
            KrelSpriteManager::Find(status == SpeedConnectionStatus::SLOW ? "icon_wifi_2" : "icon_wifi_1"));
}

} // namespace Krel::UI

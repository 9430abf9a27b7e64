/*
 * Keeps a view in step with the connection of the chat service. Enabling registers one handler for
 * both connecting and disconnecting, and disabling removes it again. The handler refreshes the
 * banner first and then tells the subclass through OnConnectionStateChange.
 */
#include "chat/kit/QuibBaseComponent.h"

#include "chat/kit/ChatService.h"

namespace Quib::UI {

void QuibBaseComponent::OnEnable()
{
    ChatService& service = ChatService::Instance();
    service.onConnected.Add({this, &QuibBaseComponent::OnConnectionChanged});
    service.onDisconnected.Add({this, &QuibBaseComponent::OnConnectionChanged});
    // The connection may have changed while the view wasn't listening, so the banner can't wait
    // for the next event.
    SetUpBanner();
}

void QuibBaseComponent::OnDisable()
{
    ChatService& service = ChatService::Instance();
    service.onConnected.Remove({this, &QuibBaseComponent::OnConnectionChanged});
    service.onDisconnected.Remove({this, &QuibBaseComponent::OnConnectionChanged});
    SetUpBanner();
}

void QuibBaseComponent::OnConnectionChanged()
{
    SetUpBanner();
    OnConnectionStateChange(ChatService::Instance().IsConnected());
}

void QuibBaseComponent::SetUpBanner() const
{
    if (Engine::SceneObject* banner = connectionNode.Get())
        banner->SetActive(!ChatService::Instance().IsConnected());
}

} // namespace Quib::UI

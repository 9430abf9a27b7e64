#pragma once
// The guild's chat, and a separate hosted chat service.

#include "model/guild/ChatMessage.h"
#include "model/store/Product.h"

#include <cstdint>
#include <string>

namespace Tzor::Client {

class IChat
{
public:
    virtual ~IChat() = default;

    virtual void Connect() {} // to the chat of the player's guild
    virtual void Disconnect() {}
    virtual void ResetChatConnection() {} // forgets the connection without telling the server
    virtual void OnReconnect() {}         // called each time that the socket has connected

    virtual void UpdateMessage(const Model::ChatMessage& /*message*/, bool /*increaseCounter*/) {}
    virtual void RemoveMessageAtTimestamp(int64_t /*timestamp*/) {}
    virtual void ClearMessages() {}
};

class IHostedChat
{
public:
    virtual ~IHostedChat() = default;

    virtual void Open(const std::string& /*userId*/) {}
    virtual void Close() {}

    // Both functions report to the chat service's own analytics, and do nothing while the chat is closed.
    virtual void ReportPurchase(const Model::ProductInfo& /*product*/, const std::string& /*receipt*/) {}
    virtual void ReportGuildMessage(const Model::ChatMessage& /*sent*/) {} // a text sent in the guild's own chat
};

} // namespace Tzor::Client

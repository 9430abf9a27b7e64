#pragma once
// The requests to the server for the guild's chat. ChatManager keeps the messages.

#include "model/guild/ChatMessage.h"
#include "net/requests/Service.h"

namespace Tzor::Client {

class ChatService : public Service
{
public:
    using Service::Service;

    void Connect(Answer<Model::ConnectResponse> callback);
    void Disconnect(Done callback);
    void SendMessage(const std::string& text, Answer<std::shared_ptr<Model::ChatMessage>> callback);
};

} // namespace Tzor::Client

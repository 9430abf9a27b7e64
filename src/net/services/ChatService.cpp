/*
 * Sends the requests of the guild's chat and hands the answers to the callbacks.
 */
#include "net/services/ChatService.h"

#include "net/requests/Endpoints.h"

namespace Tzor::Client {

void ChatService::Connect(Answer<Model::ConnectResponse> callback)
{
    Send(Endpoints::CONNECT_CHAT, {}, std::move(callback));
}

void ChatService::Disconnect(Done callback)
{
    Send(Endpoints::DISCONNECT_CHAT, {}, std::move(callback));
}

void ChatService::SendMessage(const std::string& text, Answer<std::shared_ptr<Model::ChatMessage>> callback)
{
    Send(Endpoints::SEND_MESSAGE, {{"msg", text}},
         [callback = std::move(callback)](const Error& error, const Model::ChatMessageResponseWrapper& response) {
             // A reply without a result arrives as an empty response, so the callback must be
             // ready for a null message.
             callback(error, response.message);
         });
}

} // namespace Tzor::Client

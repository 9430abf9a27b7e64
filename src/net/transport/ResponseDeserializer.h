#pragma once
// Turns what the server sent into an error or a record. Never throws.

#include "model/Response.h"
#include "json/Json.h"

#include <memory>
#include <optional>
#include <string_view>

namespace Tzor::Client {

class ResponseDeserializer
{
public:
    // An error, a document, or neither for a reply without content.
    struct Content
    {
        std::optional<ResponseError> error;
        std::optional<Json::Value> document;
    };

    static Content DeserializeHTTPResponse(std::string_view text);

    // The arguments of an acknowledgement or a push: an error or null, then the document or its text.
    static Content DeserializeSocketResponse(const boost::json::array& arguments);

    // The document's record. Null if there is none; a document that doesn't fit becomes a parsing error.
    template <class T> static std::shared_ptr<T> Read(Content& content)
    {
        auto record = std::make_shared<T>();
        return ReadInto(content, record.get(), Json::TypeOf<T>()) ? record : nullptr;
    }

    // Like Read, but for a reply: BaseResponseWrapper, or a type that adds a `result` to it. A reply without content is
    // an empty one, since the server may have nothing to say but that it has carried the request out.
    template <class T> static std::shared_ptr<T> ReadReply(Content& content)
    {
        auto reply = std::make_shared<T>();
        if (!content.error && !content.document)
            return reply;
        bool isRead = ReadEnvelope(content, *reply);
        if constexpr (requires { reply->result; })
            isRead = isRead && ReadResult(content, &reply->result, Json::TypeOf<decltype(reply->result)>());
        return isRead ? reply : nullptr;
    }

private:
    static bool ReadInto(Content& content, void* record, const Json::TypeInfo& type);
    static bool ReadEnvelope(Content& content, BaseResponseWrapper& reply);
    static bool ReadResult(Content& content, void* result, const Json::TypeInfo& type);
    static ResponseError Unreadable(const Json::Error& error);
};

} // namespace Tzor::Client

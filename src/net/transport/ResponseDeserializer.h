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

    // The arguments of an acknowledgement or a push: an error or null, then the
    // document or its text.
    static Content DeserializeSocketResponse(const boost::json::array& arguments);

    // The document's record. Null if there is none; a document that doesn't fit
    // becomes a parsing error.
    template <class T> static std::shared_ptr<T> Read(Content& content)
    {
        if (!content.document)
            return nullptr;
        try {
            return std::make_shared<T>(Json::Read<T>(*content.document));
        } catch (const Json::Error& error) {
            content = {.error = Unreadable(error), .document = {}};
            return nullptr;
        }
    }

private:
    static ResponseError Unreadable(const Json::Error& error);
};

} // namespace Tzor::Client

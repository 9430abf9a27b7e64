/*
 * Sorts a reply from HTTP or the socket into a Content, then reads its document into a record in
 * two passes: the envelope first, then its `result`. Json errors are caught here and become a
 * parsing error in the Content, which is where callers have to look after a null record.
 */
#include "net/transport/ResponseDeserializer.h"

#include "engine/Log.h"

namespace Tzor::Client {

ResponseDeserializer::Content ResponseDeserializer::DeserializeHTTPResponse(std::string_view text)
{
    try {
        Json::Value document = Json::ParseText(text);
        if (!document.is_object())
            return {.error = ResponseError::ParsingError(), .document = {}};
        if (const Json::Value* error = document.get_object().if_contains("error"); error && !error->is_null())
            return {.error = Json::Read<ResponseError>(*error), .document = {}};
        return {.error = {}, .document = std::move(document)};
    } catch (const Json::Error& error) {
        return {.error = Unreadable(error), .document = {}};
    }
}

ResponseDeserializer::Content ResponseDeserializer::DeserializeSocketResponse(const boost::json::array& arguments)
{
    if (arguments.size() < 2)
        return {.error = ResponseError::ParsingError(), .document = {}};
    try {
        if (arguments[0].is_object())
            return {.error = Json::Read<ResponseError>(arguments[0]), .document = {}};
        if (arguments[1].is_object())
            return {.error = {}, .document = arguments[1]};
        // The document may also come as text. The text "null" counts as no content, just like a
        // real null.
        if (const auto* text = arguments[1].if_string(); text && *text != "null")
            return {.error = {}, .document = Json::ParseText(*text)};
        // Neither error nor document: ReadReply makes an empty reply of this.
        return {};
    } catch (const Json::Error& error) {
        return {.error = Unreadable(error), .document = {}};
    }
}

bool ResponseDeserializer::ReadInto(Content& content, void* record, const Json::TypeInfo& type)
{
    if (!content.document)
        return false;
    try {
        Json::ReadInto(*content.document, record, type);
        return true;
    } catch (const Json::Error& error) {
        content = {.error = Unreadable(error), .document = {}};
        return false;
    }
}

bool ResponseDeserializer::ReadEnvelope(Content& content, BaseResponseWrapper& reply)
{
    return ReadInto(content, &reply, Json::TypeOf<BaseResponseWrapper>());
}

bool ResponseDeserializer::ReadResult(Content& content, void* result, const Json::TypeInfo& type)
{
    // ReadReply gets here only after ReadEnvelope has succeeded, so there is a document.
    auto* envelope = content.document->if_object();
    auto* value = envelope ? envelope->if_contains("result") : nullptr;
    if (!value || value->is_null())
        return true;
    // The value is moved into a temporary first, because the assignment destroys the object that
    // `value` points into.
    content.document = Json::Value(std::move(*value));
    return ReadInto(content, result, type);
}

ResponseError ResponseDeserializer::Unreadable(const Json::Error& error)
{
    Engine::LogWarning("unreadable answer from the server: {}", error.what());
    return ResponseError::ParsingError();
}

} // namespace Tzor::Client

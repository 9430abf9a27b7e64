#pragma once
// Reads a product's payload. Servers send it as JSON or as a text that holds JSON, and sometimes something else
// altogether.

#include "engine/Log.h"
#include "json/Json.h"

#include <optional>
#include <string_view>

namespace Tzor::Client::Gamedata {

// Nothing if there is no payload, if it is an empty text, or if it can't be read, which is logged.
template <class T> std::optional<T> ReadPayload(const Json::Value& payload, std::string_view productId)
{
    const boost::json::string* text = payload.if_string();
    if (payload.is_null() || (text && text->empty()))
        return std::nullopt;
    try {
        return text ? Json::Parse<T>(*text) : Json::Read<T>(payload);
    } catch (const Json::Error& error) {
        Engine::LogWarning("the payload of product {} is unreadable: {}", productId, error.what());
        return std::nullopt;
    }
}

} // namespace Tzor::Client::Gamedata

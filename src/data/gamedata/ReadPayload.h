#pragma once
// Members that hold JSON of their own, which comes as such or as a text that holds it, and may say something else
// altogether.

#include "engine/Log.h"
#include "json/Json.h"

#include <optional>
#include <string_view>

namespace Tzor::Client::Gamedata {

// None for nothing, an empty text, and what can't be read, which the log tells with the product that it belongs to.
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

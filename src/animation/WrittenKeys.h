#pragma once
// The form in which curves, gradients and clips list their keys in JSON: a map from time to value, or a list of lists
// that begin with the time.

#include "animation/Ease.h"
#include "json/Json.h"

#include <functional>

namespace Engine {

struct WrittenKey
{
    float time = 0;
    boost::json::array values; // numbers, flags and words; a text has been split at its blanks
    std::optional<Ease> ease;  // from the last word, if that names one

    std::vector<float> Numbers() const; // throws Json::Error for a word, such as a misspelt ease
};

WrittenKey ReadKey(float time, const Json::Value& value);
float ReadKeyTime(std::string_view text); // throws Json::Error

// Calls the reader for each key, in the order of their times. If it throws, the error names the key's time.
void ReadKeys(const Json::Value& json, const std::function<void(const WrittenKey&)>& reader);

} // namespace Engine

#pragma once
// The player's language.

#include "net/requests/Answer.h"

#include <string>

namespace Tzor::Client {

class ILanguage
{
public:
    virtual ~ILanguage() = default;

    virtual std::string Locale() const { return "en"; }
    virtual std::string GetCountryCode() const { return {}; }  // empty if not known
    virtual void LoadLanguage(Done callback) { callback({}); } // loads the texts; needs the game data
};

} // namespace Tzor::Client

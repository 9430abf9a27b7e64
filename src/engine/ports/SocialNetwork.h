#pragma once
// The account that the player has with a social network. A desktop has none.

#include <boost/json/object.hpp>

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Engine {

class SocialNetwork
{
public:
    virtual ~SocialNetwork() = default;

    // Sets the network up if need be, and tells it that the game came to the front.
    virtual void Activate() = 0;

    // If the player cancels, there is neither an error nor a token.
    virtual void LogIn(const std::vector<std::string>& permissions,
                       std::function<void(std::string error, std::string accessToken)> done) = 0;

    // A purchase with real money. `currency` is a code such as "USD".
    virtual void LogPurchase(double amount, const std::string& currency, const boost::json::object& parameters) = 0;

    // These do nothing while the network isn't set up.
    virtual void LogTutorialComplete() {}
    virtual void LogEvent(const std::string& /*name*/, double /*value*/, const boost::json::object& /*parameters*/) {}

    static std::unique_ptr<SocialNetwork> Desktop();
};

} // namespace Engine

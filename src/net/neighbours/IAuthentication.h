#pragma once
// Signs the player in to the phone's game platform. May then log in at the game server with the platform's account, and
// ask the player whether to change accounts.

#include <functional>

namespace Tzor::Client {

class IAuthentication
{
public:
    virtual ~IAuthentication() = default;

    // Answers whether the player is signed in.
    virtual void Authenticate(std::function<void(bool signedIn)> callback, bool /*force*/) { callback(false); }

    virtual void Reset() {}      // the connection has ended: the next Authenticate signs in again
    virtual void OfferAgain() {} // the next Authenticate may ask the player again, even if they declined
};

} // namespace Tzor::Client

#pragma once
// Faults of the server and the network that tests of clients can ask for. By default there are none.

#include "model/Response.h"

#include <cstdint>
#include <map>
#include <random>
#include <string>

namespace Tzor::Server {

struct Hostility
{
    // If set, these mishaps meet only the answers to requests whose paths begin so, and no pushes. Without it, each new
    // connection can be cut again at once, since it begins with new requests of its own.
    std::string path;

    // Shares of all answers and pushes, from 0 to 1.
    double lost = 0;     // the request is carried out all the same
    double repeated = 0; // the message is sent twice; only over a socket
    double cut = 0;      // the connection is closed instead of sending the message
    double refused = 0;  // the request gets `error` and isn't carried out; doesn't apply to pushes
    double garbage = 0;

    // Each message is delayed by `delayMs`, and at random by up to `jitterMs` more.
    int delayMs = 0;
    int jitterMs = 0;

    Client::ResponseError error = Client::ResponseError::ServerUnavailable(503);

    // After so many mishaps a request is served normally, since clients make only three attempts.
    int perRequest = 2;
    uint32_t seed = 1;
};

enum class Mishap
{
    NONE,
    LOST,
    REPEATED,
    CUT,
    REFUSED,
    GARBAGE,
};

// Decides at random what happens to each message.
class Misfortune
{
public:
    void Set(const Hostility& newHostility);
    const Hostility& Settings() const { return hostility; }

    Mishap DrawForPush();
    Mishap DrawFor(const std::string& requestId, const std::string& path); // not every request has an id
    double DrawDelay();                                                    // seconds

private:
    Mishap Draw();

    Hostility hostility;
    std::mt19937 random;
    std::map<std::string, int> suffered; // how many mishaps each request has had
};

} // namespace Tzor::Server

#pragma once
// Shows the player that the client waits for the server, once a request has taken long. Background requests don't
// count.

namespace Tzor::Client {

class Client;

class RequestTimer
{
public:
    void Restart() { waitingSeconds = 0; } // a request begins
    void Stop();                           // a request has ended, or all have
    void Update(const Client* client);     // called every frame; null while there is no client

private:
    double waitingSeconds = 0;
    bool showingSlowConnectionThrobber = false;
};

} // namespace Tzor::Client

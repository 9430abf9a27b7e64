#pragma once
// Shows the player that the client waits for the server, once a request has taken long. Background requests don't
// count.

namespace Tzor::Client {

class Client;

class RequestTimer
{
public:
    void Restart() { waitingSeconds = 0; } // a request begins
    void Stop();                           // one has ended, or all have
    void Update(const Client* client);     // every frame; null while there is none

private:
    double waitingSeconds = 0;
    bool showingSlowConnectionThrobber = false;
};

} // namespace Tzor::Client

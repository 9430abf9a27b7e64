#pragma once
// Where this installation came from, as the attribution service knows it. A desktop has no such service.

#include "model/player/Login.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

namespace Tzor::Client {

class Attribution
{
public:
    // Each implementation of this class knows its service's tokens for these events.
    enum class Milestone
    {
        LAUNCH,
        LOGIN,
        TUTORIAL_START,
        TUTORIAL_COMPLETE,
    };

    virtual ~Attribution() = default;

    virtual void Start() {}
    virtual void Track(Milestone /*milestone*/, const std::map<std::string, std::string>& /*parameters*/ = {}) {}

    // Answers once the service knows where the installation came from, or with nothing if that can't be found out.
    virtual void Get(std::function<void(const std::optional<Model::InstallAttribution>& attribution)> done) = 0;

    // These events count as successes of the campaign that brought the player.
    virtual void TrackGuildJoined() = 0;
    virtual void TrackRevenue(double amount, const std::string& currency) = 0; // a currency code such as "EUR"
    virtual void TrackEvent(const std::string& token, const std::map<std::string, std::string>& parameters) = 0;

    static std::unique_ptr<Attribution> Desktop();
};

} // namespace Tzor::Client

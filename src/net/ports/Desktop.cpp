/*
 * Supplies the desktop's Attribution: Get answers at once, within the call, and with nothing,
 * while tracked events are dropped, so callers need no special case for a platform without the
 * service.
 */
#include "net/ports/Attribution.h"

namespace Tzor::Client {

namespace {

class NoAttribution : public Attribution
{
    void Get(std::function<void(const std::optional<Model::InstallAttribution>&)> done) override { done({}); }
    void TrackGuildJoined() override {}
    void TrackRevenue(double, const std::string&) override {}
    void TrackEvent(const std::string&, const std::map<std::string, std::string>&) override {}
};

} // namespace

std::unique_ptr<Attribution> Attribution::Desktop()
{
    return std::make_unique<NoAttribution>();
}

} // namespace Tzor::Client

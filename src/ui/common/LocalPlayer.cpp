/*
 * Asks the service locator anew on each call, so callers get the record that the provider holds
 * now. The empty records are static, which keeps the returned references valid after the call.
 */
#include "ui/common/LocalPlayer.h"

#include "foundation/Constants.h"
#include "foundation/ServiceLocator.h"

namespace Krel::LocalPlayer {

using namespace Tzor::Trevane::Services;

const Tzor::Client::Model::UserStat& Stat()
{
    static const Tzor::Client::Model::UserStat none;
    const auto* provider = ServiceLocator::Get<IUserStatProvider>();
    return provider && provider->UserStat() ? *provider->UserStat() : none;
}

const Tzor::Client::Model::User& User()
{
    static const Tzor::Client::Model::User none;
    const auto* provider = ServiceLocator::Get<IUserProvider>();
    return provider && provider->User() ? *provider->User() : none;
}

double ServerTime()
{
    const auto* clock = ServiceLocator::Get<ITimeProvider>();
    return clock ? clock->GetUTCTime() : 0;
}

bool IsToday(double time)
{
    constexpr double DAY = Constants::TimeConstants::SECONDS_IN_DAY;
    // Both times are cut to whole days since 1970: second 86399 is in day 0, second 86400 in day
    // 1.
    return std::floor(time / DAY) == std::floor(ServerTime() / DAY);
}

} // namespace Krel::LocalPlayer

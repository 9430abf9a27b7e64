/*
 * Runs the downloads that follow a login and then starts what needs their results. Run hands the
 * steps to Await one by one; the first error sets hasFailed, after which the later steps return at
 * once and Finish isn't reached. Achievements and gifts are requested on the side without waiting,
 * and an error from the store doesn't count.
 */
#include "net/login/BootDownloads.h"

#include "engine/Port.h"
#include "engine/device/Preferences.h"
#include "engine/ports/Analytics.h"
#include "engine/ports/Device.h"
#include "engine/time/Awaited.h"
#include "foundation/AnalyticsNames.h"
#include "foundation/IClientDisplay.h"
#include "net/client/BuildInfo.h"
#include "net/client/ClientManager.h"
#include "net/login/LoginSteps.h"
#include "net/neighbours/IChat.h"
#include "net/neighbours/IDownloads.h"
#include "net/neighbours/IInventory.h"
#include "net/neighbours/ILanguage.h"
#include "net/neighbours/IProducts.h"
#include "net/neighbours/IQuests.h"
#include "net/neighbours/ISettings.h"
#include "net/requests/LoadingScope.h"
#include "net/services/AchievementService.h"
#include "net/services/GiftService.h"

namespace Tzor::Client {

Engine::Routine BootDownloads::Run()
{
    co_await Await("ID_SET_1_STEP_6", DownloadGamedata());
    co_await Await("ID_SET_1_STEP_5", [](Done done) { Neighbour<ILanguage>().LoadLanguage(std::move(done)); });
    // This call doesn't go through Await, so it needs its own look at the flag.
    if (!hasFailed)
        QueryAchievementsAndGifts();
    co_await Await("ID_SET_1_STEP_10", [](Done done) { Neighbour<IInventory>().GetInventory(std::move(done)); });
    co_await Await("ID_SET_1_STEP_12", [](Done done) { Neighbour<ISettings>().GetSettings(std::move(done)); });
    if (hasFailed)
        co_return;

    {
        // The block ends this scope before Finish runs.
        const LoadingScope loading;
        Neighbour<IProducts>().ResetIAPCallback();
        Engine::Awaited<Error> products;
        Neighbour<IProducts>().GetProductsAndPrismShop(products);
        co_await products; // an error is ignored: the game can do without a store
    }
    Finish();
}

Engine::Routine BootDownloads::Await(const char* title, Step step)
{
    if (hasFailed)
        co_return;
    Neighbour<IClientDisplay>().AppendLoginLog(title);
    // Held in an optional so that it can end before Fail shows its message, and not only when the
    // routine ends.
    std::optional<LoadingScope> loading(std::in_place);
    Engine::Awaited<Error> answer;
    // The awaited object doubles as the step's callback: calling it with an error or with nothing
    // resumes the routine below.
    step(answer);
    const auto [error] = co_await answer;
    loading.reset();
    hasFailed = error.has_value();
    if (hasFailed)
        LoginSteps::Fail(*error);
}

BootDownloads::Step BootDownloads::DownloadGamedata() const
{
    // The descriptor is copied when Run creates the step, so a reply that changes the session
    // later doesn't affect a download under way.
    return [descriptor = manager.Session().gamedata](Done done) {
        if (descriptor)
            Neighbour<IDownloads>().DownloadAndParse(*descriptor, std::move(done));
        else
            done(ResponseError::ParsingError()); // no reply has said which game data to use
    };
}

void BootDownloads::QueryAchievementsAndGifts() const
{
    // Errors of these two requests never reach hasFailed, so neither can end the login. Quest
    // progress is refreshed only if the achievements have arrived.
    manager.Get<AchievementService>().GetAchievements(false, [](const Error& error, const auto&) {
        if (!error)
            Neighbour<IQuests>().RefreshQuestProgress(false);
    });
    manager.Get<GiftService>().GetGiftsAndNews([](const Error&, const auto&) {});
}

void BootDownloads::Finish() const
{
    manager.StartHeartbeatCoroutine();
    manager.SetClientDataDownloaded();
    // Only a member of a guild is connected to the chat here.
    if (manager.UserStat() && !manager.UserStat()->guildId.empty())
        Neighbour<IChat>().Connect();
    // Depends on the settings fetched by Run, since CheckPushRegistration looks up completed steps
    // in them.
    manager.Push().CheckPushRegistration();
    Neighbour<IProducts>().ValidateOldReceipts();
    if (manager.User())
        Neighbour<IHostedChat>().Open(manager.User()->id.value_or(""));
    StartFirebaseLogging();
}

void BootDownloads::StartFirebaseLogging() const
{
    using namespace Krel::Constants;
    auto& analytics = Engine::Port<Engine::Analytics>::Get();
    if (manager.User())
        analytics.SetUserId(manager.User()->id.value_or(""));

    // The very first launch isn't logged as an event.
    auto& preferences = Engine::Preferences::Instance();
    // On the first launch the count reads 0, so nothing is logged and 1 is stored; the second
    // launch reads 1 and logs the event. SwitchAccount carries this mark over.
    if (preferences.GetInt(APP_LAUNCH_FIRST_EVENT_COUNT_KEY) != 0)
        return analytics.LogEvent(ANALYTICS_APP_LAUNCH,
                                  {{ANALYTICS_PARAMETER_APP_VERSION, BuildInfo::APP_VERSION},
                                   {ANALYTICS_PARAMETER_PLATFORM, Engine::Port<Engine::Device>::Get().Platform()}});
    preferences.SetInt(APP_LAUNCH_FIRST_EVENT_COUNT_KEY, 1);
}

} // namespace Tzor::Client

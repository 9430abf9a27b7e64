/*
 * Works out which donations the player hasn't been shown, plays them in a popup, and fills the
 * tooltip with today's donation count. CountNewDonors yields the donors that Init takes. Init sets
 * the card back to its state before the donations, and when the window's intro is over, icons fly
 * to the bar while it counts up to the present value. The popup reads the collection but doesn't
 * change it.
 */
#include "ui/guild/chat/DonationNotices.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/Leagues.h"
#include "data/player/CardManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Constants.h"
#include "foundation/text/Text.h"
#include "foundation/text/TimeText.h"
#include "net/client/ClientManager.h"
#include "net/services/GuildService.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/FlyingIconSpawnerController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/widgets/CountUp.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/guild/GuildHelpers.h"

namespace Krel::UI {

using namespace Guilds;
using Tzor::Trevane::Localize;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<DonationsReceivedNotificationController, GuildDonationsTooltipController>
    donationNoticeClasses;

// Subtracts `shown` from donatedBy entry by entry, so repeated donations by one donor are counted
// correctly. With donatedBy a, b, a and `shown` a, the first a is cancelled out, and the result is
// b with 1, then a with 1. `shown` is taken by value because matched entries are erased from it.
Donors CountNewDonors(const Model::ChatMessage& request, std::vector<std::string> shown)
{
    Donors donors;
    for (const std::string& entry : request.donatedBy) {
        const auto nickname = request.donationNicknames.find(entry);
        if (const auto seen = std::ranges::find(shown, entry); seen != shown.end()) {
            shown.erase(seen);
        } else if (nickname != request.donationNicknames.end()) {
            // Donors are merged by nickname, not by entry. A new one starts at 0 and is raised to
            // 1 by the same increment.
            const auto known = std::ranges::find(donors, nickname->second, &Donors::value_type::first);
            ++(known == donors.end() ? donors.emplace_back(nickname->second, 0) : *known).second;
        }
    }
    return donors;
}

void DonationsReceivedNotificationController::Init(const std::string& cardId, const Donors& donors, Callback closed)
{
    onClosed = std::move(closed);
    std::string names;
    int received = 0;
    for (const auto& [nickname, count] : donors) {
        names += fmt::format("{}x{} {}", names.empty() ? "" : "\n", count, nickname);
        received += count;
    }
    RichTextExtension::PlainText(namesText, names);
    RichTextExtension::Text(receivedText, "+" + std::to_string(received));

    userCard = CardManager::Instance().GetUserCardById(cardId);
    SafeSetActive(cardController, userCard != nullptr);
    if (!userCard)
        return;
    // The bar starts from a copy, so that the card in the collection keeps its real count. With 12
    // cards now and 5 received, it starts at 7. If fewer cards are left than were received, it
    // starts at 0.
    const auto before = std::make_shared<UserCard>(*userCard);
    before->accumulated = previousAccumulated = std::max(0, userCard->accumulated - received);
    cardController.Get()->Init(before, nullptr);
}

void DonationsReceivedNotificationController::Close()
{
    // Empties onClosed while handing it over, so a second Close can't pass the same callback
    // again.
    InternalClose(std::exchange(onClosed, nullptr));
}

void DonationsReceivedNotificationController::OnWindowIntroComplete()
{
    if (!userCard)
        return;
    SendIconsFlying(userCard->accumulated - previousAccumulated);
    StartRoutine(CountUp());
}

void DonationsReceivedNotificationController::SendIconsFlying(int count)
{
    auto* spawner = namesText
                        ? UIPrefabsManager::Load<FlyingIconSpawnerController>(FlyingIconSpawnerController::TEMPLATE)
                        : nullptr;
    if (!spawner)
        return;
    // Holds a handle instead of the pointer, since the spawner's object may be gone by the time
    // the icons have landed.
    const auto remove = [object = Engine::Handle<Engine::SceneObject>(&spawner->Object())] {
        if (object)
            WindowsManager::RemoveFromCanvas(*object.Get());
    };
    WindowsManager::AddToCanvas(spawner->Object(), UILayer::DIALOGUE);
    spawner->SpawnObjects({.amount = count,
                           .origin = namesText.Get()->Object().WorldPosition(),
                           .target = cardController.Get()->ProgressBar()->Object().WorldPosition(),
                           .objectType = "_donatedcard",
                           .interval = 0.1f,
                           .onComplete = remove});
}

Engine::Routine DonationsReceivedNotificationController::CountUp()
{
    const CardProgress target = CardProgress::Of(*userCard);
    // The leading :: is needed, because in here CountUp alone means this method and UI means
    // Krel::UI. Level, required amount and cost are fixed before the loop; from frame to frame
    // just the accumulated number moves.
    for (::UI::CountUp count(totalBarAnimationTime); count.Advance(); co_await Engine::NextFrame())
        cardController.Get()->SetBarState(target.level, target.maxLevel,
                                          count.Between(previousAccumulated, target.accumulated), target.required,
                                          target.cost);
}

void GuildDonationsTooltipController::OnCreate()
{
    constexpr double DAY = Constants::TimeConstants::SECONDS_IN_DAY;
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    const auto* league = gamedata ? Tzor::Client::Gamedata::GetPlayerLeague(*gamedata) : nullptr;
    if (!league)
        return;
    RichTextExtension::Text(valueDonated, Localize("ID_DONATION_VALUE_DONATED_FORMAT",
                                                   {std::to_string(Service().DailyDonations()),
                                                    std::to_string(league->guildMaxDailyDonationsAmount)}));
    // Days begin at multiples of DAY in server time. One hour into a day, 23 hours are left;
    // exactly at midnight the result is a full day, not 0.
    const double untilMidnight = DAY - std::fmod(LocalPlayer::ServerTime(), DAY);
    RichTextExtension::Text(resetsTime,
                            Localize("ID_DONATION_RESETS_IN_FORMAT",
                                     {Tzor::Trevane::TimeSpanExtension::GetFormattedTime(untilMidnight, 2)}));
}

} // namespace Krel::UI

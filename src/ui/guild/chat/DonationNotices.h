#pragma once
// A popup with the donations that the player got while they were away, and a tooltip with the number of donations that
// the player has made today.

#include "model/guild/ChatMessage.h"
#include "ui/cards/views/LoadoutSlotController.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

using Donors = std::vector<std::pair<std::string, int>>; // nickname and number of cards, in the order of giving

// Counts the donations that the player hasn't been shown. `shown` are entries of the request's donatedBy. Donors
// without a nickname are left out.
Donors CountNewDonors(const Tzor::Client::Model::ChatMessage& request, std::vector<std::string> shown);

class DonationsReceivedNotificationController : public WindowController
{
public:
    static constexpr char PATH[] = "Krel/5.0_Messaging/5.0.1_CardReceived";

    // The player's collection must already include the donations. The callback may be empty.
    void Init(const std::string& cardId, const Donors& donors, Callback closed);
    void Close() override;

    template <class F> static void Fields(F& f)
    {
        using This = DonationsReceivedNotificationController;
        WindowController::Fields(f);
        f("slot", &This::cardController);
        f("receivedText", &This::receivedText);
        f("namesText", &This::namesText);
        f("totalBarAnimationTime", &This::totalBarAnimationTime);
    }

private:
    void OnWindowIntroComplete() override;
    void SendIconsFlying(int count);
    Engine::Routine CountUp();

    Engine::Handle<LoadoutSlotController> cardController; // never null, and neither is its bar
    Engine::Handle<Engine::Label> receivedText;
    Engine::Handle<Engine::Label> namesText;
    float totalBarAnimationTime = 1; // seconds

    UserCardPtr userCard;
    int previousAccumulated = 0;
    Callback onClosed;
};

// The tooltip of the template "Krel/Tooltips/GuildDonationsTooltip".
class GuildDonationsTooltipController : public Engine::Component
{
public:
    template <class F> static void Fields(F& f)
    {
        f("valueDonated", &GuildDonationsTooltipController::valueDonated);
        f("resetsTime", &GuildDonationsTooltipController::resetsTime);
    }

private:
    void OnCreate() override;

    Engine::Handle<Engine::Label> valueDonated;
    Engine::Handle<Engine::Label> resetsTime;
};

} // namespace Krel::UI

#pragma once
// For the journeys of the suite Store: a player who goes shopping.

#include "../player/TestPlayer.h"
#include "data/player/CardManager.h"
#include "data/player/PlayerRecords.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hub/MainHub.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/store/cells/StoreTiles.h"

#include <gmock/gmock.h>

namespace Journeys {

class Shopper : public TestPlayer
{
public:
    using TestPlayer::TestPlayer;

    static int Gold() { return Krel::LocalPlayer::Stat().softCurrency; }
    static int Dew() { return GetTotalPremiumCurrency(Krel::LocalPlayer::Stat()); }
    static int Copies(const std::string& id) { return Krel::CardManager::Instance().GetUserCardById(id)->accumulated; }
    static std::string Chest(const char* kind)
    {
        return fmt::format("store_chest_{}_{}", kind, Krel::LocalPlayer::Stat().league);
    }

    void SetPurse(int gold, int dew)
    {
        EditAccount([=](Tzor::Server::Account& account) {
            account.stat.Change().softCurrency = gold;
            account.stat.Change().premiumCurrency = dew;
        });
    }

    void EnterStore()
    {
        StartInMenu();
        Tap("Tab_rewards");
        WaitUntil([&] { return CellOf("gold_subscription") != nullptr; }, "the last section");
        Wait(2);
    }

    // The product's cell on the page, also while it is out of view.
    Krel::UI::StoreBaseCellController* CellOf(const std::string& id) const
    {
        for (auto* cell : Krel::UI::WindowsManager::GetLayer(Krel::UI::UILayer::SCREEN)
                              ->GetAllBelow<Krel::UI::StoreBaseCellController>())
            if (cell->Offer()->id == id)
                return cell;
        return nullptr;
    }

    void GoTo(Krel::UI::Section section)
    {
        Krel::UI::IMainHub::Find()->GoToStoreSection(section);
        Wait(1.2);
    }

    void Choose(const std::string& id)
    {
        ASSERT_TRUE(CellOf(id)) << id;
        GoTo(CellOf(id)->Offer()->sectionType);
        Tap(CellOf(id)->Object());
    }

    // Waits until all popups have closed, all rewards have flown to the top bar, and the bar agrees with the server.
    void Settle()
    {
        WaitUntil([] { return Krel::UI::WindowsManager::GetWindowCountForLayer(Krel::UI::UILayer::POPUP) == 0; },
                  "all popups to close");
        WaitUntil(
            [] {
                const Krel::UI::GlobalTopBarController& bar = *Krel::UI::GlobalHudController::TopBar();
                return !bar.ForceVisible() && bar.ShownStats().softCurrency == Gold() &&
                       bar.ShownStats().hardCurrency == Dew();
            },
            "the top bar to show what the player has");
    }
};

} // namespace Journeys

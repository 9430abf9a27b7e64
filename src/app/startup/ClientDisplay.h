#pragma once
// Shows the connection's waits, messages and questions in windows. Registers itself for as long as it lives.

#include "foundation/IClientDisplay.h"

#include <map>
#include <memory>

namespace Tzor::Trevane {

class ClientDisplay : public Client::IClientDisplay
{
public:
    ClientDisplay();
    ~ClientDisplay() override;
    ClientDisplay(const ClientDisplay&) = delete;

    void ShowLoading(Client::LoadingView view, bool blocksInput) override;
    void HideLoading(Client::LoadingView view) override;
    void ShowAlert(const Client::ClientAlert& alert) override;
    void ShowCallout(const std::string& text) override;
    void AppendLoginLog(const std::string& text) override;
    void AskForConsent(std::function<void()> accepted) override;
    void CloseBattleWindows() override;
    void OpenUrl(const std::string& url) override;

private:
    struct Wait
    {
        bool blocksInput = false;
        std::shared_ptr<void> hold;
    };
    std::map<Client::LoadingView, Wait> waits; // the connection's own waits; screens may use the same loading views
};

} // namespace Tzor::Trevane

#pragma once
// Stands in for a phone's store and ad network on a desktop. Start-up adds it to the object that stays for the whole
// run.

#include "engine/scene/Component.h"
#include "store/ITestStoreScreens.h"

namespace Krel::UI {

class TestStoreScreens : public Engine::Component, public ITestStoreScreens
{
public:
    void ConfirmTestPurchase(const Tzor::Client::Model::ProductInfo& product,
                             std::function<void(bool isConfirmed)> answer) override;
    void PlayTestAd(std::function<void(bool wasWatched)> answer) override;

private:
    void OnCreate() override;
    void OnDestroy() override;
};

} // namespace Krel::UI

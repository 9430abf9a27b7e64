#pragma once
// Stands in for a phone's store and ad network on a desktop. It exists from the start of the game to its end.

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

#include "ui/store/desktop/TestStoreScreens.h"

#include "foundation/ServiceLocator.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/store/desktop/TestAdController.h"
#include "ui/store/desktop/TestPurchaseSheet.h"

namespace Krel::UI {

using Tzor::Trevane::Services::ServiceLocator;

void TestStoreScreens::OnCreate()
{
    ServiceLocator::Register<ITestStoreScreens>(*this);
}

void TestStoreScreens::OnDestroy()
{
    ServiceLocator::Unregister<ITestStoreScreens>(*this);
}

// The sheet and the ad open on the topmost layer, above the loading view of the screen that has asked for them.
void TestStoreScreens::ConfirmTestPurchase(const Tzor::Client::Model::ProductInfo& product,
                                           std::function<void(bool isConfirmed)> answer)
{
    if (auto* sheet = WindowsManager::Open<TestPurchaseSheet>(TestPurchaseSheet::TEMPLATE, UILayer::CRITICAL))
        sheet->Init(product, std::move(answer));
    else
        answer(false);
}

void TestStoreScreens::PlayTestAd(std::function<void(bool wasWatched)> answer)
{
    if (auto* ad = WindowsManager::Open<TestAdController>(TestAdController::TEMPLATE, UILayer::CRITICAL))
        ad->Init(std::move(answer));
    else
        answer(false);
}

} // namespace Krel::UI

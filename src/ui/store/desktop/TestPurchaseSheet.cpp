/*
 * Asks the player to confirm a purchase and passes the answer on. The confirm button answers yes
 * before the sheet closes; any other way of closing ends in OnDestroy, which answers no.
 */
#include "ui/store/desktop/TestPurchaseSheet.h"

#include "engine/device/Input.h"
#include "engine/scene/ComponentClass.h"
#include "store/ProductsManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<TestPurchaseSheet> purchaseSheetClasses;

void TestPurchaseSheet::Init(const Tzor::Client::Model::ProductInfo& product, std::function<void(bool)> onAnswer)
{
    answer = std::move(onAnswer);
    if (priceText)
        priceText.Get()->SetPlainText(product.price);
    const ProductsManager* catalogue = ProductsManager::Existing();
    if (const auto offer = catalogue ? catalogue->FindProductByBundleId(product.id) : nullptr)
        ConfigureDecorators(decorators, {StoreProductView::GetStoreProductViewForKey(offer->id)});
}

// Reads the back key itself: a loading view is shown during every purchase, and keeps the key from buttons.
void TestPurchaseSheet::OnUpdate()
{
    if (Engine::Input::WasKeyReleased(Engine::Key::ESCAPE))
        Close();
}

void TestPurchaseSheet::OnConfirm()
{
    Answer(true);
    Close();
}

void TestPurchaseSheet::Answer(bool isConfirmed)
{
    // Empties `answer` before the call, so the no that OnDestroy sends after a yes finds nothing
    // to call.
    if (const auto once = std::exchange(answer, nullptr))
        once(isConfirmed);
}

} // namespace Krel::UI

#pragma once
// Stands in for the payment sheet of a phone's store: names the product and its price, and says that nothing is
// charged.

#include "canvas/text/Label.h"
#include "ui/framework/windows/WindowController.h"
#include "ui/store/cells/StoreDecorator.h"

namespace Krel::UI {

class TestPurchaseSheet : public WindowController
{
public:
    static constexpr char TEMPLATE[] = "Krel/4.0_Store/TestPurchaseSheet";

    // The callback is called exactly once, however the sheet is closed.
    void Init(const Tzor::Client::Model::ProductInfo& product, std::function<void(bool isConfirmed)> onAnswer);
    void OnConfirm();

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("priceText", &TestPurchaseSheet::priceText);
        f("decorators", &TestPurchaseSheet::decorators);
        f.Method("OnConfirm", &TestPurchaseSheet::OnConfirm);
    }

private:
    void OnUpdate() override;
    void OnDestroy() override { Answer(false); }
    void Answer(bool isConfirmed);

    Engine::Handle<Engine::Label> priceText;
    StoreDecorators decorators;
    std::function<void(bool)> answer;
};

} // namespace Krel::UI

#pragma once
// The screens that a phone's store and its ad network would show by themselves. On a desktop the game draws them, in a
// class that registers itself with the service registry. Without such a class, every purchase is cancelled and every ad
// is left early.

#include "model/store/Product.h"

#include <functional>

namespace Krel {

class ITestStoreScreens
{
public:
    virtual ~ITestStoreScreens() = default;

    // Both functions answer exactly once, also when their window is closed from outside.
    virtual void ConfirmTestPurchase(const Tzor::Client::Model::ProductInfo& /*product*/,
                                     std::function<void(bool isConfirmed)> answer)
    {
        answer(false);
    }
    virtual void PlayTestAd(std::function<void(bool wasWatched)> answer) { answer(false); }
};

} // namespace Krel

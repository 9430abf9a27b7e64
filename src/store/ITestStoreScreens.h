#pragma once
// What a phone's store and its ad network would show by themselves. On a desktop the game draws both; whoever does
// registers this with the service registry. Without an owner every purchase is cancelled and every ad left early.

#include "model/store/Product.h"

#include <functional>

namespace Krel {

class ITestStoreScreens
{
public:
    virtual ~ITestStoreScreens() = default;

    // Both answer exactly once, also when their window is closed from outside.
    virtual void ConfirmTestPurchase(const Tzor::Client::Model::ProductInfo& /*product*/,
                                     std::function<void(bool isConfirmed)> answer)
    {
        answer(false);
    }
    virtual void PlayTestAd(std::function<void(bool wasWatched)> answer) { answer(false); }
};

} // namespace Krel

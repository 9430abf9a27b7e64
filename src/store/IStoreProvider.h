#pragma once
// Where the store's screens get their products. ProductsManager registers itself as the provider with the service
// registry.

#include "engine/events/Listeners.h"
#include "model/store/Product.h"
#include "net/requests/Answer.h"

namespace Krel::UI {

class IStoreProvider
{
public:
    virtual ~IStoreProvider() = default;

    // In the catalogue's order, without those real-money products whose price the platform doesn't know.
    virtual Tzor::Client::Model::Products Products() const = 0;
    // Null before the first fetch; valid until the next fetch.
    virtual const Tzor::Client::Model::PrismShop* PrismShop() const = 0;
    virtual int Revision() const = 0; // changes whenever Products or PrismShop do

    // Fetches the store again. If that succeeds, the registered listeners are called before the caller gets the answer.
    virtual void GetStore(Tzor::Client::Done onComplete) = 0;
    virtual void RegisterOnGetStoreComplete(const Engine::Listener<>& listener) = 0;
    virtual void UnregisterOnGetStoreComplete(const Engine::Listener<>& listener) = 0;
};

} // namespace Krel::UI

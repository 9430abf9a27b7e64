#pragma once
// A part of a cell or a checkout that shows one aspect of an offer, or of one drop. Templates list such parts in the
// member `decorators` of the cell or checkout.

#include "engine/scene/Component.h"
#include "ui/store/products/StoreProductView.h"

namespace Krel::UI {

struct DecoratorConfig
{
    ProductViewPtr productView{}; // may be null
    StoreProductAvailability available = StoreProductAvailability::AVAILABLE;
};

class StoreDecorator : public Engine::Component
{
public:
    virtual void ConfigView(const DecoratorConfig& config) = 0;
    virtual void ConfigView(const DecoratorConfig& /*config*/, const ProductDrop& /*drop*/) {}
};

using StoreDecorators = std::vector<Engine::Handle<StoreDecorator>>;

// Hands the config to each decorator. Empty handles are skipped.
void ConfigureDecorators(const StoreDecorators& decorators, const DecoratorConfig& config);

} // namespace Krel::UI

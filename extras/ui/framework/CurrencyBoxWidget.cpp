/*
 * Fills a box with a currency's icon and an amount. ShowUserCurrency reads the player's balance
 * and passes it to ShowCurrency, which shows any text as it is given.
 */
#include "extras/ui/framework/CurrencyBoxWidget.h"

#include "data/player/PlayerRecords.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Providers.h"
#include "foundation/ServiceLocator.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/text/RichTextExtension.h"

namespace UI {

using Tzor::Client::Consumables::Types;

static const Engine::ComponentClasses<CurrencyBoxWidget> currencyBoxClasses;

void CurrencyBoxWidget::ShowCurrency(Types type, std::string amount)
{
    // The code becomes the end of the sprite's path: PRISM_CURRENCY gives "pc" and so
    // "UI/CommonIcons/Currency/icon_pc".
    const char* icon = type == Types::SOFT_CURRENCY ? "sc" : type == Types::PRISM_CURRENCY ? "pc" : "hc";
    if (currencyIcon)
        currencyIcon.Get()->SetSprite(
            UIPrefabsManager::LoadSprite(fmt::format("UI/CommonIcons/Currency/icon_{}", icon)));
    RichTextExtension::Text(currencyAmount, std::move(amount));
}

// The balance is read once, so this must be called again after it changes.
void CurrencyBoxWidget::ShowUserCurrency(Types type)
{
    int amount = 0;
    using Tzor::Trevane::Services::IUserStatProvider;
    const auto* provider = Tzor::Trevane::Services::ServiceLocator::Get<IUserStatProvider>();
    // Without a provider or its stat, the amount stays 0 and the box shows "0".
    if (const auto* stat = provider ? provider->UserStat() : nullptr)
        amount = type == Types::SOFT_CURRENCY    ? stat->softCurrency
                 : type == Types::PRISM_CURRENCY ? stat->prismCurrency
                                                 : GetTotalPremiumCurrency(*stat);
    ShowCurrency(type, std::to_string(amount));
}

} // namespace UI

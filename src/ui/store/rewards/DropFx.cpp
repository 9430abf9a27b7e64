#include "ui/store/rewards/DropFx.h"

#include "engine/time/Awaited.h"
#include "foundation/Constants.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/framework/UIColors.h"

namespace Krel::UI {

using Tzor::Client::Consumables::Types;

namespace {

void ShowDropEffect(GlobalTopBarController* bar, const DropFx::DropFXConfig& drop, glm::vec3 origin,
                    const DropFx::CardEffect& showCard, DropFx::Callback done)
{
    const Engine::Color white = Engine::Color::White();
    if (showCard && !drop.cardId.empty())
        return showCard(drop, std::move(done));
    if (!drop.calloutText.empty())
        return GlobalCalloutsController::ShowCallout(
            drop.calloutText, {.color = white, .worldPosition = origin, .onComplete = std::move(done)});
    const Types currency = drop.fxType == FXStatType::SOFT_CURRENCY   ? Types::SOFT_CURRENCY
                           : drop.fxType == FXStatType::HARD_CURRENCY ? Types::HARD_CURRENCY
                                                                      : Types::NONE;
    if (!bar)
        return done();
    bar->PlayCurrencyFlySequence(drop.amount, ::UI::UIColorsHelper::GetCurrencyColor(currency, white), origin,
                                 drop.fxType, std::move(done));
}

Engine::Routine ShowDropEffects(Engine::Handle<GlobalTopBarController> bar, DropFx::Configs configs, glm::vec3 origin,
                                DropFx::Callback done, DropFx::CardEffect showCard)
{
    for (const DropFx::DropFXConfig& drop : configs) {
        const Engine::Awaited<> shown;
        ShowDropEffect(bar.Get(), drop, origin, showCard, shown);
        co_await shown;
    }
    if (done)
        done();
}

} // namespace

bool DropFx::IsTournamentTicket(std::string_view id)
{
    return id.find("tournament_token") != std::string_view::npos;
}

DropFx::DropFXConfig DropFx::CreateFxConfigForConsumable(const Consumable& reward)
{
    if (reward.type == Types::SOFT_CURRENCY)
        return {.amount = reward.quantity, .fxType = FXStatType::SOFT_CURRENCY};
    if (reward.type == Types::HARD_CURRENCY)
        return {.amount = reward.quantity, .fxType = FXStatType::HARD_CURRENCY};

    DropFXConfig config{.amount = reward.quantity, .calloutText = fmt::format("+ {} {}", reward.quantity, reward.name)};
    if (reward.type == Types::CARD) {
        config.calloutText = fmt::format("{} {}", Constants::INLINE_ICON_CARDS, config.calloutText);
        config.cardId = reward.id;
    } else if (reward.type == Types::RECIPE && IsTournamentTicket(reward.id)) {
        config.calloutText = fmt::format("{} {}", Constants::INLINE_ICON_TICKET, config.calloutText);
    }
    return config;
}

DropFx::Configs DropFx::CreateFxConfigsForDrops(const std::vector<Consumable>& rewards)
{
    Configs configs;
    for (const Consumable& reward : rewards)
        configs.push_back(CreateFxConfigForConsumable(reward));
    return configs;
}

DropFx::Configs DropFx::CreateFxConfigsForDrops(const std::vector<ProductDrop>& drops)
{
    Configs configs;
    for (const ProductDrop& drop : drops)
        configs.push_back(CreateFxConfigForConsumable(ToConsumable(drop)));
    return configs;
}

void DropFx::ShowAllBut(const std::vector<ProductDrop>& drops, const PopupTopBarContainer* popup)
{
    GlobalTopBarController* bar = popup ? popup->TopBar() : GlobalHudController::TopBar();
    const auto sum = [&](Types currency) {
        int amount = 0;
        for (const ProductDrop& drop : drops)
            amount += drop.type == currency ? drop.quantity : 0;
        return amount;
    };
    if (bar)
        bar->ShowAllBut(sum(Types::SOFT_CURRENCY), sum(Types::HARD_CURRENCY));
}

void DropFx::ShowFXForDrops(PopupTopBarContainer* bar, Configs configs, glm::vec3 origin, Callback done)
{
    if (bar && bar->Object().IsActive())
        bar->StartRoutine(ShowDropEffects(bar->TopBar(), std::move(configs), origin, std::move(done), {}));
    else if (done)
        done();
}

void DropFx::ShowFXForDrops(Configs configs, glm::vec3 origin, Callback done, CardEffect showCard)
{
    if (GlobalTopBarController* bar = GlobalHudController::TopBar())
        GlobalHudController::Find()->StartRoutine(
            ShowDropEffects(bar, std::move(configs), origin, std::move(done), std::move(showCard)));
    else if (done)
        done();
}

} // namespace Krel::UI

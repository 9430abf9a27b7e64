/*
 * Turns the provider's flat catalogue into sections of offers, each with its own buy action, and
 * tells the view when they are ready. GetStore either fetches or rebuilds from the catalogue at
 * hand, and both ways end in InternalUpdateStore unless the fetch fails. A rebuild also notes when
 * the subscription ends and saves the earliest end of a section in the preferences. Those two
 * times, with the refresh flag, decide about the next fetch. CheckStoreUpdate has to be called
 * regularly, or the flag and the subscription's end have no effect.
 */
#include "ui/store/page/StoreController.h"

#include "data/gamedata/ReadPayload.h"
#include "engine/device/Preferences.h"
#include "foundation/ServiceLocator.h"
#include "model/player/User.h"
#include "model/player/UserStat.h"
#include "net/client/ClientManager.h"
#include "store/ProductsManager.h"
#include "ui/common/LocalPlayer.h"
#include "json/Find.h"

#include <boost/algorithm/string/predicate.hpp>

#include <cmath>

namespace Krel::UI {

using Tzor::Client::ClientManager;
using Tzor::Trevane::Services::ServiceLocator;

namespace {

struct SectionInfoWrapper
{
    // Stays empty for a payload without a "display", so that AddProduct can go on to look at the
    // section's next product.
    std::optional<StoreController::SectionInfo> display;

    template <class F> static void Fields(F& f) { f("display", &SectionInfoWrapper::display); }
};

// Products of all other categories aren't shown.
constexpr std::pair<std::string_view, Section> SECTIONS_OF_CATEGORIES[] = {
    {"ESSENCE", Section::SOFT_CURRENCY}, {"VAULT", Section::HARD_CURRENCY}, {"SUBSCRIPTION", Section::SUBSCRIPTIONS},
    {"STORE_CHEST", Section::CHESTS},    {"EVENT", Section::EVENT},         {"TARGETED_OFFER", Section::OFFER},
    {"GUILD_OFFER", Section::GUILD},     {"TICKETS", Section::TOURNAMENT}};

Section SectionOfCategory(std::string_view category)
{
    // Upper and lower case count as equal: "vault" and "VAULT" both give HARD_CURRENCY.
    for (const auto& [name, section] : SECTIONS_OF_CATEGORIES)
        if (boost::iequals(name, category))
            return section;
    return Section::NONE;
}

// The key is empty while nobody is logged in.
std::string ClosestExpiryKey()
{
    // The user's id is part of the key, so two players on one device don't overwrite each other's
    // time.
    const auto* user = ClientManager::Instance().User();
    return user && user->id ? *user->id + StoreController::PREFS_STORE_CLOSEST_EXPIRE_TIME_KEY : "";
}

} // namespace

StoreController::StoreController(IStoreView& view, IStoreProvider& provider) : storeView(view), storeProvider(provider)
{
    ServiceLocator::Register<IStoreDropHandler>(*this);
    ServiceLocator::Register<IStoreRefresher>(*this);
}

StoreController::~StoreController()
{
    ServiceLocator::Unregister<IStoreDropHandler>(*this);
    ServiceLocator::Unregister<IStoreRefresher>(*this);
}

void StoreController::CheckStoreUpdate()
{
    // -1 stands for no subscription. It is put back before the fetch, since otherwise each call
    // until the answer comes would start another one.
    if (subscriptionEndsAt >= 0 && subscriptionEndsAt <= ClientManager::Instance().GetUTCTime()) {
        subscriptionEndsAt = -1;
        refreshStore = true;
    }
    // Clears the flag in the same step, so several requests between two calls lead to a single
    // fetch.
    if (std::exchange(refreshStore, false))
        GetStore(true);
}

void StoreController::GetStore(bool forceUpdate)
{
    if (forceUpdate || ShouldUpdateStore())
        Fetch();
    else
        InternalUpdateStore();
}

void StoreController::Fetch(std::function<void()> onAnswer)
{
    // The handle covers a controller destroyed before the answer. `onAnswer` runs before that
    // check and also after an error, because a purchase uses it to release its loading view. After
    // an error the old sections stay as they are.
    storeProvider.GetStore([self = Engine::Handle(this), onAnswer](const Tzor::Client::Error& error) {
        if (onAnswer)
            onAnswer();
        if (self && error)
            self.Get()->storeView.OnFetchFailed();
        else if (self)
            self.Get()->InternalUpdateStore();
    });
}

bool StoreController::ShouldUpdateStore() const
{
    const ClientManager& client = ClientManager::Instance();
    const auto* before = client.PreviousUserStat();
    // A new league counts because AddProduct picks the chests by league. With no saved time the
    // closest end is infinite, so that comparison is false.
    return storeProvider.Products().empty() || GetClosestExpireTime() < client.GetUTCTime() ||
           (before && client.UserStat() && before->league != client.UserStat()->league);
}

void StoreController::InternalUpdateStore()
{
    displayInfoBySection.clear();
    // The lists are emptied but their entries stay, so a section without products then yields an
    // empty list rather than null.
    for (const auto& section : EnumNames(Section::NONE))
        productsBySection[static_cast<Section>(section.value)].clear();

    for (const auto& product : storeProvider.Products())
        AddProduct(product);
    // Has to follow the loop above, because it searches the finished lists. The running
    // subscription is claimed instead of bought, and its siblings are marked too, not just the one
    // that runs.
    if (const StoreProductPtr subscription = GetActiveSubscription()) {
        SetBuyAction(*subscription, &StoreController::ClaimSubscription);
        for (const StoreProductPtr& each : productsBySection[Section::SUBSCRIPTIONS])
            each->active = StoreProductAvailability::SUBSCRIPTION_ACTIVE;
    }
    if (const auto* shop = storeProvider.PrismShop())
        AddCardShop(*shop);

    subscriptionEndsAt = GetActiveSubscriptionExpireTime();
    StoreClosestExpireTime();
    storeView.RefreshStore();
}

void StoreController::AddProduct(const std::shared_ptr<Product>& product)
{
    const Section section = SectionOfCategory(product->category);
    // Chests of other leagues are dropped before their payload is read, so they can't supply the
    // section's heading either.
    if (section == Section::CHESTS && StoreProductView(*product).league != LocalPlayer::Stat().league)
        return;
    const auto offer = std::make_shared<StoreProduct>(product);
    offer->sectionType = section;
    SetBuyAction(*offer, section == Section::CHESTS ? &StoreController::BuyChest : &StoreController::BuyStoreProduct);
    productsBySection[section].push_back(offer);

    // The first heading found is kept, and later payloads of the section aren't parsed.
    if (displayInfoBySection.contains(section))
        return;
    const auto payload = Tzor::Client::Gamedata::ReadPayload<SectionInfoWrapper>(product->payload, product->id);
    if (payload && payload->display)
        SetDisplayInfo(section, *payload->display, product->expiresAt);
}

void StoreController::AddCardShop(const Tzor::Client::Model::PrismShop& shop)
{
    // Set even if the shop has no items, so the shop's end still counts towards the closest
    // expiry.
    SetDisplayInfo(Section::CARDS, {}, static_cast<double>(shop.expiresAt));
    for (const PrismShopItem& item : shop.products) {
        const auto offer = std::make_shared<StoreProduct>(item);
        offer->sectionType = Section::CARDS;
        // The items have no end of their own here; each one ends with the shop.
        offer->expiresAt = static_cast<double>(shop.expiresAt);
        SetBuyAction(*offer, &StoreController::BuyCardShopItem);
        productsBySection[Section::CARDS].push_back(offer);
    }
}

void StoreController::SetBuyAction(StoreProduct& product, BuyMethod method)
{
    // Offers are shared and may outlive the controller. A tap on such an offer then does nothing.
    product.buyAction = [self = Engine::Handle(this), method](const StoreProductPtr& tapped, glm::vec3 position) {
        if (self)
            (self.Get()->*method)(tapped, position);
    };
}

// Ignores an `expiresAt` that has already passed: it would make the store fetch again and again.
void StoreController::SetDisplayInfo(Section section, SectionInfo info, double expiresAt)
{
    info.expireTimestamp = expiresAt > ClientManager::Instance().GetUTCTime() ? expiresAt : 0;
    displayInfoBySection[section] = std::move(info);
}

double StoreController::GetClosestExpireTime()
{
    const std::string key = ClosestExpiryKey();
    const double stored = key.empty() ? 0 : Engine::Preferences::Instance().GetFloat(key);
    // Turns the 0 that stands for "no end" into infinity. Left at 0, it would lie before the
    // current time and ShouldUpdateStore would ask for a fetch at each call.
    return stored > 0 ? stored : std::numeric_limits<double>::infinity();
}

void StoreController::StoreClosestExpireTime() const
{
    double closest = 0;
    // Entries of 0 have no end and are skipped: of 0, 5000 and 3000 the result is 3000. If no
    // section ends, 0 is saved and replaces an older time.
    for (const auto& [section, info] : displayInfoBySection)
        if (info.expireTimestamp > 0 && (closest == 0 || info.expireTimestamp < closest))
            closest = info.expireTimestamp;
    // A float is up to 64 seconds off. If it were late, an offer that has ended would stay on the page.
    auto stored = static_cast<float>(closest);
    // Near 1.7 billion, floats are 128 apart. 1700000100 is rounded up to 1700000128, which is
    // late, so the next lower float is taken: 1700000000, 100 seconds early.
    if (stored > closest)
        stored = std::nextafter(stored, 0.f);
    if (const std::string key = ClosestExpiryKey(); !key.empty())
        Engine::Preferences::Instance().SetFloat(key, stored);
}

const StoreController::SectionInfo* StoreController::GetDisplayInfoSection(Section section) const
{
    return Json::FindValue(displayInfoBySection, section);
}

const StoreController::ProductList* StoreController::GetProductsForSection(Section section) const
{
    return Json::FindValue(productsBySection, section);
}

StoreProductPtr StoreController::GetActiveSubscription() const
{
    // NONE is searched as well, because a subscription whose category isn't in the table lands
    // there. It isn't shown, but it still counts as running.
    for (const Section section : {Section::SUBSCRIPTIONS, Section::NONE})
        if (const ProductList* offers = GetProductsForSection(section))
            for (const StoreProductPtr& offer : *offers)
                if (offer->product && IsSubscriptionActive(*offer->product))
                    return offer;
    return nullptr;
}

int StoreController::GetSubscriptionDaysRemaining() const
{
    const StoreProductPtr active = GetActiveSubscription();
    return active ? SubscriptionDaysRemaining(*active->product) : 0;
}

int StoreController::GetActiveSubscriptionExpireTime() const
{
    const StoreProductPtr active = GetActiveSubscription();
    return active ? active->product->subscriptionExpiresAt : -1;
}

int StoreController::GetActiveSubscriptionNextClaimTime() const
{
    const StoreProductPtr active = GetActiveSubscription();
    return active ? active->product->subscriptionNextClaimAt : -1;
}

} // namespace Krel::UI

/*
 * Builds the list of cards once, in Init, and sends the request for the card that the player
 * picks. Init decides whether epic cards take part, and that one answer shapes the list, the
 * banner's text and the timer. Timer tokens in the inventory tell when the next request is
 * possible. A successful request calls the listener given to Init and closes the popup.
 */
#include "ui/guild/chat/GuildRequestCardController.h"

#include "data/gamedata/CardLevels.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/Leagues.h"
#include "data/player/CardManager.h"
#include "data/player/InventoryManager.h"
#include "data/player/PlayerRecords.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/text/Text.h"
#include "net/services/GuildService.h"
#include "ui/cards/CardRules.h"
#include "ui/cards/popups/CardPopups.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/guild/GuildHelpers.h"

namespace Krel::UI {

using Tzor::Client::Gamedata::ConstantWrapper;
using namespace Guilds;
using Tzor::Trevane::Localize;
using ::UI::RichTextExtension;

namespace {

const Engine::ComponentClasses<GuildRequestCardController> requestCardClasses;

constexpr int EPIC_RARITY = static_cast<int>(GameplayCommon::RarityTypes::EPIC);

int EpicTimeEnd()
{
    return ConstantWrapper().GetEpicDonationTimeEnd();
}

// Both ends are exclusive: with a window from 100 to 200, the times 101 and 199 count, but 100 and
// 200 don't.
bool IsEpicTime()
{
    const double now = LocalPlayer::ServerTime();
    return ConstantWrapper().GetEpicDonationTimeStart() < now && now < EpicTimeEnd();
}

// A card without a model gets the highest int, so GetRequestableCards drops it at its first test,
// before a level is looked up for that rarity.
int RarityOfOwned(const UserCardPtr& card)
{
    const CardModelPtr model = CardRules::Find(card->id);
    return model ? model->rarity : std::numeric_limits<int>::max();
}

} // namespace

// A missing inventory or token gives 0, which is long past on the server's clock, so the player
// doesn't have to wait.
double NextCardRequestTime(bool isEpic)
{
    const auto& inventory = InventoryManager::Instance().Held();
    if (!inventory)
        return 0;
    const ConstantWrapper constants;
    const auto* token = Model::GetToken(*inventory, isEpic ? constants.GetEpicCardDonationTimerTokenId()
                                                           : constants.GetCardDonationTimerTokenId());
    return token ? token->expiresAt : 0;
}

UserCards GuildRequestCardController::GetRequestableCards(bool withEpic)
{
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    const bool mustWaitForEpic = NextCardRequestTime(true) > LocalPlayer::ServerTime();
    UserCards offered;
    for (const UserCardPtr& card : CardManager::Instance().GetCardCollection()) {
        const int rarity = RarityOfOwned(card);
        if (rarity > (withEpic ? EPIC_RARITY : EPIC_RARITY - 1) || card->level >= CardRules::MaxLevel(rarity) ||
            Tzor::Client::Gamedata::IsMaxStack(*gamedata, card->level, card->accumulated, rarity))
            continue;
        // The list gets a copy, so that the flag set next doesn't end up on the collection's own
        // card. Epic cards stay in the list while their timer runs, but carry that flag.
        offered.push_back(std::make_shared<UserCard>(*card));
        offered.back()->shouldShowInActive = rarity == EPIC_RARITY && mustWaitForEpic;
    }
    // The sort is stable, so cards of the same rarity keep the collection's order.
    std::ranges::stable_sort(offered, std::ranges::greater(), RarityOfOwned);
    return offered;
}

void GuildRequestCardController::Init(Engine::Listener<> requested)
{
    onRequestCard = std::move(requested);
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    const auto* league = gamedata ? Tzor::Client::Gamedata::GetPlayerLeague(*gamedata) : nullptr;
    const std::vector<int> amounts = league ? league->guildRequestAmounts : std::vector<int>();
    // The size is tested before the index is used, as a league's list may be too short to reach
    // epic cards. They need both an amount above 0 and the right time.
    const bool isEpic = std::ssize(amounts) > EPIC_RARITY && amounts[EPIC_RARITY] > 0 && IsEpicTime();

    std::vector<CellConfig> cells;
    CellConfig::AddRows(cells, GetRequestableCards(isEpic));
    SafeSetActive(nothingToAskFor, cells.empty());
    menu.Attach(cardScrollView.Get(), this, CardMenuHost::Kind::REQUEST);
    rows.Attach<LoadoutCardRowController>(
        cardScrollView, CellConfig::ROW,
        [this](LoadoutCardRowController& row, const CellConfig& config, int) { row.Init(config, this); });
    rows.SetItems(std::move(cells));
    if (league)
        ShowBanner(league->number, amounts, isEpic);
}

void GuildRequestCardController::ShowBanner(int league, const std::vector<int>& amounts, bool isEpic)
{
    // Rarities past the end of the list show 0: with amounts {40, 4}, amount(1) is "4" and
    // amount(2) is "0".
    const auto amount = [&](size_t rarity) { return std::to_string(rarity < amounts.size() ? amounts[rarity] : 0); };
    RichTextExtension::Text(leagueText, Localize("ID_REQUEST_CAPACITY_IN_LEAGUE", {std::to_string(league)}));
    RichTextExtension::Text(requestText, Localize(isEpic ? "ID_REQUEST_RARITY_AMOUNT_EPIC" : "ID_REQUEST_RARITY_AMOUNT",
                                                  {amount(0), amount(1), amount(2)}));
    SafeSetActive(epicRequestNode, isEpic);
    // The list isn't rebuilt when the epic time ends, so the popup closes then rather than go on
    // offering epic cards.
    if (isEpic && epicTimer)
        epicTimer.Get()->Init(EpicTimeEnd(), [this] { Close(); });
}

void GuildRequestCardController::OnClickInfo(UserCardPtr card)
{
    menu.Release();
    CardPopups::ShowInfo(card);
}

void GuildRequestCardController::OnClickRequest(UserCardPtr card)
{
    Service().AskDonation(card->id, request.Expect([this](const auto&) {
        // The listener is called first, while this popup is still open.
        onRequestCard.Call();
        Close();
    }));
}

} // namespace Krel::UI

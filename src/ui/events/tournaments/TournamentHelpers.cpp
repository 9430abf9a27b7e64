/*
 * Looks up tournament data and turns it into the texts, icons, prizes and deck displays that
 * several tournament screens need. The functions keep no state of their own: they read the current
 * game data, the TournamentManager or the tournament passed in, and write to the labels and views
 * they are given. BeginTournamentClaim differs in that it returns a callback, which brings the
 * server's reply into the form that a reward claim expects.
 */
#include "ui/events/tournaments/TournamentHelpers.h"

#include "data/gamedata/TableLookup.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/Constants.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/text/CurrencySymbol.h"
#include "foundation/text/Text.h"
#include "model/gamedata/GamedataWrapper.h"
#include "ui/battle/BattleTypeIcon.h"
#include "ui/cards/decks/PlayerDeckDisplayController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/store/chests/ChestViews.h"
#include "ui/store/rewards/RewardClaim.h"

namespace Krel::UI {

using namespace Tzor::Client;
using Tzor::Trevane::Localize;
using ::UI::RichTextExtension;

TournamentDataPtr FindTournamentData(std::string_view id)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    const TournamentData* row = gamedata ? Gamedata::FindByPK(gamedata->tournamentData, id) : nullptr;
    // The pointer refers to the row but shares ownership of the whole game data. A screen can thus
    // keep the row even if other game data becomes current meanwhile.
    return row ? TournamentDataPtr(gamedata, row) : nullptr;
}

std::string AtWinsText(int wins)
{
    return Localize("ID_TOURNAMENT_CONFIRMATION_AT_WINS", {std::to_string(wins)});
}

void ShowTournamentIcons(const TournamentData& tournament, const Engine::Handle<Engine::Image>& icon,
                         const Engine::Handle<Engine::Image>& background)
{
    ShowBattleTypeIcon(&tournament, false, icon, background);
}

void ShowTournamentPrize(const TournamentData& tournament, int wins, const Engine::Handle<Engine::Label>& currency,
                         const Engine::Handle<Engine::Label>& cards)
{
    const auto chest = TournamentManager::GetPrizeChestData(tournament, wins);
    if (!chest)
        return;
    RichTextExtension::Text(currency, CurrencySymbol(Consumables::Types::SOFT_CURRENCY) + chest->softCurrency);
    RichTextExtension::Text(cards, Constants::INLINE_ICON_CARDS + std::to_string(chest->totalCards));
}

int GetDraftSize()
{
    return Gamedata::ConstantWrapper().GetDraftCardsCount();
}

int CountDrafted(const Tournament& tournament)
{
    // A tournament without a loadout counts as 0 drafted cards. The cast lets callers compare with
    // GetDraftSize and subtract without unsigned wraparound.
    return tournament.loadout ? static_cast<int>(tournament.loadout->size()) : 0;
}

void ShowDraftedDeck(PlayerDeckDisplayController& deck, const Tournament& tournament)
{
    // The count comes first, as it rules out a missing or empty loadout, on which back() would be
    // invalid. The last entry is taken as the newest card.
    if (CountDrafted(tournament) > 0 && tournament.loadout->back())
        deck.InitDraftCard(*tournament.loadout->back(), *tournament.loadout, GetDraftSize());
    else
        deck.InitForDraft(GetDraftSize());
}

Answer<TournamentManager::Reward> BeginTournamentClaim(const RewardClaim& claim)
{
    // The claim begins here, before the server is asked, and not when the reply comes. The lambda
    // keeps the resulting answer until then.
    return [answer = claim.Begin()](const Error& error, const TournamentManager::Reward& reward) {
        // Both the reward's drops and the list inside them must exist. A server error is passed on
        // as it is; a reply that merely lacks drops becomes a silent error with a general message.
        if (!error && reward.drops && reward.drops->drops)
            answer({}, *reward.drops);
        else
            answer(error ? *error : ResponseError{.message = "ID_ERROR_PROCESSING_REQUEST", .silent = true}, {});
    };
}

} // namespace Krel::UI

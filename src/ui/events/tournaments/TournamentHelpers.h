#pragma once
// Functions that the screens of tournaments share. Labels and images that a template lacks are skipped.

#include "canvas/Image.h"
#include "canvas/text/Label.h"
#include "data/events/TournamentManager.h"

namespace Krel::UI {

class PlayerDeckDisplayController;
struct RewardClaim;

using Tzor::Client::Gamedata::TournamentData;
using Tzor::Client::Model::Tournament;
using Tzor::Client::Model::TournamentConfig;
using TournamentDataPtr = std::shared_ptr<const TournamentData>;

struct TournamentJoinConfig
{
    std::string tournamentId; // the id of a TournamentConfig
    bool useFreeTokens = false;
};
using TournamentJoinCallback = std::function<void(const TournamentJoinConfig&)>;

TournamentDataPtr FindTournamentData(std::string_view id); // null if the game data has no such row

std::string AtWinsText(int wins);

void ShowTournamentIcons(const TournamentData& tournament, const Engine::Handle<Engine::Image>& icon,
                         const Engine::Handle<Engine::Image>& background);

// Shows the gold and the cards in the chest for this number of wins. If there is no such chest, the labels stay as they
// are.
void ShowTournamentPrize(const TournamentData& tournament, int wins, const Engine::Handle<Engine::Label>& currency,
                         const Engine::Handle<Engine::Label>& cards);

int GetDraftSize(); // the number of picks, including the tower and the ability
int CountDrafted(const Tournament& tournament);
// Shows a cell for each pick, which stays empty until the card is picked. The newest card comes in with an animation.
void ShowDraftedDeck(PlayerDeckDisplayController& deck, const Tournament& tournament);

// Begins the claim, and returns the callback for the TournamentManager function that asks the server. A reply without a
// list of drops counts as a failure.
Tzor::Client::Answer<TournamentManager::Reward> BeginTournamentClaim(const RewardClaim& claim);

} // namespace Krel::UI

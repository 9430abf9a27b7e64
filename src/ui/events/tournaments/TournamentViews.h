#pragma once
// What the screens of tournaments have in common. Labels and images that a template lacks are skipped.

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
    std::string tournamentId; // a TournamentConfig::id
    bool useFreeTokens = false;
};
using TournamentJoinCallback = std::function<void(const TournamentJoinConfig&)>;

TournamentDataPtr FindTournamentData(std::string_view id); // null if the game data has no such row

std::string AtWinsText(int wins);

void ShowTournamentIcons(const TournamentData& tournament, const Engine::Handle<Engine::Image>& icon,
                         const Engine::Handle<Engine::Image>& background);

// The gold and the cards of the chest for so many wins. The labels stay as they are if there is no such chest.
void ShowTournamentPrize(const TournamentData& tournament, int wins, const Engine::Handle<Engine::Label>& currency,
                         const Engine::Handle<Engine::Label>& cards);

int GetDraftSize(); // the tower and the ability included
int CountDrafted(const Tournament& tournament);
// A place for each pick, empty until it is made. The newest card comes in with a flourish.
void ShowDraftedDeck(PlayerDeckDisplayController& deck, const Tournament& tournament);

// Begins the claim, and gives the answer for TournamentManager. A reply without a list of drops counts as a failure.
Tzor::Client::Answer<TournamentManager::Reward> BeginTournamentClaim(const RewardClaim& claim);

} // namespace Krel::UI

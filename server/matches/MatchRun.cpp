/*
 * Steps a simulated match forward, feeding it the stored plays whose tick has come. Each goes in
 * as a copy with a callback, through which the simulation reports that it was paid; the callback
 * then moves the card to the back of its player's list. IsInHand reads that order, so its answer
 * holds for the ticks run so far.
 */
#include "server/matches/MatchRun.h"

#include "data/simulation/MatchSetUp.h"

namespace Tzor::Server {

using Simulation::AICardLoadout;
using Simulation::AISystem;

namespace {

using Play = Simulation::UseCardAISystemCommand;

std::vector<std::string> Deal(const AICardLoadout& dealt)
{
    std::vector<std::string> cards;
    for (const auto& card : dealt.tray)
        cards.push_back(card.value_or(""));
    cards.push_back(dealt.nextCard);
    std::ranges::copy_if(dealt.deck, std::back_inserter(cards), [](const auto& card) { return !card.empty(); });
    return cards;
}

} // namespace

MatchRun::MatchRun(std::unique_ptr<AISystem> match)
    : simulation(std::move(match)), hands{Deal(simulation->Loadout(0)), Deal(simulation->Loadout(1))}
{
}

bool MatchRun::RunTick(const Match& match)
{
    std::set<std::pair<int, std::string>> added; // by slot and card, since a hand holds each card once
    for (const auto& known : match.plays) {
        // The insertion comes last, so a play refused by an earlier test doesn't block another one
        // of the same card.
        if (known->tick != simulation->TotalTicks() ||
            (match.HasBot() && (known->slot == BOT_SLOT || !IsInHand(*known))) ||
            !added.emplace(known->slot, known->cardId).second)
            continue;
        const auto play = std::make_shared<Play>(*known);
        play->lastActionID.clear(); // only clients need it, to notice missing plays
        // The play owns this callback, so a shared pointer to it in here would keep it alive for
        // ever.
        play->successCallback = [this, sent = std::weak_ptr(play)](bool isPaid) {
            if (!isPaid)
                return;
            const auto played = sent.lock();
            paid.push_back(played);
            auto& cards = hands[played->slot];
            // From a b c d e f, paying b gives a c d e f b, which brings e into the first four.
            if (const auto card = std::ranges::find(cards, played->cardId); card != cards.end())
                std::rotate(card, card + 1, cards.end());
        };
        simulation->AddAISystemCommand(play);
    }
    return Client::Gamedata::RunTick(*simulation);
}

bool MatchRun::IsInHand(const Play& play) const
{
    const auto* card = simulation->Loadout(play.slot).Find(play.cardId);
    if (!card)
        return false;
    const auto& cards = hands[play.slot];
    if (card->model->cardType != GameplayCommon::CardTypes::SPECIAL)
        return std::ranges::find(cards, play.cardId) - cards.begin() < AICardLoadout::MAX_TRAY_COUNT;
    // With ticks of 100 ms, a cooldown of 30000 takes 300 ticks: if 280 are charged at tick 500, a
    // play for tick 520 passes and one for 519 doesn't.
    const int charged = simulation->CurrentState().players[play.slot].specialCooldown;
    return charged + play.spawnTick - simulation->TotalTicks() >=
           card->model->cooldown / AISystem::MILISECONDS_PER_TICK;
}

} // namespace Tzor::Server

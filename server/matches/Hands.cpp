#include "server/matches/Hands.h"

#include "server/matches/MatchSimulation.h"
#include "server/matches/Matches.h"
#include "simulation/AISystem.h"

#include <algorithm>

namespace Tzor::Server {

using Simulation::AICardData;
using Simulation::AISystem;

namespace {

using Play = Simulation::UseCardAISystemCommand;
using Cards = std::vector<AICardData>;

enum class Paid
{
    NO,
    PERHAPS,
    YES,
};

// The mana of one side, as the match gives and takes it. Some buildings bring more of it, but how long they stand only
// the whole battle could tell. So this knows the least and the most that the side can have.
class Purse
{
public:
    Purse(const Simulation::IGameDataProvider& rules, bool escalates, const Cards& rivalCards)
        : rivalCards(rivalCards), limit(rules.GetMaxMana()), interval(rules.GetManaInterval()),
          laterInterval(rules.GetEscalationMultiplier()),
          escalation(escalates ? AISystem::SecondsToTicks(rules.GetRegularTimer() - rules.GetEscalationTimer())
                               : INT32_MAX),
          least(std::min(rules.GetInitialManaForPlayer() + 1, limit)), // the first tick brings a point
          most(least)
    {
    }

    // Ticks may not go back.
    Paid Pay(int tick, const AICardData& card)
    {
        const int cost = card.model->cost;
        if (tick > escalation) {
            GainUntil(std::max(now, escalation));
            interval = laterInterval;
        }
        GainUntil(tick);
        if (most < cost)
            return Paid::NO;
        AddSources(card);
        if (std::ranges::any_of(card.agentDatas, [](const auto& unit) { return unit->levelCommon > 0; }))
            for (const AICardData& mirrored : rivalCards) // one of them, at that level
                AddSources(mirrored);
        if (least < cost) {
            most = std::max(most - cost, cost - 1);
            return Paid::PERHAPS;
        }
        least -= cost;
        most -= cost;
        return Paid::YES;
    }

private:
    struct Source
    {
        int since = 0;
        int interval = 0;
    };

    void AddSources(const AICardData& card)
    {
        for (const auto& unit : card.agentDatas)
            if (unit->energyGenerationTime > 0)
                sources.push_back({now, std::max(unit->energyGenerationTime / AISystem::MILISECONDS_PER_TICK, 1)});
    }

    void GainUntil(int tick)
    {
        const int gained = tick / interval - now / interval;
        least = std::min(least + gained, limit);
        most += gained;
        for (const Source& source : sources)
            most += (tick - source.since) / source.interval - (now - source.since) / source.interval;
        most = std::min(most, limit + static_cast<int>(sources.size())); // a source may be a point behind
        now = tick;
    }

    const Cards& rivalCards;
    const int limit;
    int interval; // ticks for a point
    const int laterInterval;
    const int escalation; // the tick after which mana flows faster
    int least;
    int most;
    int now = 0;
    std::vector<Source> sources;
};

// The cards of a deck that aren't in hand: at first those that weren't dealt, then those that were played last.
class Waiting
{
public:
    explicit Waiting(const Simulation::AICardLoadout& dealt) : cards{{dealt.nextCard}}
    {
        for (const std::string& card : dealt.deck)
            if (!card.empty())
                cards.push_back({card});
    }

    bool Has(std::string_view id) const
    {
        return std::ranges::any_of(cards, [&](const Card& card) { return card.isCertain && card.id == id; });
    }

    // The card that has waited longest comes into the hand.
    void Add(std::string_view id, bool isCertain)
    {
        cards.erase(cards.begin());
        cards.push_back({std::string(id), isCertain});
    }

private:
    struct Card
    {
        std::string id;
        bool isCertain = true; // else it may have stayed in hand, for lack of mana
    };
    std::vector<Card> cards;
};

// The side's plays in the order in which they run, with this one among them.
std::vector<const Play*> InOrder(const Match& match, int slot, const Play& added)
{
    std::vector<const Play*> plays;
    for (const auto& play : match.plays)
        if (play->slot == slot)
            plays.push_back(play.get());
    plays.push_back(&added);
    std::ranges::stable_sort(plays, {}, &Play::tick);
    return plays;
}

} // namespace

bool IsInHand(const ContentNetwork& content, const Match& match, const MatchSide& side, const Play& play)
{
    const auto start = SetUp(content, match);
    if (!start->SetUpError().empty())
        return false;
    const Simulation::AICardLoadout& dealt = start->Loadout(side.info.slot);
    Waiting waiting(dealt);
    Purse purse(start->GameDataProvider(), match.mode != Client::Gamedata::DataBattleMode::FTE,
                start->Loadout(1 - side.info.slot).Cards());

    Play added = play;
    added.spawnTick = Matches::SpawnTickOf(match, play);
    added.tick = added.spawnTick + added.spawnDelay;
    bool follows = false;
    for (const Play* each : InOrder(match, side.info.slot, added)) {
        follows |= each == &added;
        const AICardData* card = dealt.Find(each->cardId);
        if (!card)
            return false;
        const bool isAbility = card->model->cardType == GameplayCommon::CardTypes::SPECIAL;
        if (follows && (isAbility ? each->spawnTick < start->EarliestSpecialTick(*card) : waiting.Has(each->cardId)))
            return false;
        const Paid paid = purse.Pay(each->tick, *card);
        if (!isAbility && paid != Paid::NO)
            waiting.Add(each->cardId, paid == Paid::YES);
    }
    return true;
}

} // namespace Tzor::Server

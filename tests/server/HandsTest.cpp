// The server's idea of a hand, against honest players who play whole matches as the HUD lets them.

#include "support/Folders.h"

#include "engine/time/Clock.h"
#include "server/matches/Hands.h"
#include "server/matches/MatchSimulation.h"
#include "simulation/AISystem.h"
#include "simulation/match/AIWorld.h"

#include <gtest/gtest.h>

#include <map>
#include <random>

using namespace Tzor;
using namespace Simulation;
using GameplayCommon::CardTypes;

namespace {

constexpr int SPAWN_DELAY = 30; // ticks
constexpr int FULL_MANA = 10;

// Two players with any cards of the game. Some play all the time, others save up and then drop cards in haste.
class HonestMatch : IAIEventListener
{
public:
    // The number seeds the draws and picks the habits, so a failing match can be played again by
    // its number. Match 6, for example, is impatient (6 % 2 = 0) and brings no extra mana (6 % 4 =
    // 2).
    HonestMatch(const Server::ContentNetwork& content, int number)
        : content(content), random(number), isPatient(number % 2), bringsMana(number % 4 < 2)
    {
        match.id = "match" + std::to_string(number);
        match.mode = Client::Gamedata::DataBattleMode::REGULAR;
        match.sides[Server::BOT_SLOT].account = "not a bot";
        // Every fifth match uses short decks, drawn separately for each side. Decks have to be
        // complete before SetUp builds the battle from the match.
        for (int slot : {0, 1})
            DrawDeck(match.sides[slot].info, slot, number % 5 == 0 ? Draw(4, 7) : 8);
        battle = SetUp(content, match);
        battle->Events().RegisterForAllEvents(*this);
    }

    void Play()
    {
        for (; battle->ShouldTick() && !testing::Test::HasFailure(); battle->Tick())
            for (const Server::MatchSide& side : match.sides) {
                if (Draw(1, 100) == 1 && !bringsMana) // with it, the server can't always be certain
                    TryOtherCards(side);
                // Full mana starts the haste, and each later tick ends it with a chance of 1 in
                // 60. At 1 in 5 per tick, that makes about 12 attempts in a row, which brings
                // drops close together and ahead of their mana.
                bool& hastes = isHasty[side.info.slot];
                hastes = battle->GetEnergy(side.info.slot) == FULL_MANA || (hastes && Draw(1, 60) > 1);
                if (Draw(1, hastes ? 5 : isPatient ? 1000 : 20) == 1)
                    DropCard(side);
            }
    }

    int paid = 0;
    int unpaid = 0; // dropped in time, but the mana wasn't there in their tick
    int refused = 0;

private:
    int Draw(int least, int most) { return std::uniform_int_distribution(least, most)(random); }

    void DrawDeck(Client::Model::KrelPlayerInfo& info, int slot, size_t size)
    {
        info.slot = slot;
        auto cards = content.Gamedata().cards.items;
        // Shuffles a copy of all cards, then fills the places from the front: one ability and
        // `size` others. Towers and spawned cards are passed over.
        std::ranges::shuffle(cards, random);
        for (const auto& card : cards) {
            const bool isAbility = card.cardType == CardTypes::SPECIAL;
            auto& place = isAbility ? info.specials : info.cards;
            if (card.cardType != CardTypes::TOWER && card.cardType != CardTypes::SPANWED &&
                (bringsMana || card.id != "card_sap_well") && place.size() < (isAbility ? 1 : size))
                place.push_back(std::make_shared<Client::Model::UserCard>(Client::Model::UserCard{card.id, 1}));
        }
    }

    // The action id is one more than the number of plays stored, so build a play before storing
    // it. An attempt that isn't stored leaves its id to the next one.
    std::shared_ptr<UseCardAISystemCommand> MakePlay(int slot, const AICardData& card, int wait)
    {
        const auto play = battle->NewUseCardCommand(slot, 1, card.model->id, battle->TotalTicks() + wait, SPAWN_DELAY,
                                                    Draw(0, AIWorld::SIM_WIDTH), AIWorld::SIM_TOWER_TEAM0_Y);
        play->actionID = std::to_string(match.plays.size() + 1);
        return play;
    }

    void DropCard(const Server::MatchSide& side)
    {
        const int slot = side.info.slot;
        const AISystemState state = battle->CurrentState();
        const AISystemPlayer& player = state.players[slot];
        std::map<std::string, int>& onTheirWay = dropped[slot];
        const AICardData* card = player.cardLoadout.GetCardFromTray(Draw(0, 3));
        const AICardData* ability = player.cardLoadout.Special();
        // An ability that is ready goes before the drawn card, once per side and match. Its
        // cooldown is in milliseconds and the player's in ticks, hence the division.
        if (!hasUsedAbility[slot] &&
            player.specialCooldown >= ability->model->cooldown / AISystem::MILISECONDS_PER_TICK)
            card = ability;
        if (!card || onTheirWay.contains(card->model->id))
            return;
        // Cards on their way aren't paid yet, so their costs count too. Cost 4 with 3 mana and a
        // card of 2 under way: 4 - 3 + 2 = 3 missing.
        int missing = card->model->cost - player.energy;
        for (const auto& [id, cost] : onTheirWay)
            missing += cost;
        const int interval = state.manaGenerationInterval;
        // Mana comes at multiples of the interval. With 60 ticks, 3 missing at tick 130 give 3 *
        // 60 - 10 = 170, which is tick 300. Only a wait of up to half an interval is accepted, so
        // at most one mana may be missing.
        const int wait = missing > 0 ? missing * interval - battle->TotalTicks() % interval : 0;
        if (wait > interval / 2)
            return;

        hasUsedAbility[slot] |= card == ability;
        const auto play = MakePlay(slot, *card, wait);
        EXPECT_TRUE(IsInHand(content, match, side, *play)) << match.id << ": " << play->cardId << " " << play->tick;
        // Stored after the check, since IsInHand judges a play by those before it. The copy is
        // made before the callback is set and so carries none.
        match.plays.push_back(std::make_shared<UseCardAISystemCommand>(*play));
        onTheirWay[play->cardId] = play->cost;
        // The callback runs in a later tick. It may refer to the map, which is a member, but needs
        // its own copy of the id. Erasing the entry lets the card be dropped again.
        play->successCallback = [this, &onTheirWay, id = play->cardId](bool tookPlace) {
            onTheirWay.erase(id);
            ++(tookPlace ? paid : unpaid);
        };
        battle->AddAISystemCommand(play);
    }

    // While a card is on its way, the one that takes its place counts as there.
    void TryOtherCards(const Server::MatchSide& side)
    {
        const int slot = side.info.slot;
        const AICardLoadout& hand = battle->Loadout(slot);
        const auto isInTray = [&](const std::optional<std::string>& card) {
            return std::ranges::find(hand.tray, card) != hand.tray.end();
        };
        // With a card under way or an empty place in the tray it isn't certain what the hand
        // holds, so a refusal could not be demanded.
        if (!dropped[slot].empty() || isInTray(std::nullopt))
            return;
        for (const AICardData& card : hand.Cards())
            if (card.model->cardType != CardTypes::SPECIAL && !isInTray(card.model->id)) {
                EXPECT_FALSE(IsInHand(content, match, side, *MakePlay(slot, card, 0))) << match.id << card.model->id;
                ++refused;
            }
    }

    // Moves both hands as clients move their own.
    void OnAIEvent(const AIEvent& event) override
    {
        // A used card leaves the tray, and its successor comes either at once, if the event says
        // so, or with a later CARD_LOAD. Without this the tray would keep offering cards already
        // played.
        if (const auto* use = std::get_if<const AIConfig_UseCard*>(&event.arg)) {
            battle->Loadout((*use)->team).UseCard((*use)->cardId);
            if ((*use)->loadCard)
                battle->Loadout((*use)->team).LoadCard();
        } else if (event.eventType == AIEventTypes::CARD_LOAD) {
            battle->Loadout(event.Number()).LoadCard();
        }
    }

    const Server::ContentNetwork& content;
    std::mt19937 random;
    const bool isPatient;
    const bool bringsMana; // also by other means than time
    Server::Match match;
    std::unique_ptr<AISystem> battle;
    std::array<std::map<std::string, int>, 2> dropped; // cards on their way, with their costs
    std::array<bool, 2> isHasty{};
    std::array<bool, 2> hasUsedAbility{};
};

} // namespace

TEST(HandsTest, HoldWhatHonestPlayersPlayAndNothingElse)
{
    const Engine::ManualClock clock;
    Server::ContentNetwork content;
    content.Publish(Client::Gamedata::LoadContent(SourcePath("content")), "");
    int paid = 0, unpaid = 0, refused = 0;
    // Twenty matches pair each of the four habits with each remainder of 5, so every habit also
    // meets short decks once.
    for (int number = 0; number < 20 && !HasFailure(); ++number) {
        HonestMatch match(content, number);
        match.Play();
        paid += match.paid;
        unpaid += match.unpaid;
        refused += match.refused;
    }
    // The checks sit inside the matches and would pass if nobody played, so these totals show that
    // plays, unpaid drops and refusals really occurred.
    EXPECT_GT(paid, 500);
    EXPECT_GT(unpaid, 0);
    EXPECT_GT(refused, 500);
}

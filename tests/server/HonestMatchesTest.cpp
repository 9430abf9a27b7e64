// Whole matches of honest players with any cards of the game, over connections that delay and lose answers. The server
// must take every play, and find the same end as both clients.

#include "MatchesTest.h"

#include "data/gamedata/TableLookup.h"
#include "simulation/AISystem.h"
#include "simulation/match/AIWorld.h"

#include <map>
#include <random>

using namespace Simulation;
using GameplayCommon::CardTypes;

namespace {

constexpr int TICKS_PER_SECOND = 30;
constexpr int SPAWN_DELAY = 30;                     // ticks
constexpr int MATCHES = 10;                         // of each kind
constexpr int LONGEST_DELAY = 8 * TICKS_PER_SECOND; // until a device learns of a play whose answer was lost

const std::shared_ptr<const Client::Gamedata::GamedataWrapper>& GameData()
{
    static const auto gamedata =
        Client::Gamedata::LoadGamedata(Client::Gamedata::LoadContent(SourcePath("content")).gamedata);
    return gamedata;
}

// Actions that run at a given time, in seconds since the match began.
class Agenda
{
public:
    void At(double time, std::function<void()> action) { actions.emplace(time, std::move(action)); }
    void RunUntil(double time)
    {
        while (!actions.empty() && actions.begin()->first <= time)
            actions.extract(actions.begin()).mapped()();
    }

private:
    std::multimap<double, std::function<void()>> actions;
};

// A device in a match: its own battle, its hand, and its connection.
class Device : IAIEventListener
{
public:
    Device(PlainClient& client, const KrelMatchFoundResponse& match, int wins, Agenda& agenda, std::mt19937& random)
        : client(client), match(match), slot(match.pc.slot), agenda(agenda), random(random)
    {
        KrelData start{.gameType = match.isAsync ? GameTypes::PVE : GameTypes::PVP,
                       .battleMode = Json::Read<Client::Gamedata::DataBattleMode>(Json::Value(match.gameMode)),
                       .matchId = match.matchId,
                       .player = match.pc,
                       .opponent = match.opponent};
        battle = Client::Gamedata::CreateMatch(*GameData(), "", start, slot, wins);
        for (const auto& tower : FetchCommands().createTowerCommands)
            battle->AddAISystemCommand(tower);
        battle->Events().RegisterForAllEvents(*this);
        oneWay = Draw(0, 4) ? Draw(5, 150) / 1000.0 : Draw(150, 800) / 1000.0;
        lead = Draw(-100, 100) / 100.0 * oneWay;
        isPatient = Draw(0, 1);
        if (match.isAsync && Draw(0, 1))
            LoseConnection(Draw(0, 200), Draw(5, 300));
    }

    // Runs the battle up to `now`, the seconds since the match began on the server.
    void Advance(double now)
    {
        while (!isAsking && battle->ShouldTick() && battle->TotalTicks() < (now + lead) * TICKS_PER_SECOND) {
            battle->Tick();
            battle->LateTick();
            if (battle->TotalTicks() == 1 || battle->TotalTicks() % 150 == 0)
                snapshots.emplace_back(battle->TotalTicks(), battle->CreateSnapshot());
        }
        time = now;
        chargedFor = IsCharged(battle->CurrentState().players[slot].specialCooldown) ? chargedFor + 1 : 0;
        if (isAsking || isOver)
            return;
        if (battle->MatchOver() || (isMissingPlays && now > nextQuestion)) {
            if (match.isAsync)
                isOver = true;
            else
                AskForPlays();
        } else if (Draw(1, isHasty ? 5 : isPatient ? 1000 : 20) == 1) {
            DropCard();
        } else if (Draw(1, 200) == 1) {
            Cheat();
        }
        isHasty = battle->GetAvailableEnergy(slot) == 10 || (isHasty && Draw(1, 60) > 1);
    }

    void Receive(const KrelMatchAction& action)
    {
        AddPlay(*action.command, action.actionId.value_or(""), action.lastActionId.value_or(""));
        GoBackToLatePlays();
    }

    bool IsOver() const { return isOver && reports.empty() && !isReporting && time >= onlineFrom; }

    Json::Value Report() const
    {
        const int own = battle->Score(slot), theirs = battle->Score(1 - slot);
        return MatchesTest::Report(match.matchId, own == theirs ? 2 : own > theirs, own, theirs,
                                   battle->CurrentState().matchEndedTick);
    }

    double Delay() { return oneWay * Draw(80, 150) / 100; } // seconds that a message takes one way

    std::function<void(const KrelMatchAction&)> onPassedOn; // brings an accepted play to the opponent
    int plays = 0;
    int rollbacks = 0;
    int cheats = 0;

private:
    int Draw(int least, int most) { return std::uniform_int_distribution(least, most)(random); }

    GetMatchCommandsResponse FetchCommands()
    {
        const auto known = client.Emit("/match/get-match-commands", {{"match_id", match.matchId}}).result;
        return Json::Read<GetMatchCommandsResponse>(known);
    }

    void DropCard()
    {
        const AISystemState state = battle->CurrentState();
        const AICardLoadout& hand = battle->Loadout(slot);
        const AICardData* card = hand.GetCardFromTray(Draw(0, 3));
        const AICardData* ability = hand.Special();
        // A tower's fall charges the ability, but a play that arrives late can undo the fall. So the device waits until
        // no such play can come any more.
        if (!hasUsedAbility && chargedFor > (match.isAsync ? 0 : LONGEST_DELAY))
            card = ability;
        if (!card || onTheirWay.contains(card->model->id))
            return;
        const int wait = battle->GetTicksUntilEnoughEnergy(slot, card->model->cost, false);
        if (wait > state.manaGenerationInterval / 2)
            return;

        hasUsedAbility |= card == ability;
        const bool canPayTwice = card != ability && battle->GetAvailableEnergy(slot) >= 2 * card->model->cost;
        const auto play = battle->NewUseCardCommand(slot, card->level, card->model->id, battle->TotalTicks() + wait,
                                                    SPAWN_DELAY, Draw(0, AIWorld::SIM_WIDTH), Draw(9000, 14000));
        ++plays;
        onTheirWay[play->cardId] = battle->RegisterSpendEnergy(slot, play->cost);
        if (match.isAsync) {
            play->actionID = std::to_string(plays);
            reports.push_back({.matchId = match.matchId, .command = std::make_shared<UseCardAISystemCommand>(*play)});
            AddPlay(*play, play->actionID, "");
            if (canPayTwice && Draw(0, 1)) { // cheats: plays the card again in the same tick, which must have no effect
                play->actionID = std::to_string(1000 + ++cheats);
                reports.push_back({.matchId = match.matchId, .command = play});
            }
            ReportNextPlay();
        } else {
            Send({.matchId = match.matchId, .command = play});
        }
    }

    // Whether this many ticks are enough to charge the ability.
    bool IsCharged(int ticks) const
    {
        const AICardData* ability = battle->Loadout(slot).Special();
        return ability && ticks >= ability->model->cooldown / AISystem::MILISECONDS_PER_TICK;
    }

    // Plays a card that isn't in the hand yet, or an ability that can't have charged. Between two players the server
    // must refuse the play. Against the bot it accepts the play, which must then have no effect.
    void Cheat()
    {
        constexpr int BY_TOWERS = 2 * 20 * TICKS_PER_SECOND; // each lost tower charges the ability by 20 s
        constexpr int LATENESS = 3 * TICKS_PER_SECOND;       // how far this battle can be behind the server's
        const bool isAbility = !match.isAsync && Draw(0, 1) && !IsCharged(battle->TotalTicks() + LATENESS + BY_TOWERS);
        const std::string card = isAbility ? battle->Loadout(slot).specialCard : CardAfterTheNext();
        if (card.empty())
            return;
        const auto play = battle->NewUseCardCommand(slot, 1, card, battle->TotalTicks(), SPAWN_DELAY, 9000, 12000);
        play->actionID = std::to_string(1000 + ++cheats);
        const KrelMatchAction action{.matchId = match.matchId, .command = play};
        if (match.isAsync) {
            reports.push_back(action);
            ReportNextPlay();
        } else {
            EXPECT_TRUE(client.Emit("/match/act", Json::Write(action)).error)
                << match.matchId << " " << card << " " << battle->TotalTicks();
        }
    }

    // The card that follows the next one. Assumes that every played card has been replaced in the hand, since on the
    // server this may have happened already.
    std::string CardAfterTheNext() const
    {
        const AICardLoadout& hand = battle->Loadout(slot);
        const size_t dropped = onTheirWay.size() + std::count(hand.tray.begin(), hand.tray.end(), std::nullopt);
        return dropped < 3 ? hand.deck[dropped] : "";
    }

    void AddPlay(const UseCardAISystemCommand& sent, const std::string& actionId, const std::string& lastActionId)
    {
        if (battle->IsDuplicateCommand(actionId))
            return;
        const auto play = std::make_shared<UseCardAISystemCommand>(sent);
        play->actionID = actionId;
        play->lastActionID = lastActionId;
        if (play->slot == slot) {
            if (const auto own = onTheirWay.find(play->cardId); own != onTheirWay.end())
                play->reserved = std::exchange(own->second, nullptr);
            play->successCallback = [this, id = play->cardId](bool) { onTheirWay.erase(id); };
        }
        if (play->tick < battle->TotalTicks())
            battle->AddAISystemDelayedCommand(play);
        else
            battle->AddAISystemCommand(play);
    }

    bool GoBackToLatePlays()
    {
        const auto tick = snapshots.empty() ? std::nullopt : battle->FirstTickWithoutItsPlays(snapshots[0].first + 1);
        if (!tick)
            return false;
        ++rollbacks;
        std::erase_if(snapshots, [&](const auto& snapshot) { return snapshot.first >= *tick; });
        battle->RestoreAISystemState(snapshots.back().second);
        return true;
    }

    // Plays arrive in the order in which they are sent. For some the answer is lost: the device then learns five
    // seconds later, from the server's list of plays, that its play was taken.
    void Send(const KrelMatchAction& action)
    {
        lastArrival = std::max(lastArrival, time + Delay());
        agenda.At(lastArrival, [this, action] {
            const auto reply = client.Emit("/match/act", Json::Write(action));
            const double answered = lastArrival + Delay() + (Draw(1, 50) == 1 ? 5 : 0);
            if (reply.error) {
                ADD_FAILURE() << match.matchId << " " << action.command->cardId << " " << action.command->tick;
                return;
            }
            const auto taken = Json::Read<KrelMatchAction>(reply.result);
            agenda.At(answered, [this, taken] { Receive(taken); });
            onPassedOn(taken);
        });
    }

    // The battle against the bot goes on without a connection, even to its end. The server may notice the loss late.
    void LoseConnection(double from, double seconds)
    {
        offlineFrom = from;
        onlineFrom = from + seconds;
        agenda.At(std::min(from + Draw(0, 45), onlineFrom), [this] { client.CloseSocket(); });
        agenda.At(onlineFrom, [this] { client.OpenSocket(); });
    }

    // Against the bot, plays run at once and are reported afterwards. If the answer is lost, a play is reported again.
    void ReportNextPlay()
    {
        if (isReporting || reports.empty())
            return;
        isReporting = true;
        const double sent = time + Delay() + (Draw(1, 30) == 1 ? 20 : 0);
        agenda.At(sent < offlineFrom ? sent : std::max(sent, onlineFrom), [this] {
            const bool isAnswered = Draw(1, 20) > 1;
            const auto reply = client.Emit("/match/act", Json::Write(reports.front()));
            EXPECT_FALSE(reply.error) << match.matchId << " " << reports.front().command->cardId;
            if (isAnswered)
                reports.erase(reports.begin());
            isReporting = false;
            ReportNextPlay();
        });
    }

    // Fetches the server's list of plays: before a match ends, and whenever a play refers to one that hasn't come.
    void AskForPlays()
    {
        isAsking = true;
        isMissingPlays = false;
        nextQuestion = time + 1;
        agenda.At(time + 2 * Delay(), [this] {
            isAsking = false;
            OnAIEvent({.eventType = AIEventTypes::RESET_LOADOUT});
            for (const auto& play : FetchCommands().useCardCommands)
                AddPlay(*play, play->actionID, play->lastActionID);
            isOver = !GoBackToLatePlays() && battle->MatchOver();
        });
    }

    // Updates the hand as the HUD does.
    void OnAIEvent(const AIEvent& event) override
    {
        AICardLoadout& hand = battle->Loadout(slot);
        if (event.eventType == AIEventTypes::MISSED_ACTION) {
            isMissingPlays = true;
        } else if (event.eventType == AIEventTypes::RESET_LOADOUT) {
            hand.Reset();
        } else if (const auto* use = std::get_if<const AIConfig_UseCard*>(&event.arg); use && (*use)->team == 0) {
            hand.UseCard((*use)->cardId);
            if ((*use)->loadCard)
                hand.LoadCard();
        } else if (event.eventType == AIEventTypes::CARD_LOAD && event.Number() == 0) {
            hand.LoadCard();
        }
    }

    PlainClient& client;
    const KrelMatchFoundResponse match;
    const int slot;
    Agenda& agenda;
    std::mt19937& random;
    std::unique_ptr<AISystem> battle;
    std::vector<std::pair<int, AISystem::AISystemSnapshot>> snapshots; // by tick
    std::map<std::string, EnergyReservation> onTheirWay;               // by card: plays that haven't run yet
    std::vector<KrelMatchAction> reports;
    double oneWay = 0; // seconds
    double lead = 0;   // seconds by which the device's battle is ahead of the server's time
    double time = 0;
    double offlineFrom = 0;
    double onlineFrom = 0;
    double lastArrival = 0;
    double nextQuestion = 0;
    int chargedFor = 0; // ticks since the ability was charged
    bool isPatient = false;
    bool isHasty = false;
    bool hasUsedAbility = false;
    bool isAsking = false;
    bool isMissingPlays = false;
    bool isReporting = false;
    bool isOver = false;
};

struct HonestMatches : MatchesTest
{
    int Draw(int least, int most) { return std::uniform_int_distribution(least, most)(random); }

    // Gives the player any cards of the game, and a deck of them. Some players own too few for a whole deck.
    Json::Value DrawDeck(PlainClient& client, bool bringsMana)
    {
        const size_t size = Draw(0, 4) ? 8 : Draw(4, 7);
        auto models = GameData()->cards.items;
        std::ranges::shuffle(models, random);
        std::stable_partition(models.begin(), models.end(), [&](const auto& card) {
            return bringsMana && (card.id == "card_sap_well" || card.id == "card_mirror_pool");
        });
        server.Edit(client.id, [&](Server::Account& account) {
            account.stat.Change().trophies = Draw(0, 4000);
            auto& owned = account.cards.Change().userCards;
            std::erase_if(owned, [](const auto& card) { return !card->id.starts_with("card_tower"); });
            UserDeck& deck = *account.deck.Change().userDecks[0];
            deck.cards.clear();
            deck.abilities.clear();
            for (const auto& card : models) {
                const bool isAbility = card.cardType == CardTypes::SPECIAL;
                auto& list = isAbility ? deck.abilities : deck.cards;
                if (card.cardType == CardTypes::TOWER || card.cardType == CardTypes::SPANWED ||
                    list.size() == (isAbility ? 1 : size))
                    continue;
                owned.push_back(std::make_shared<UserCard>(UserCard{card.id, Draw(1, 5)}));
                list.push_back(card.id);
            }
        });
        return DeckOf(client);
    }

    // Plays until all devices agree that the match is over.
    void Play(Agenda& agenda, const std::vector<Device*>& devices)
    {
        const double start = clock.RealTime();
        const auto isOver = [](const Device* device) { return device->IsOver(); };
        for (int step = 1; !std::ranges::all_of(devices, isOver) && step < 600 * TICKS_PER_SECOND; ++step) {
            clock.Advance(1.0 / TICKS_PER_SECOND);
            const double now = clock.RealTime() - start;
            agenda.RunUntil(now);
            for (Device* device : devices)
                device->Advance(now);
        }
    }

    void Report(PlainClient& client, const Device& device)
    {
        for (int attempt = 0; attempt < 10; ++attempt) {
            const auto reply = client.Emit("/match/complete", device.Report());
            if (!reply.error)
                return;
            clock.Advance(2);
        }
        ADD_FAILURE() << "no answer";
    }

    void Count(const Device& device)
    {
        plays += device.plays;
        rollbacks += device.rollbacks;
        cheats += device.cheats;
    }

    void CheckResults() const
    {
        const auto verdicts = server.Verdicts();
        EXPECT_EQ(verdicts.size(), MATCHES);
        for (const auto& verdict : verdicts)
            EXPECT_TRUE(verdict.agreed) << verdict.matchId;
        EXPECT_GT(cheats, 50);
    }

    void PlayBetweenTwo(PlainClient& first, PlainClient& second, int number)
    {
        for (PlainClient* client : {&first, &second})
            EXPECT_FALSE(client->Emit("/match/request", DrawDeck(*client, number % 3 == 0)).error);
        const auto mine = AwaitMatch(first), theirs = AwaitMatch(second);
        Agenda agenda;
        Device device(first, mine, 0, agenda, random), other(second, theirs, 0, agenda, random);
        for (PlainClient* client : {&first, &second})
            client->Emit("/match/ready", {{"match_id", mine.matchId}});
        const auto connect = [&](Device* sender, Device* receiver) {
            sender->onPassedOn = [&, receiver, start = clock.RealTime()](const KrelMatchAction& action) {
                agenda.At(clock.RealTime() - start + receiver->Delay(), [=] { receiver->Receive(action); });
            };
        };
        connect(&device, &other);
        connect(&other, &device);
        Play(agenda, {&device, &other});
        Report(first, device);
        Report(second, other);
        Count(device);
        Count(other);
    }

    void PlayAgainstBot(PlainClient& client, int number)
    {
        const int wins = number % 3 ? 100 : number / 3 % 10; // with fewer than 10 wins, the match is a lesson
        Json::Value deck = wins < 10 ? DeckOf(client) : DrawDeck(client, number % 2 == 0);
        server.Edit(client.id, [&](Server::Account& account) {
            account.stat.Change().totalWins = wins;
            account.stat.Change().league = wins < 10 ? 0 : 1;
        });
        EXPECT_FALSE(client.Emit("/match/request/fte", deck).error);
        const auto match = AwaitMatch(client);
        Agenda agenda;
        Device device(client, match, wins, agenda, random);
        client.Emit("/match/ready", {{"match_id", match.matchId}});
        Play(agenda, {&device});
        Report(client, device);
        Count(device);
    }

    std::mt19937 random{1};
    int plays = 0;
    int rollbacks = 0;
    int cheats = 0;
};

} // namespace

TEST_F(HonestMatches, BetweenTwoPlayersLoseNoPlay)
{
    PlainClient first(server), second(server);
    for (int number = 0; number < MATCHES; ++number)
        PlayBetweenTwo(first, second, number);
    CheckResults();
    EXPECT_GT(plays, 200);
    EXPECT_GT(rollbacks, 0);
}

TEST_F(HonestMatches, AgainstTheBotLoseNoPlay)
{
    PlainClient client(server);
    for (int number = 0; number < MATCHES; ++number)
        PlayAgainstBot(client, number);
    CheckResults();
    EXPECT_GT(plays, 100);
}

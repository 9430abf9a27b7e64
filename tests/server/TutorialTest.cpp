// What the presenter says has to be true for everybody: newcomers win, lose, upgrade cards and end the program in any
// order. These tests take every order.

#include "data/gamedata/Tutorial.h"
#include "data/gamedata/CardLevels.h"
#include "data/gamedata/Cards.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/LoadContent.h"
#include "data/gamedata/TableLookup.h"
#include "server/ContentNetwork.h"
#include "server/rules/NewPlayer.h"
#include "server/rules/Rewards.h"
#include "server/rules/Tutorial.h"
#include "support/Folders.h"

#include <gtest/gtest.h>
#include <set>

using namespace Tzor;
using Client::Gamedata::FTEData;

namespace {

constexpr char TEACHER_CARD[] = "card_thornguard"; // the card that players upgrade in the second lesson

// One state of the search: newcomers whose fields are all equal are tried once. A field that could
// grow without bound would keep the search from ending.
struct Newcomer
{
    std::set<std::string> completed;
    int wins = 0;
    bool hasChest = false;
    bool hasUpgraded = false;

    auto operator<=>(const Newcomer&) const = default;
};

class EveryWay : public testing::Test
{
protected:
    // Looks for the due sequence among the ids that begin with the family. Hub and battle share
    // the one set of completed ids.
    std::vector<FTEData> Due(const Newcomer& newcomer, std::string_view family) const
    {
        return FindDueSequence(gamedata, GetIdsFromPrefix(gamedata, family),
                               [&](std::string_view id) { return newcomer.completed.contains(std::string(id)); });
    }

    // Adds the sequences that the server counts as completed when the hub opens.
    void CatchUp(Newcomer& newcomer) const
    {
        // A throwaway account carries just the facts that a Newcomer keeps. The server's rule
        // marks sequences on it, and these are added to the newcomer's own; none is taken away.
        Server::Account account;
        account.settings.fte.emplace(newcomer.completed.begin(), newcomer.completed.end());
        account.stat.Change().totalWins = newcomer.wins;
        account.cards.Change().userCards.push_back(std::make_shared<Client::Model::UserCard>(
            Client::Model::UserCard{TEACHER_CARD, newcomer.hasUpgraded ? 2 : 1, 1}));
        if (newcomer.hasChest)
            account.inventory.Change().recipes.push_back({.id = Server::TUTORIAL_CHEST, .quantity = 1});
        CompleteWhatWasLearned(account, gamedata);
        newcomer.completed.insert(account.settings.fte->begin(), account.settings.fte->end());
    }

    // Adds the newcomer to `left` wherever they may leave the hub: at each step that waits for them, and at the end.
    void VisitHub(Newcomer newcomer)
    {
        CatchUp(newcomer);
        const std::vector<FTEData> steps = Due(newcomer, "fte_hub");
        // A visit without any step is right only once the newcomer has as many wins as there are
        // tutorial battles.
        EXPECT_TRUE(!steps.empty() || newcomer.wins >= std::ssize(gamedata.fteBattles.items)) << "left alone";
        for (const FTEData& step : steps) {
            Hear(step.dialogueId, newcomer);
            // This copy is made before the step's event takes effect: whoever leaves here still
            // has the chest closed or the card as it was.
            left.push_back(newcomer);
            newcomer.hasChest &= step.eventId != "hub_chest_reveal_complete";
            newcomer.hasUpgraded |= step.eventId == "card_manager_card_upgraded";
            // A step without a checkpoint is not recorded, so that whoever leaves after it has
            // made no progress in `completed`.
            if (step.checkpoint)
                newcomer.completed.insert(step.id);
        }
        left.push_back(newcomer);
    }

    Newcomer Fight(Newcomer newcomer, bool wins) const
    {
        for (const FTEData& step : Due(newcomer, "fte_battle")) {
            Hear(step.dialogueId, newcomer);
            // A lost battle ends at the step that waits for victory. Its words have been heard,
            // but neither its checkpoint nor any later one is recorded.
            if (step.eventId == "battle_end_won" && !wins)
                break;
            if (step.checkpoint)
                newcomer.completed.insert(step.id);
        }
        // Counted after the steps, so that words in a battle are checked against the wins before
        // it: in the first battle that is 0.
        newcomer.wins += wins;
        newcomer.hasChest |= wins && newcomer.wins == 1;
        return newcomer;
    }

    static void Hear(const std::string& words, const Newcomer& newcomer)
    {
        struct Claim
        {
            const char* words;
            int fewestWins;
            int mostWins;
        };
        // Words that match no row pass. In the row with 2 and 2, a newcomer with 1 or 3 wins fails
        // and one with 2 passes.
        for (const Claim& claim : std::vector<Claim>{{"ID_FTE_BATTLE_01_1", 0, 0},
                                                     {"ID_FTE_HUB_FIRST_WIN", 0, 0},
                                                     {"ID_FTE_HUB_01_1", 1, 3},
                                                     {"ID_FTE_HUB_THIRD_WIN", 2, 2},
                                                     {"ID_FTE_HUB_03_1", 3, 3}})
            EXPECT_TRUE(words != claim.words || (newcomer.wins >= claim.fewestWins && newcomer.wins <= claim.mostWins))
                << words << " after " << newcomer.wins << " victories";
        EXPECT_TRUE(words != "ID_FTE_HUB_01_1" || newcomer.hasChest);
        EXPECT_TRUE(words != "ID_FTE_HUB_02_1" || !newcomer.hasUpgraded) << "the card is ready no more";
    }

    // Must stand above `gamedata`, which refers to what it holds: members are initialised in the
    // order of their declaration.
    const std::shared_ptr<const Client::Gamedata::GamedataWrapper> loaded =
        Client::Gamedata::LoadGamedata(Client::Gamedata::LoadContent(SourcePath("content")).gamedata);
    const Client::Gamedata::GamedataWrapper& gamedata = *loaded;
    std::vector<Newcomer> left; // newcomers outside the hub, whose next steps are still to be tried
};

} // namespace

TEST_F(EveryWay, ThePresenterSaysWhatIsTrue)
{
    std::set<Newcomer> known;
    left = {Fight({}, false), Fight({}, true)};
    while (!left.empty()) {
        const Newcomer newcomer = left.back();
        left.pop_back();
        // Upgrading twice, for example, leads back to a state that is already known. Skipping such
        // states is what ends the loop.
        if (!known.insert(newcomer).second)
            continue;
        VisitHub(newcomer);
        // No fights follow after this number of wins, which keeps the states finite.
        if (newcomer.wins < std::ssize(gamedata.fteBattles.items))
            for (const bool wins : {false, true})
                left.push_back(Fight(newcomer, wins));
        Newcomer upgraded = newcomer; // players may upgrade a card without being told
        upgraded.hasUpgraded = true;
        left.push_back(upgraded);
    }
    // A search that stopped early would find nothing wrong, so the number of states is checked
    // too.
    EXPECT_GT(known.size(), 50u);
}

TEST_F(EveryWay, TheTeachersCardIsPaidForWhateverWasUpgradedBefore)
{
    Server::Account account;
    account.id = "b0a7";
    SetUpNewPlayer(account, gamedata);
    // Sums up what it costs to raise every deck card of a new player to level 2. If the starting
    // currency covers that, it covers the teacher's card after any of the others.
    int price = 0;
    for (const auto& card : account.cards->userCards)
        if (const auto* model = FindByPK(gamedata.cards, card->id); Client::Gamedata::IsDeckCard(*model))
            price += RequiredSoftCurrencyForLevel(gamedata.cardCostRequirements, 2, model->rarity);
    EXPECT_LE(price, account.stat->softCurrency);
}

TEST_F(EveryWay, TheFirstChestHoldsANewCard)
{
    Server::ContentNetwork content;
    content.Publish(Client::Gamedata::LoadContent(SourcePath("content")), "");
    Server::Account account;
    account.id = "b0a7";
    SetUpNewPlayer(account, gamedata);
    // Taken before the chest is given, because GiveProduct changes this same account.
    const size_t owned = account.cards->userCards.size();
    const auto drops = GiveProduct(account, content, Server::TUTORIAL_CHEST);
    EXPECT_EQ(account.cards->userCards.size(), owned + 1);
    EXPECT_EQ(drops.back().key, account.cards->userCards.back()->id) << "it comes last";
}

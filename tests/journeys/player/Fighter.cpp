#include "Fighter.h"

#include "app/MatchEntry.h"
#include "battle/Coordinates.h"
#include "battle/game/MatchService.h"
#include "camera/SuperCamManager.h"
#include "data/gamedata/LoadContent.h"
#include "data/player/CardManager.h"
#include "data/player/SelectedDeck.h"
#include "foundation/Neighbour.h"
#include "graphics/cameras/Camera.h"
#include "model/gamedata/Cards.h"
#include "net/neighbours/IGameMode.h"
#include "simulation/SandboxAISystemHelper.h"
#include "support/Folders.h"
#include "ui/battle/hud/BattleHudManager.h"
#include "ui/framework/windows/WindowsManager.h"

#include <boost/algorithm/string/replace.hpp>
#include <gtest/gtest.h>

namespace Journeys {

using Krel::KrelGame;

namespace {

PlayerOptions WithRules(PlayerOptions options, const BattleRules& rules)
{
    auto content = Tzor::Client::Gamedata::LoadContent(SourcePath("content"));
    const auto set = [&text = content.gamedata](std::string_view key, int value) {
        const std::string name = fmt::format(R"("{}":)", key);
        for (size_t at = text.find(name); at != text.npos; at = text.find(name, at)) {
            at += name.size();
            text.replace(at, text.find_first_of(",}", at) - at, std::to_string(value));
        }
    };
    set("rt", rules.seconds);
    set("et", std::min(60, rules.seconds - 1));
    set("ol", rules.overtime);
    set("im", rules.startMana);
    set("cd", rules.abilitySeconds * 1000);
    if (!rules.areLessonsJudged)
        boost::replace_all(content.gamedata, "contextual_conditions", "unknown");
    options.server.content = std::move(content);
    return options;
}

} // namespace

Fighter::Fighter(BattleRules rules, PlayerOptions options) : TestPlayer(WithRules(std::move(options), rules))
{
    Tzor::Simulation::SandboxAISystemHelper::BotInactive = !rules.botPlays;
}

Fighter::~Fighter()
{
    Tzor::Simulation::SandboxAISystemHelper::BotInactive = false;
}

void Fighter::RequestBattle(bool training)
{
    const auto enter = [](const auto&, const auto& match) {
        if (match)
            Tzor::Client::Neighbour<Tzor::Client::IGameMode>().StartBattle(Krel::BuildDataFromResponse(*match, false));
    };
    if (!training)
        return Krel::RequestMatch(enter);
    Krel::SearchService().SendTrainingMatchRequest(Krel::MatchRequestForSelectedDeck(), enter);
}

void Fighter::Search(bool training)
{
    RequestBattle(training);
    WaitForBattle();
}

void Fighter::WaitForBattle()
{
    WaitUntil([] { return KrelGame::Existing() && KrelGame::Instance().GameState() != KrelGame::GameStates::LOADING; },
              "the battle");
}

void Fighter::WaitForCards()
{
    WaitFor("Slot3/Holder/Card/Body/Picture");
    Wait(0.5);
}

void Fighter::StartInBattle()
{
    StartInMenu();
    Search();
    WaitForCards();
}

Krel::UI::BattleModeHudController& Fighter::Hud() const
{
    auto* hud = dynamic_cast<Krel::UI::BattleModeHudController*>(Krel::UI::BattleHudManager::Instance().Hud());
    if (!hud)
        throw std::runtime_error("the HUD of a live battle isn't open");
    return *hud;
}

int Fighter::TroopSlot(int besides) const
{
    std::optional<int> cheapest;
    for (const auto* slot : Hud().Hand().TrayCards())
        if (const auto* card = slot->Card(); card && card->model->cardType == GameplayCommon::CardTypes::TROOP &&
                                             slot->SlotIndex() != besides &&
                                             (!cheapest || card->model->cost < Slot(*cheapest).Card()->model->cost))
            cheapest = slot->SlotIndex();
    return cheapest.value();
}

glm::vec2 Fighter::PlaceOfSlot(int index) const
{
    return Krel::UI::WindowsManager::WorldToUIScreen(Slot(index).Object().WorldPosition());
}

glm::vec2 Fighter::PlaceOfCell(Cell cell) const
{
    return SuperCamManager::BattleCamera()->WorldToScreenPoint(Krel::GridToWorld(cell, 0.5f));
}

void Fighter::Attack(Cell lane)
{
    for (const auto* slot : Hud().Hand().TrayCards())
        if (slot->IsAffordable() && !slot->WaitingForResponse()) {
            const bool isSpell = slot->Card()->model->cardType == GameplayCommon::CardTypes::SPELL;
            return DragCard(slot->SlotIndex(), isSpell ? Cell{lane.x, 25} : lane);
        }
    Wait(0.2);
}

void Fighter::AttackUntilTheEnd()
{
    while (!Game().MatchEnded()) {
        if (Game().Player().Mana() >= 5)
            Attack(LEFT_LANE);
        else
            Wait(0.5);
    }
    WaitFor("ContinueButton");
}

void Fighter::LeaveResult()
{
    WaitFor("*PostBattleScreen");
    Tap("ContinueButton");
    WaitUntil([&] { return IsInMenu(); }, "the menu");
    EXPECT_FALSE(KrelGame::Existing());
    EXPECT_FALSE(Sees("EmoteButton"));
}

void Fighter::WaitForMana(int amount)
{
    WaitUntil([&] { return Game().Player().Mana() >= amount; }, "mana");
}

std::vector<Tzor::Simulation::UseCardAISystemCommand> Fighter::Plays() const
{
    std::vector<Tzor::Simulation::UseCardAISystemCommand> plays;
    for (const auto& command : Match().GetSerializedCommands())
        if (const auto* play = std::get_if<std::shared_ptr<Tzor::Simulation::UseCardAISystemCommand>>(&command))
            plays.push_back(**play);
    return plays;
}

} // namespace Journeys

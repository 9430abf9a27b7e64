// The player's settings, which include the completed steps of the tutorial.

#include "data/gamedata/TableLookup.h"
#include "foundation/ConstantWrapper.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"
#include "server/rules/Rewards.h"
#include "server/rules/Tutorial.h"

namespace Tzor::Server {

using Client::Gamedata::FindByPK;

namespace {

constexpr size_t MAX_STEPS = 1000;
constexpr size_t MAX_STEP_ID = 100;

// Skips a step that is empty, too long, already stored or beyond the limit, without an error.
// Sending a step twice is therefore harmless. The list in settings.fte must already exist.
void AddStep(Account& player, const std::string& step)
{
    auto& steps = *player.settings.fte;
    if (!step.empty() && step.size() <= MAX_STEP_ID && steps.size() < MAX_STEPS &&
        std::ranges::find(steps, step) == steps.end())
        steps.push_back(step);
}

} // namespace

Reply GetSettings(Call& call)
{
    CompleteWhatWasLearned(call.Player(), call.world.content.Gamedata());
    return call.Player().settings;
}

Reply CompleteStep(Call& call)
{
    AddStep(call.Player(), call.Text("fte_id"));
    return call.Player().settings;
}

Reply CompleteSteps(Call& call)
{
    // A request without the list adds nothing and still gets the settings. Each step is judged by
    // itself, so a bad one doesn't stop the rest.
    if (const Json::Value* steps = call.Member("fte_list"))
        for (const std::string& step : Json::Read<std::vector<std::string>>(*steps))
            AddStep(call.Player(), step);
    return GetSettings(call);
}

// Gives the player one of the cards that the tutorial offers, once. The client adds it to its collection itself.
Reply ChooseCard(Call& call)
{
    const auto& gamedata = call.world.content.Gamedata();
    const Client::Gamedata::ConstantWrapper constants(gamedata);
    const std::string card = call.Text("card_id");
    Account& player = call.Player();
    // The constant is searched as plain text, where a mere fragment of an id would also be found.
    // The lookup in the card table makes sure that the text is a whole card id.
    if (card.empty() || constants.GetFTEChooseCardIds().find(card) == std::string::npos ||
        !FindByPK(gamedata.cards, card))
        return Refuse();
    // A repeated request succeeds for a card that the player owns, but gives nothing more.
    if (HasChosenCard(player)) // a client that has missed the answer asks again
        return FindCard(player, card) ? Reply() : Refuse();
    player.hasChosenCard = true;
    Give(player, gamedata, card, constants.GetFTEChooseCardAmount());
    return {};
}

Reply SaveOptions(Call& call)
{
    const auto sent = call.Body<Model::UserSettings>().options;
    auto& options = call.Player().settings.options;
    // Volumes are kept from 0 to 1, so 1.5 is stored as 1.
    options = {std::clamp(sent.musicVol, 0.0f, 1.0f), std::clamp(sent.sfxVol, 0.0f, 1.0f),
               std::clamp(sent.ambienceVol, 0.0f, 1.0f)};
    return call.Player().settings;
}

Reply CompleteRating(Call& call)
{
    call.Player().settings.rateMyAppComplete = true;
    return call.Player().settings;
}

} // namespace Tzor::Server

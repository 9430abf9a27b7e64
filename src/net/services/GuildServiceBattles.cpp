// The friendly battles of GuildService: an offer in the guild's chat, and a match that comes by push like any other.

#include "foundation/ConstantWrapper.h"
#include "net/client/ClientErrorManager.h"
#include "net/client/ClientManager.h"
#include "net/match/MatchSearch.h"
#include "net/requests/Endpoints.h"
#include "net/services/GuildService.h"

namespace Tzor::Client {

namespace {

// The client waits this much longer than the offer is open, since somebody may accept at the last moment, and the match
// takes a while to arrive.
constexpr int LAST_ACCEPTANCE_SECONDS = 3;

MatchSearch& Search()
{
    return ClientManager::Instance().Get<MatchSearch>();
}

void TellExpired()
{
    ClientErrorManager::Instance().ShowErrorMessage("ID_20_GUILDS_FRIENDLYBATTLE_EXPIRED");
}

} // namespace

struct GuildService::FriendlyOffer
{
    std::shared_ptr<Model::ChatMessage> message; // null until the server has taken the offer
    Done endWait;                                // ends the wait for an opponent
};

void GuildService::FriendlyRequest(const std::string& message, int selectedDeck, const std::string& levelId,
                                   std::function<void()> onTimeout, MatchAnswer callback)
{
    const auto offer = friendlyOffer = std::make_shared<FriendlyOffer>();
    offer->endWait = Search().WaitForMatch(
        Gamedata::ConstantWrapper().GetPVPFriendlyBattleTimeout() + LAST_ACCEPTANCE_SECONDS,
        [onTimeout] {
            TellExpired();
            if (onTimeout)
                onTimeout();
        },
        [=](const Error& error, const std::optional<Model::KrelMatchFoundResponse>& match) {
            // There is no message yet if somebody accepts before the server's answer to the offer arrives.
            if (Model::ChatMessage* accepted = match ? offer->message.get() : nullptr) {
                accepted->statusCounter = Model::CHALLENGE_ACCEPTED;
                if (accepted->payload)
                    accepted->payload->targetId = match->opponent.nickname;
            }
            callback(match, error);
        });

    Send(
        Endpoints::FRIENDLY_REQUEST,
        {{"message", message}, {"selected_deck", selectedDeck}, {"level_id", levelId}, {"lat", Latency()}},
        [offer](const Error& refusal, const Model::ChatMessageResponseWrapper& response) {
            offer->message = response.message;
            offer->endWait(refusal);
        },
        [](auto& request) { Search().AskBy(request); });
}

void GuildService::FriendlyCancel(Done callback)
{
    const auto offer = friendlyOffer;
    if (offer && !offer->message) // it may not have reached the server yet, but can be withdrawn all the same
        return Search().SendMatchRequestCancel(std::move(callback));
    const int64_t messageId = offer ? offer->message->timestamp : 0;
    Send(Endpoints::FRIENDLY_CANCEL, {{"message_id", messageId}}, Done([=](const Error& error) {
             if (!error && offer)
                 offer->endWait(ResponseError::Aborted());
             callback(error);
         }));
}

void GuildService::FriendlyAccept(int selectedDeck, int64_t messageId, MatchAnswer callback)
{
    // The wait begins before the request, since the match may be pushed before the server answers.
    const Done onAnswer = Search().WaitForMatch(
        Gamedata::ConstantWrapper().GetPVPFriendlyBattleTimeout(),
        [callback] {
            TellExpired();
            callback({}, ResponseError());
        },
        [callback](const Error& error, const std::optional<Model::KrelMatchFoundResponse>& match) {
            callback(match, error);
        });
    Send(
        Endpoints::FRIENDLY_ACCEPT, {{"message_id", messageId}, {"selected_deck", selectedDeck}, {"lat", Latency()}},
        [onAnswer](const Error& error, const auto&) { onAnswer(error); },
        [](auto& request) { Search().AskBy(request); });
}

} // namespace Tzor::Client

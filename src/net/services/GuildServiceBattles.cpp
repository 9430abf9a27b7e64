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

void GuildService::FriendlyRequest(const std::string& message, int selectedDeck, const std::string& levelId,
                                   std::function<void()> onTimeout, MatchAnswer callback)
{
    const auto offer = std::make_shared<std::shared_ptr<Model::ChatMessage>>(); // null until the server has answered
    const MatchSearch::Answered onAnswer = Search().WaitForMatch(
        Gamedata::ConstantWrapper().GetPVPFriendlyBattleTimeout() + LAST_ACCEPTANCE_SECONDS,
        [onTimeout] {
            TellExpired();
            if (onTimeout)
                onTimeout();
        },
        [=](const Error& error, const std::optional<Model::KrelMatchFoundResponse>& match) {
            if (Model::ChatMessage* accepted = match ? offer->get() : nullptr) {
                accepted->statusCounter = Model::CHALLENGE_ACCEPTED;
                if (accepted->payload)
                    accepted->payload->targetId = match->opponent.nickname;
            }
            callback(match, error);
        });

    friendlyMessageId = 0;
    Send(
        Endpoints::FRIENDLY_REQUEST,
        {{"message", message}, {"selected_deck", selectedDeck}, {"level_id", levelId}, {"lat", Latency()}},
        [=, this](const Error& refusal, const Model::ChatMessageResponseWrapper& response) {
            if (refusal)
                return onAnswer(refusal, {});
            *offer = response.message;
            friendlyMessageId = response.message ? response.message->timestamp : 0;
            onAnswer({}, [this, self = shared_from_this(), id = friendlyMessageId](Done callback) {
                Send(Endpoints::FRIENDLY_CANCEL, {{"message_id", id}}, std::move(callback));
            });
        },
        [](auto& request) { Search().AskBy(request); });
}

void GuildService::FriendlyCancel(Done callback)
{
    if (!Search().IsSearching())
        return Send(Endpoints::FRIENDLY_CANCEL, {{"message_id", friendlyMessageId}}, std::move(callback));
    Search().SendMatchRequestCancel([=, this, self = shared_from_this()](const Error& error) {
        // The server may have put the challenge into the chat, although no answer has come. This names no challenge, so
        // a later message could end the next one.
        if (!error && friendlyMessageId == 0)
            SendOnce(Endpoints::FRIENDLY_CANCEL, {{"message_id", 0}});
        callback(error);
    });
}

void GuildService::FriendlyAccept(int selectedDeck, int64_t messageId, MatchAnswer callback)
{
    // The wait begins before the request, since the match may be pushed before the server answers.
    const MatchSearch::Answered onAnswer = Search().WaitForMatch(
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
        [onAnswer](const Error& error, const auto&) { onAnswer(error, {}); },
        [](auto& request) { Search().AskBy(request); });
}

} // namespace Tzor::Client

// The friendly battles of GuildService: an offer in the guild's chat, and a match that comes by push like any other.

#include "foundation/ConstantWrapper.h"
#include "net/client/ClientErrorManager.h"
#include "net/client/ClientManager.h"
#include "net/match/KrelPVPService.h"
#include "net/requests/Endpoints.h"
#include "net/services/GuildService.h"

namespace Tzor::Client {

namespace {

KrelPVPService& MatchService()
{
    return ClientManager::Instance().Get<KrelPVPService>();
}

void TellExpired()
{
    ClientErrorManager::Instance().ShowErrorMessage("ID_20_GUILDS_FRIENDLYBATTLE_EXPIRED");
}

} // namespace

void GuildService::FriendlyRequest(const std::string& message, int selectedDeck, const std::string& levelId,
                                   std::function<void()> onTimeout, MatchAnswer callback)
{
    // Somebody may have accepted before the server's answer gets through.
    const auto offer = std::make_shared<std::shared_ptr<Model::ChatMessage>>();
    // The wait starts before the request goes out, so a match that is pushed early still finds a
    // listener. The returned function ends the wait if the server refuses the offer.
    const Done onRefusal = MatchService().WaitForMatch(
        Gamedata::ConstantWrapper().GetPVPFriendlyBattleTimeout(),
        [onTimeout] {
            TellExpired();
            if (onTimeout)
                onTimeout();
        },
        [=](const Error& error, const std::optional<Model::KrelMatchFoundResponse>& match) {
            // If the match came before the server's answer, the inner pointer is still null and
            // there is no chat message to mark as accepted.
            if (*offer && match) {
                (*offer)->statusCounter = Model::CHALLENGE_ACCEPTED;
                if ((*offer)->payload)
                    (*offer)->payload->targetId = match->opponent.nickname;
            }
            callback(match, error);
        });

    // Each request gets a flag of its own, shared by the member and the answer's handler. The
    // member is non-null while an answer is outstanding, which is how FriendlyCancel tells the two
    // cases apart.
    const auto isWithdrawn = isOfferWithdrawn = std::make_shared<bool>(false);
    Send(Endpoints::FRIENDLY_REQUEST,
         {{"message", message}, {"selected_deck", selectedDeck}, {"level_id", levelId}, {"lat", Latency()}},
         [=, this](const Error& refusal, const Model::ChatMessageResponseWrapper& response) {
             // A later request may have put its own flag into the member by now; clearing that one
             // would make its offer look answered.
             if (isOfferWithdrawn == isWithdrawn)
                 isOfferWithdrawn = nullptr;
             // Only a refusal is passed on. A successful answer just means that the offer stands,
             // and the wait for the match goes on.
             if (refusal)
                 return onRefusal(refusal);
             *offer = response.message;
             if (response.message)
                 friendlyRequestId = response.message->timestamp;
             // The player cancelled before the offer had an id. Now that its timestamp is known,
             // it can be withdrawn, and nobody is waiting for the result.
             if (*isWithdrawn)
                 Send(Endpoints::FRIENDLY_CANCEL, {{"message_id", friendlyRequestId}}, Done([](const Error&) {}));
         });
}

void GuildService::FriendlyCancel(Done callback)
{
    MatchService().StopWaitingForMatch();
    // Without an answer there is no id to send yet. The flag leaves the withdrawal to the answer's
    // handler in FriendlyRequest, and the caller hears of success at once.
    if (isOfferWithdrawn) {
        *isOfferWithdrawn = true;
        return callback({});
    }
    Send(Endpoints::FRIENDLY_CANCEL, {{"message_id", friendlyRequestId}}, std::move(callback));
}

void GuildService::FriendlyAccept(int selectedDeck, int64_t messageId, MatchAnswer callback)
{
    // The match may be pushed before the server has answered.
    Done onAnswer = MatchService().WaitForMatch(
        Gamedata::ConstantWrapper().GetPVPFriendlyBattleTimeout(),
        [callback] {
            // There is no separate timeout callback here: after the message, the caller gets no
            // match and a ResponseError.
            TellExpired();
            callback({}, ResponseError());
        },
        [callback](const Error& error, const std::optional<Model::KrelMatchFoundResponse>& match) {
            callback(match, error);
        });
    Send(Endpoints::FRIENDLY_ACCEPT, {{"message_id", messageId}, {"selected_deck", selectedDeck}, {"lat", Latency()}},
         std::move(onAnswer));
}

} // namespace Tzor::Client

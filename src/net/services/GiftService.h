#pragma once
// The mailbox and the news, as they were fetched last. Each entry has a badge for as long as it exists, and the badge
// remembers whether the player has read the entry (NotificationsManager::IsUnread).

#include "model/store/Mailbox.h"
#include "net/requests/Service.h"

#include <optional>
#include <vector>

namespace Tzor::Client {

class GiftService : public Service
{
public:
    using Service::Service;

    void OnStart() override;

    const std::vector<Model::Gift>& Gifts() const { return gifts; }   // as the server sorts them: newest first
    const std::vector<Model::NewsData>& News() const { return news; } // newest first
    const std::optional<Model::PVPSeasonInfo>& CurrentSeason() const { return currentSeason; } // none until it is sent
    std::vector<Model::Gift> GetSortedPlayerSeasonRewards() const;                             // latest season first

    void GetGiftsAndNews(Answer<Model::GetGiftsResponse> callback);
    void ClaimGift(const Model::Gift& gift, Answer<Model::ClaimGiftResponse> callback);
    void ReplyToGuildInvite(bool accept, const Model::Gift* gift, Done callback);

private:
    std::vector<Model::Gift> gifts;
    std::vector<Model::NewsData> news;
    std::optional<Model::PVPSeasonInfo> currentSeason;
};

bool IsPvpSeasonGift(const Model::Gift& gift);

} // namespace Tzor::Client

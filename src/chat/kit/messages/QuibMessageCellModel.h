#pragma once
// A row of the message list: a copy of a message, and how it is shown. The player's own post is listed before the
// service has given it an id. Until then, its id is the time of sending, which is also its "clientId".

#include "model/guild/ChannelMessage.h"

namespace Quib::UI::Model {

enum class QuibChatCellType
{
    CHAT_CELL,
    DATE_CELL,
};

enum class QuibChatCellDeliveryState
{
    PENDING = 1,
    SENT, // the service has confirmed that it got the message
    PUBLISHED,
};

enum class QuibChatCellTranslationState
{
    ORIGINAL,
    TRANSLATED,
};

struct QuibMessageCellModel : Message
{
    QuibChatCellType type = QuibChatCellType::CHAT_CELL;
    int64_t alternateId = 0; // the message's "clientId"; 0 if that is missing or no number
    QuibChatCellDeliveryState deliveryState = QuibChatCellDeliveryState::PENDING;
    QuibChatCellTranslationState translationState = QuibChatCellTranslationState::TRANSLATED;

    QuibMessageCellModel() = default;
    explicit QuibMessageCellModel(Message message,
                                  QuibChatCellDeliveryState state = QuibChatCellDeliveryState::PENDING);

    bool IsPublished() const { return deliveryState == QuibChatCellDeliveryState::PUBLISHED; }

    const std::string& GetActiveMessage() const; // the translation if it is wanted and there is one, else the original
    static std::string GetLanguageCode();        // the language of the chat's session
    void ToggleTranslationState();
};

} // namespace Quib::UI::Model

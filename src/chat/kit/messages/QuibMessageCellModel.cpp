/*
 * Turns a chat message into a list row and picks the text to show for it. The constructor derives
 * alternateId from the message's data, and GetActiveMessage chooses the text by the translation
 * state and the session's language.
 */
#include "chat/kit/messages/QuibMessageCellModel.h"

#include "chat/kit/ChatService.h"

#include <charconv>

namespace Quib::UI::Model {

using enum QuibChatCellTranslationState;

QuibMessageCellModel::QuibMessageCellModel(Message message, QuibChatCellDeliveryState state)
    : Message(std::move(message)), deliveryState(state)
{
    const std::string_view digits = Value(DataKey::CLIENT_ID);
    // The whole value must be a number: "12a" gives 0, not 12. A number too large for the type
    // leaves the initial 0.
    if (std::from_chars(digits.begin(), digits.end(), alternateId).ptr != digits.end())
        alternateId = 0;
}

const std::string& QuibMessageCellModel::GetActiveMessage() const
{
    // Without translations the language isn't looked up, which also avoids logging an error for a
    // session without a locale.
    const bool isWanted = translationState == TRANSLATED && !translations.empty();
    const std::string* translation = isWanted ? translations.Find(GetLanguageCode()) : nullptr;
    return translation ? *translation : body;
}

std::string QuibMessageCellModel::GetLanguageCode()
{
    if (const std::string& locale = ChatService::Instance().CurrentSession().locale; !locale.empty())
        return locale;
    Engine::LogError("Unable to get LanguageCode");
    return "en";
}

void QuibMessageCellModel::ToggleTranslationState()
{
    translationState = translationState == ORIGINAL ? TRANSLATED : ORIGINAL;
}

} // namespace Quib::UI::Model

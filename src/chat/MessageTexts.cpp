/*
 * Turns a received message into rich text. What a player typed is cut to a limit first and escaped
 * last, so the markup the game adds around it is the only markup in the result.
 */
#include "chat/MessageTexts.h"

#include "canvas/text/Markup.h"
#include "chat/QuibManager.h"
#include "chat/kit/input/BuiltInPhrases.h"
#include "chat/kit/text/EmojiParser.h"
#include "data/player/PlayerRecords.h"
#include "foundation/text/Text.h"

namespace Krel::MessageTexts {

using Quib::UI::TextWithEmoji;

std::string Nickname(const Quib::Message& message)
{
    return Engine::EscapeMarkup(
        TextWithEmoji::Tame(Tzor::Client::Model::GetDisplayName(message.nick), TextWithEmoji::LONGEST_NAME));
}

std::string InSendersColor(const Quib::Message& message, std::string_view richText)
{
    // The text goes in unescaped, so callers must pass one that is already escaped, such as the
    // result of Nickname or Summary.
    return fmt::format("<color=#{}>{}</color>", QuibManager::Instance().GetUserNickColor(message.from, message.to),
                       richText);
}

std::string Summary(const Quib::Message& message, int limit)
{
    // The type counts only if the body is empty. A message with both a body and the type STICKER
    // is shown as text.
    if (message.body.empty() && message.Value(Quib::DataKey::TYPE) == Quib::DataType::STICKER)
        return Tzor::Trevane::Localize("ID_CHAT_STICKERS");
    const Quib::Session& session = QuibManager::Service().CurrentSession();
    if (message.body.empty() && message.Value(Quib::DataKey::TYPE) == Quib::DataType::PHRASE) {
        const auto& phrases = Engine::Port<Quib::UI::IQuibPredefinedInputDataProvider>::Get();
        const auto phrase = phrases.GetPhrase(message.Value(Quib::DataKey::PHRASE_ID));
        return phrase ? Engine::EscapeMarkup(phrase->GetLocalizedContent(session.locale)) : "";
    }
    const std::string* translation = session.translate ? message.translations.Find(session.locale) : nullptr;
    // Cutting comes before escaping, since a cut through escaped text could split an escape
    // sequence.
    const std::string tame = TextWithEmoji::Tame(translation ? *translation : message.body, limit);
    return Engine::EscapeMarkup(Quib::UI::EmojiParser::ResolveNames(tame));
}

} // namespace Krel::MessageTexts

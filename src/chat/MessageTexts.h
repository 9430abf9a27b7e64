#pragma once
// A message of the channel chat as the list, the hub's preview and the report show it. All results are rich texts in
// which nothing that a player wrote counts as markup.

#include "chat/kit/text/TextWithEmoji.h"
#include "model/guild/ChannelMessage.h"

namespace Krel::MessageTexts {

std::string Nickname(const Quib::Message& message);
std::string InSendersColor(const Quib::Message& message, std::string_view richText);

// What the message says: its text, translated if the player wants that and there is a translation; the words of a
// predefined phrase; or, for a sticker, the word "sticker".
std::string Summary(const Quib::Message& message, int limit = Quib::UI::TextWithEmoji::LONGEST_MESSAGE);

} // namespace Krel::MessageTexts

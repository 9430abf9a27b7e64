/*
 * Decides for each text of a mail whether to show it as sent or to look it up among the client's
 * texts. Subject and sender are only looked up; the message is also filled with the gift's
 * arguments.
 */
#include "data/store/MailTexts.h"

#include "foundation/text/Culture.h"
#include "foundation/text/Text.h"

namespace Tzor::Client::Model {

namespace {

bool IsTextId(const std::string& text)
{
    return text.starts_with("ID_");
}

std::string LocalizeId(const std::string& text)
{
    return IsTextId(text) ? Trevane::Localize(text) : text;
}

} // namespace

std::string GetSubject(const Gift& gift)
{
    return LocalizeId(gift.subject);
}

std::string GetSender(const Gift& gift)
{
    return LocalizeId(gift.from);
}

std::string GetMessage(const Gift& gift)
{
    // The server's own text returns unformatted, so placeholders in it stay as written.
    if (!IsTextId(gift.message))
        return gift.message;
    // These are views into the gift's payload, valid while the gift lives. Without a payload the
    // list is empty; if formatting yields nothing, the id itself is shown.
    std::vector<std::string_view> arguments;
    if (gift.payload)
        arguments.assign(gift.payload->msgArgs.begin(), gift.payload->msgArgs.end());
    return Trevane::FormatText(Trevane::Localize(gift.message), std::span(arguments)).value_or(gift.message);
}

std::string GetFormattedTimestamp(const Gift& gift)
{
    return Trevane::Culture::Current().FormatFullDateAndTime(gift.timeStamp);
}

bool IsGuildGift(const Gift& gift)
{
    return gift.type == "guild_offer";
}

bool IsRainbowRoadGift(const Gift& gift)
{
    return gift.type == "rainbow_road";
}

} // namespace Tzor::Client::Model

/*
 * Looks up the built-in chat texts by id and lets the game's own translation win where there is
 * one. An id without an entry for the current language comes back unchanged, so a missing text
 * shows up as its id.
 */
#include "chat/kit/LocalizationService.h"

#include "foundation/text/Text.h"

#include <map>

namespace Quib::UI {

std::string LocalizationService::GetText(const std::string& id) const
{
    static const std::map<std::string, std::map<std::string, std::string>> resources = {
        {"en",
         {{"Message_PlaceHolderTypeMsg", "Write a message..."},
          {"DateFormat_Yesterday", "Yesterday"},
          {"DateFormat_Today", "Today"},
          {"DateFormat_Time", "h:mm a"},
          {"Channels_Group", "Group"},
          {"Channels_Title", "Channels"},
          {"General_SocketConnecting", "Connecting..."},
          {"General_SocketConnected", "Connected"}}},
    };
    const auto table = resources.find(language);
    // This check also guards the at() below, which would throw for an unknown id.
    if (table == resources.end() || !table->second.contains(id))
        return id;

    const std::string key = "ID_CHAT_KIT_" + Tzor::Trevane::ToUpper(id);
    const std::string translated = Tzor::Trevane::Localize(key);
    // Getting the key itself back counts as "no translation": if "ID_CHAT_KIT_CHANNELS_TITLE"
    // comes back as it was, the result is "Channels".
    return translated == key ? table->second.at(id) : translated;
}

std::unique_ptr<IServiceLocalization> IServiceLocalization::Desktop()
{
    return std::make_unique<LocalizationService>();
}

} // namespace Quib::UI

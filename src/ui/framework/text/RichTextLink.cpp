/*
 * Finds the link under a click in the label on the same object, checks its address against a short
 * list of schemes and hands it to the client display to open.
 */
#include "ui/framework/text/RichTextLink.h"

#include "canvas/text/Label.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/IClientDisplay.h"
#include "foundation/Neighbour.h"

#include <boost/algorithm/string/predicate.hpp>

namespace UI {

static const Engine::ComponentClasses<RichTextLink> richTextLinkClasses;

bool RichTextLink::IsAllowed(std::string_view url)
{
    constexpr std::string_view SCHEMES[] = {"http://", "https://", "vortiglade://"};
    // Upper and lower case count as the same in the scheme. Blanks and control characters anywhere
    // rule the address out. The lambda takes unsigned char because bytes above 127 could be
    // negative as plain char and would then be rejected as well.
    return std::ranges::any_of(SCHEMES, [&](std::string_view scheme) { return boost::istarts_with(url, scheme); }) &&
           std::ranges::none_of(url, [](unsigned char c) { return c <= ' '; });
}

void RichTextLink::OnPointerClick(Engine::PointerEvent& event)
{
    auto* label = Object().Get<Engine::Label>();
    // A click beside the links gives no value and ends without a warning.
    const std::optional<std::string> url = label ? label->LinkAt(event.position) : std::nullopt;
    if (url && IsAllowed(*url))
        Tzor::Client::Neighbour<Tzor::Client::IClientDisplay>().OpenUrl(*url);
    else if (url)
        Engine::LogWarning("a link that is no web address was not opened");
}

} // namespace UI

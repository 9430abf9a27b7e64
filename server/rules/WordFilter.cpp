#include "server/rules/WordFilter.h"

#include "foundation/text/Text.h"

#include <algorithm>

namespace Tzor::Server {

namespace {

// Only beginnings count, so that harmless words which hold one of these pass.
constexpr std::string_view COARSE_STEMS[] = {"ASSHOLE", "BASTARD", "BITCH", "FUCK",  "IDIOT", "SHIT", "ARSCHLOCH",
                                             "SCHEISS", "WICHSER", "БЛЯД",  "ИДИОТ", "МУДАК", "ПИЗД"};

// The size in bytes of the Latin or Cyrillic letter with which the text begins; 0 for anything else.
size_t LetterSize(std::string_view text)
{
    const auto lead = static_cast<unsigned char>(text.empty() ? 0 : text[0]);
    const bool beginsTwoByteLetter = (lead >= 0xC3 && lead <= 0xC9) || (lead >= 0xD0 && lead <= 0xD3);
    return beginsTwoByteLetter && text.size() > 1 ? 2 : lead < 0x80 && std::isalpha(lead) ? 1 : 0;
}

} // namespace

std::string FilterWords(std::string_view text)
{
    std::string filtered;
    while (!text.empty()) {
        size_t end = 0;
        while (const size_t size = LetterSize(text.substr(end)))
            end += size;
        const std::string_view word = text.substr(0, std::max<size_t>(end, 1));
        const std::string upper = end > 0 ? Trevane::ToUpper(word) : "";
        if (std::ranges::any_of(COARSE_STEMS, [&](std::string_view stem) { return upper.starts_with(stem); }))
            filtered.append(Trevane::Utf16Length(word), '*');
        else
            filtered += word;
        text.remove_prefix(word.size());
    }
    return filtered;
}

} // namespace Tzor::Server

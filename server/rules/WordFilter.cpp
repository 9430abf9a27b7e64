#include "server/rules/WordFilter.h"

#include "foundation/text/Text.h"

#include <algorithm>

namespace Tzor::Server {

namespace {

// Compared only with the beginnings of words, since harmless words may have such a stem in the middle.
constexpr std::string_view COARSE_STEMS[] = {"ASSHOLE",   "BASTARD", "BITCH",   "FUCK",      "IDIOT",      "SHIT",
                                             "ARSCHLOCH", "SCHEISS", "WICHSER", "CABRÓN",    "GILIPOLLAS", "MIERDA",
                                             "CONNARD",   "PUTAIN",  "STRONZ",  "VAFFANCUL", "CARALHO",    "MERDA",
                                             "БЛЯД",      "ИДИОТ",   "МУДАК",   "ПИЗД"};

// The size in bytes of the Latin or Cyrillic letter with which the text begins; 0 for anything else.
size_t LetterSize(std::string_view text)
{
    const auto lead = static_cast<unsigned char>(text.empty() ? 0 : text[0]);
    const bool beginsTwoByteLetter = (lead >= 0xC3 && lead <= 0xC9) || (lead >= 0xD0 && lead <= 0xD3);
    return beginsTwoByteLetter && text.size() > 1 ? 2 : lead < 0x80 && std::isalpha(lead) ? 1 : 0;
}

bool IsCapital(std::string_view letter)
{
    return Trevane::ToUpper(letter) == letter;
}

// Names may lack blanks, so "TwoWords" counts as two words.
bool IsCoarse(std::string_view word)
{
    bool isBeginning = true;
    while (!word.empty()) {
        const std::string upper = Trevane::ToUpper(word);
        if (isBeginning &&
            std::ranges::any_of(COARSE_STEMS, [&](std::string_view stem) { return upper.starts_with(stem); }))
            return true;
        const std::string_view letter = word.substr(0, LetterSize(word));
        word.remove_prefix(letter.size());
        isBeginning = !IsCapital(letter) && IsCapital(word.substr(0, LetterSize(word)));
    }
    return false;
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
        if (end > 0 && IsCoarse(word))
            filtered.append(Trevane::Utf16Length(word), '*');
        else
            filtered += word;
        text.remove_prefix(word.size());
    }
    return filtered;
}

bool HasCoarseWords(std::string_view text)
{
    return FilterWords(text) != text;
}

} // namespace Tzor::Server

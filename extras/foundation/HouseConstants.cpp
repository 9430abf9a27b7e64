/*
 * Fills the language into a file name pattern taken from the constants; a format that fails gives
 * an empty name.
 */
#include "extras/foundation/HouseConstants.h"

#include "foundation/text/Text.h"

namespace Tzor::Client::Gamedata {

std::string HouseConstants::GetSupportedLanguageFile(std::string_view language) const
{
    return Trevane::FormatText(GetStringConstant("supported_lang_file_pattern"), {language}).value_or("");
}

} // namespace Tzor::Client::Gamedata

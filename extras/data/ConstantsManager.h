#pragma once
// Names that the game data and the code share, besides those in foundation/Constants.h.

#include "foundation/Constants.h"

#include <string_view>

namespace ConstantsManager {

// Paths of art, and how a currency's icon is written in a text.
namespace CM {
inline constexpr std::string_view CURRENCY_DIR = "UI/CommonIcons/Currency/";
inline constexpr std::string_view ICON_PREFIX = "icon_";
inline constexpr std::string_view PROPERTY_ICONS_BUNDLE = "UI_Bundle/PropertyIcons/";
inline constexpr std::string_view DIALOG_PORTRAITS_DIR = "Dialog_Bundle/Portraits/";
using Krel::Constants::INLINE_CURRENCY_HARD;
using Krel::Constants::INLINE_CURRENCY_SOFT;
using Krel::Constants::INLINE_CURRENCY_TEXT;
} // namespace CM

namespace TimeConstants = Krel::Constants::TimeConstants;

} // namespace ConstantsManager

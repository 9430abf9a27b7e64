/*
 * The states from which ButtonBaseController derives its clip and text style.
 */
#pragma once

namespace Tzor::Trevane::UI {

enum class ButtonState
{
    NONE,
    ACTIVE,
    DISABLED,
    SELECTED,
};

} // namespace Tzor::Trevane::UI

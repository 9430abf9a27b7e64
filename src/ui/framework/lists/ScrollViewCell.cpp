/*
 * Defines the static object that declares ScrollViewCell as a component class.
 */
#include "ui/framework/lists/ScrollViewCell.h"

#include "engine/scene/ComponentClass.h"

namespace Tzor::Trevane::UI {

static const Engine::ComponentClasses<ScrollViewCell> scrollViewCellClasses;

} // namespace Tzor::Trevane::UI

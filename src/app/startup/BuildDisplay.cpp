/*
 * Refreshes the label's text and size at each toggle, then flips its visibility.
 */
#include "app/startup/BuildDisplay.h"

#include "engine/device/Screen.h"
#include "engine/scene/ComponentClass.h"
#include "net/client/BuildInfo.h"

namespace Tzor::Trevane {

namespace {

const Engine::ComponentClasses<BuildDisplay> buildDisplayClass;

constexpr int LINES_ON_SCREEN = 50;

} // namespace

void BuildDisplay::Toggle()
{
    Engine::Label& shown = *label.Get();
    shown.SetText(fmt::format("Build #{}", Client::BuildInfo::Info));
    // Whole-number division: a height of 1080 pixels gives a size of 21.
    shown.SetFontSize(static_cast<float>(Engine::Screen::Height() / LINES_ON_SCREEN));
    shown.Object().SetActive(!shown.Object().IsActiveSelf());
}

} // namespace Tzor::Trevane

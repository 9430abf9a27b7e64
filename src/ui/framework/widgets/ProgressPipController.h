#pragma once
// One pip of a row that shows progress. Its clip "ProgressPipFill" fills it.

#include "animation/ClipPlayer.h"

namespace Krel::UI {

class ProgressPipController : public Engine::Component
{
public:
    static constexpr std::string_view ANIM_FILL = "ProgressPipFill";

    void ToggleBar(bool on);                            // fills or empties the pip at once
    void PlayFill(std::function<void()> callback = {}); // a pip without a clip player doesn't call back

    template <class F> static void Fields(F& f) { f("fillAnim", &ProgressPipController::fillAnim); }

private:
    Engine::Handle<Engine::ClipPlayer> fillAnim;
};

} // namespace Krel::UI

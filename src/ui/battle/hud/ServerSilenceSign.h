#pragma once
// Tells, during a match, that the server hasn't answered for some seconds, which delays the play of cards. Disappears
// as soon as the server answers. Templates use the piece `hud_silence_sign`.

#include "engine/scene/SceneObject.h"

namespace Krel::UI {

class ServerSilenceSign : public Engine::Component
{
public:
    template <class F> static void Fields(F& f) { f("sign", &ServerSilenceSign::sign); }

private:
    void OnCreate() override;
    void Refresh();

    Engine::Handle<Engine::SceneObject> sign;
};

} // namespace Krel::UI

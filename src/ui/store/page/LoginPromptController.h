#pragma once
// Covers the store's page while offers for real money are missing because the player isn't signed in to the phone's
// game platform.

#include "engine/scene/SceneObject.h"

namespace Krel::UI {

class LoginPromptController : public Engine::Component
{
public:
    using Callback = std::function<void()>;

    static bool ShouldShow();

    void Init(Callback ignore, Callback login); // `login` is called after each attempt, whether it succeeded or not
    void Refresh();
    void OnIgnore();
    void OnSignIn_Android();

    template <class F> static void Fields(F& f)
    {
        f("signIn", &LoginPromptController::signInButton);
        f.Method("OnIgnore", &LoginPromptController::OnIgnore);
        f.Method("OnSignIn_Android", &LoginPromptController::OnSignIn_Android);
    }

private:
    Engine::Handle<Engine::SceneObject> signInButton;
    Callback onIgnore;
    Callback onLogin;
};

} // namespace Krel::UI

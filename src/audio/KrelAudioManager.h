#pragma once
// Plays the sound of a successful purchase. Start-up adds it beside the AudioManager.

#include "engine/scene/Component.h"

class KrelAudioManager : public Engine::Component
{
private:
    void OnStart() override;
    void OnPurchase();
};

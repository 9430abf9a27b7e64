#pragma once
// Plays the sound of a successful purchase. Start-up adds it to the AudioManager's object.

#include "engine/scene/Component.h"

class KrelAudioManager : public Engine::Component
{
private:
    void OnStart() override;
    void OnPurchase();
};

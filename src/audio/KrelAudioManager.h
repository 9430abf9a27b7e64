#pragma once
// Plays the sound of a successful purchase. Start-up adds it beside the AudioManager.

#include "audio/AudioManager.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"

class KrelAudioManager : public Engine::Component
{
private:
    void OnStart() override
    {
        Tzor::Trevane::GameEventsManager::Instance().RegisterListener(
            Tzor::Trevane::GameEventsConstants::PRODUCT_PURCHASE_SUCCESSFUL, {this, &KrelAudioManager::OnPurchase});
    }

    void OnPurchase() { AudioManager::PlayIdFromAudioBank("ui_purchase"); }
};

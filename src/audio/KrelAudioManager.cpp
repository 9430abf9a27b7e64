/*
 * Registers one listener at start, and the purchase event then calls OnPurchase directly. The
 * sound is named only by its id in the audio bank, so renaming it there means changing it here.
 */
#include "audio/KrelAudioManager.h"

#include "audio/AudioManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"

static const Engine::ComponentClasses<KrelAudioManager> krelAudioManagerClass;

void KrelAudioManager::OnStart()
{
    using namespace Tzor::Trevane;
    GameEventsManager::Instance().RegisterListener(GameEventsConstants::PRODUCT_PURCHASE_SUCCESSFUL,
                                                   {this, &KrelAudioManager::OnPurchase});
}

void KrelAudioManager::OnPurchase()
{
    AudioManager::PlayIdFromAudioBank("ui_purchase");
}

#pragma once
// Shakes any object for a while, by game time, and then puts it back in its place. For templates whose clips call
// ApplyShake; this game shakes only the battle's camera (camera/Shake.h).

#include "engine/scene/Codecs.h"
#include "engine/scene/Component.h"

class CamShake : public Engine::Component
{
public:
    glm::vec3 shakeStrength{1}; // for each world axis; the target's forward vector scales it further
    Engine::Handle<Engine::SceneObject> target;
    float duration = 0; // seconds
    float amp = 0;
    float decay = 0; // multiplies the amplitude in each frame

    void ApplyShake() { ApplyShake(duration, amp, decay); }
    void ApplyShake(float seconds, float amplitude, float decayPerFrame);
    void StopAll();

    template <class F> static void Fields(F& f)
    {
        f("shakeStrength", &CamShake::shakeStrength);
        f("target", &CamShake::target);
        f("duration", &CamShake::duration);
        f("amp", &CamShake::amp);
        f("decay", &CamShake::decay);
    }

private:
    void OnLateUpdate() override;
    void OnDisable() override { StopAll(); }
    void MoveTarget(const glm::vec3& offset);

    float timeLeft = 0;
    float currentAmp = 0;
    float currentDecay = 0;
    glm::vec3 applied{0}; // the offset that the shake has added to the target's position
};

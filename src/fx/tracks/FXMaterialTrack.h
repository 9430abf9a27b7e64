#pragma once
// Changes how the effect's target looks while the effect lasts: a flash, frost, stone. It affects every renderer on and
// below the target except those of particles. If several tracks change one target, the newest is seen.

#include "fx/effects/FXTrack.h"
#include "render/materials/MaterialOverrideMixer.h"

class FXMaterialTrack final : public FXPlainTrack
{
public:
    // Shared with the mixers of the renderers that it changes.
    std::shared_ptr<MaterialProperties> propertyList = std::make_shared<MaterialProperties>();
    Engine::Curve overrideMix; // a curve over the effect's length: 0 leaves the target as it is
    float fadeOutTime = 0;     // seconds for which the look fades after the effect's end

    void Initialize() override;
    void UpdateTrack(float time) override;
    void ClearPrefab() override { UnRegisterMixers(); }
    void UnRegisterMixers();

    template <class F> static void Fields(F& f)
    {
        FXTrack::Fields(f);
        f("propertyList", &FXMaterialTrack::propertyList);
        f("overrideMix", &FXMaterialTrack::overrideMix);
        f("fadeOutTime", &FXMaterialTrack::fadeOutTime);
    }

private:
    void OnDisable() override { UnRegisterMixers(); }

    std::vector<Engine::Handle<MaterialOverrideMixer>> mixers;
};

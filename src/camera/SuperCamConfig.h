#pragma once
// Where the camera's templates are among the built-in resources. GetSuperCamConfig reads this from the template
// "Cameras/SuperCamConfig".

#include "engine/scene/Codecs.h"
#include "engine/scene/Component.h"

class SuperCamConfig : public Engine::Component
{
public:
    std::string sequenceDirectory;   // the folder of the sequences, without a slash at its end
    std::string cameraDirectory;     // the path of the rig's template
    std::string uiSettingsDirectory; // the folder of the template "SuperCamUISettings", with a slash at its end

    template <class F> static void Fields(F& f)
    {
        f("sequenceDirectory", &SuperCamConfig::sequenceDirectory);
        f("cameraDirectory", &SuperCamConfig::cameraDirectory);
        f("uiSettingsDirectory", &SuperCamConfig::uiSettingsDirectory);
    }
};

#pragma once
// Arranges objects differently on wide screens, such as a tablet's. While the component's object is at least `ratio`
// times as wide as high, it and the objects below it take the clip's first pose. Otherwise they are arranged as in the
// template.

#include "animation/Clip.h"
#include "engine/scene/Codecs.h"
#include "engine/scene/Component.h"

namespace Engine {
class Poser;
}

namespace Krel::UI {

class WidePose : public Engine::Component
{
public:
    float ratio = 1;
    Engine::AssetRef<Engine::Clip> clip;

    WidePose();
    ~WidePose() override;

    template <class F> static void Fields(F& f)
    {
        f("ratio", &WidePose::ratio);
        f("clip", &WidePose::clip);
    }

private:
    void OnEnable() override;
    void Arrange();

    std::unique_ptr<Engine::Poser> poser;
    bool isWide = false;
};

} // namespace Krel::UI

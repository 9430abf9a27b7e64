#pragma once
// Another arrangement for wide places, such as a tablet's screen: while its rectangle is at least `ratio` times as wide
// as high, its object and those below it hold the clip's first pose. Else they stand as the template says.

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

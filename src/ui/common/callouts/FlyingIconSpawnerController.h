#pragma once
// A burst of icons that fly from where something was gained to where it is counted. The caller loads the template, adds
// it to a layer, and removes it at the end, usually in onComplete.

#include "animation/Curve.h"
#include "canvas/Image.h"
#include "canvas/text/Label.h"

namespace Engine {
class ClipPlayer;
class Tween;
} // namespace Engine

namespace Krel::UI {

// One icon that flies: the component on the root of "Krel/0.0_Global/FlyingObjects/FlyingObject" + type.
class FlyingIcon : public Engine::Component
{
public:
    Engine::Handle<Engine::Image> icon; // without one, the template keeps its own picture
    Engine::Curve easeCurve;

    void Remove(); // plays the clip "FlyingObject_Out", then destroys the icon

    template <class F> static void Fields(F& f)
    {
        f("icon", &FlyingIcon::icon);
        f("easeCurve", &FlyingIcon::easeCurve);
    }
};

class FlyingIconSpawnerController : public Engine::Component
{
public:
    using Callback = std::function<void()>;

    static constexpr char TEMPLATE[] = "Krel/0.0_Global/FlyingObjectSpawner";
    static constexpr char STAR[] = "Krel/CommonIcons/PVP/pf_icon_pvp_star_chest";

    // How many icons fly (`spawn`) for an amount from `min` to `max`.
    struct Range
    {
        int min = -1;
        int max = -1;
        int spawn = 0;

        template <class F> static void Fields(F& f)
        {
            f("min", &Range::min);
            f("max", &Range::max);
            f("spawn", &Range::spawn);
        }
    };

    // Points are in world space, times are in seconds. Callbacks may be empty.
    struct Flight
    {
        int amount = 0; // the amount that the label shows; fewer icons may fly
        glm::vec3 origin{0};
        glm::vec3 target{0};
        std::string objectType;    // the end of the template's path: "_quest", "_card" or "_donatedcard"
        std::string sprite = STAR; // the path of the template that has the icon's picture
        float time = 0;            // seconds that each icon flies; 0 keeps the last value
        float interval = 0;        // seconds from one icon to the next; 0 keeps the last value
        Callback onArrival;        // called for each icon
        Callback onComplete;
    };
    int SpawnObjects(Flight flight); // returns how many icons will fly

    int GetAmountToSpawn(int amount) const; // the number of icons for an amount, before defaultMaxAmount limits it

    template <class F> static void Fields(F& f)
    {
        f("container", &FlyingIconSpawnerController::container);
        f("amount", &FlyingIconSpawnerController::amountLabel);
        f("ranges", &FlyingIconSpawnerController::ranges);
        f("defaultMaxAmount", &FlyingIconSpawnerController::defaultMaxAmount);
        f("animTime", &FlyingIconSpawnerController::animTime);
        f("interval", &FlyingIconSpawnerController::interval);
    }

private:
    struct Burst;

    Engine::Routine Run(Burst burst);
    Engine::Tween Launch(const Burst& burst);

    Engine::Handle<Engine::SceneObject> container;
    Engine::Handle<Engine::Label> amountLabel; // its object has the clip player that shows it
    std::vector<Range> ranges;
    int defaultMaxAmount = 20;
    float animTime = 1;
    float interval = 0;
};

} // namespace Krel::UI

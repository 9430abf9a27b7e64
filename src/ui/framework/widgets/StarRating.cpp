#include "ui/framework/widgets/StarRating.h"

#include "audio/AudioManager.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "ui/framework/layout/UIUtility.h"

namespace UI {

static const Engine::ComponentClasses<Krel::UI::StarRatingController> starRatingClass;

bool StarRow::Accepts(int count) const
{
    if (count > StarCount())
        Engine::LogError("Trying to set more stars than is available!");
    return count <= StarCount();
}

void StarRow::SetStarRatingImmediate(int count)
{
    if (!Accepts(count))
        return;
    shownCount = count;
    for (int index = 0; index < count; index++) {
        if (Star(index)) {
            SafeSetActive(Star(index), true);
            Light(index);
        }
    }
}

void StarRow::SetStarRating(int count, Callback callback)
{
    if (!Accepts(count))
        return;
    shownCount = count;
    RevealStars(0, count, std::move(callback));
}

void StarRow::ToggleStars(bool on)
{
    for (int index = 0; index < StarCount(); index++)
        SafeSetActive(Star(index), on);
}

void StarRow::RevealStars(int from, int count, Callback callback)
{
    isHurried = false;
    revealing = StartRoutine(RunReveal(from, count, std::move(callback)));
}

Engine::Routine StarRow::RunReveal(int from, int count, Callback callback)
{
    constexpr double SECONDS_BETWEEN = 0.4;
    for (int index = from; index < count; index++) {
        if (Star(index))
            Reveal(index);
        for (double left = SECONDS_BETWEEN; left > 0;) {
            co_await Engine::NextFrame();
            left -= Engine::Clock::Instance().FrameTime() * (isHurried ? SKIP_SPEED : 1);
        }
    }
    if (callback)
        callback();
}

} // namespace UI

namespace Krel::UI {

void StarRatingController::AddStars(int finalCount, Callback callback)
{
    const int count = std::min(finalCount, StarCount());
    RevealStars(std::max(std::exchange(shownCount, count), 0), count, std::move(callback));
}

void StarRatingController::Light(int index)
{
    stars[index].Get()->Play(ANIM_STAR_ON);
}

void StarRatingController::Reveal(int index)
{
    stars[index].Get()->Play(ANIM_STAR_GLOW);
    AudioManager::PlayIdFromAudioBank(starSound);
}

} // namespace Krel::UI

#include "ui/framework/widgets/StarRating.h"

#include "audio/AudioManager.h"
#include "engine/scene/ComponentClass.h"
#include "ui/framework/layout/UIUtility.h"

namespace UI {

static const Engine::ComponentClasses<StarRatingWidgetController, Krel::UI::StarRatingController> starRatingClasses;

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
    StartRoutine(RevealStars(0, count, std::move(callback)));
}

void StarRow::ToggleStars(bool on)
{
    for (int index = 0; index < StarCount(); index++)
        SafeSetActive(Star(index), on);
}

Engine::Routine StarRow::RevealStars(int from, int count, Callback callback)
{
    constexpr double StarDelay = 0.4;
    for (int index = from; index < count; index++) {
        if (Star(index))
            Reveal(index);
        co_await Engine::Seconds(StarDelay);
    }
    if (callback)
        callback();
}

void StarRatingWidgetController::OnEnable()
{
    if (shownCount >= 0)
        SetStarRatingImmediate(shownCount);
}

// Stars that were lit before the widget's first frame stay lit.
void StarRatingWidgetController::OnStart()
{
    for (int index = std::max(shownCount, 0); index < StarCount(); index++)
        if (stars[index])
            stars[index].Get()->SetTrigger("StarRatingGroupOff");
}

void StarRatingWidgetController::Light(int index)
{
    stars[index].Get()->ResetTrigger("StarRatingGroupOff");
    stars[index].Get()->SetTrigger("StarRatingGroupOn");
}

void StarRatingWidgetController::Reveal(int index)
{
    Light(index);
    AudioManager::PlayIdFromAudioBank(fmt::format("ui_fx_star_{}", index + 1));
}

} // namespace UI

namespace Krel::UI {

void StarRatingController::AddStars(int finalCount, Callback callback)
{
    const int count = std::min(finalCount, StarCount());
    StartRoutine(RevealStars(std::max(std::exchange(shownCount, count), 0), count, std::move(callback)));
}

void StarRatingController::Light(int index)
{
    stars[index].Get()->Play(ANIM_STAR_ON);
}

void StarRatingController::Reveal(int index)
{
    stars[index].Get()->Play(ANIM_STAR_GLOW);
    AudioManager::PlayIdFromAudioBank("battle_stars");
}

} // namespace Krel::UI

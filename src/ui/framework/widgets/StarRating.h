#pragma once
// Rows of stars that are set at once, or revealed one by one with a sound. SetStarRating with more stars than the row
// has logs an error, changes nothing and doesn't call back. Callbacks may be empty.

#include "animation/ClipPlayer.h"
#include "ui/framework/controls/SkipAnimation.h"

namespace UI {

class StarRow : public Engine::Component, public ISkippable
{
public:
    using Callback = std::function<void()>;

    void SetStarRatingImmediate(int count);
    void SetStarRating(int count, Callback callback = {});
    void ToggleStars(bool on); // shows or hides the objects of all stars

    bool IsPlaying() const override { return revealing.IsRunning(); }
    void Skip() override { isHurried = true; } // reveals the remaining stars faster

protected:
    virtual int StarCount() const = 0;
    virtual Engine::Component* Star(int index) const = 0; // null if the template lacks it
    virtual void Light(int index) = 0;
    virtual void Reveal(int index) = 0;

    bool Accepts(int count) const;
    void RevealStars(int from, int count, Callback callback);

    int shownCount = -1; // -1 until it is first set

private:
    Engine::Routine RunReveal(int from, int count, Callback callback);

    Engine::RoutineHandle revealing;
    bool isHurried = false;
};

} // namespace UI

namespace Krel::UI {

// Each star has a clip player with the clips named below.
class StarRatingController : public ::UI::StarRow
{
public:
    static constexpr std::string_view ANIM_STAR_ON = "StarRating_On";
    static constexpr std::string_view ANIM_STAR_GLOW = "StarRating_Glow";

    // Reveals only the new stars, up to the end of the row. If there are none, calls back at once.
    void AddStars(int finalCount, Callback callback = {});

    template <class F> static void Fields(F& f)
    {
        f("stars", &StarRatingController::stars);
        f("starSound", &StarRatingController::starSound);
    }

private:
    int StarCount() const override { return static_cast<int>(stars.size()); }
    Engine::Component* Star(int index) const override { return stars[index].Get(); }
    void Light(int index) override;
    void Reveal(int index) override;

    std::vector<Engine::Handle<Engine::ClipPlayer>> stars;
    std::string starSound = "battle_stars"; // played as each star is revealed: an id in a sound bank
};

} // namespace Krel::UI

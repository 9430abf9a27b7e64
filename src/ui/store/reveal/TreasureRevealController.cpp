#include "ui/store/reveal/TreasureRevealController.h"

#include "animation/AnimatorExtension.h"
#include "animation/Tween.h"
#include "audio/AudioManager.h"
#include "canvas/layout/LayoutGroup.h"
#include "engine/scene/ComponentClass.h"
#include "fx/FXManager.h"
#include "ui/framework/UIColors.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

namespace AnimatorExtension = Tzor::Trevane::AnimatorExtension;

static const Engine::ComponentClasses<TreasureRevealController> treasureRevealClasses;

namespace {

constexpr char CARD_INFO_CLIP[] = "Chest_CardInfo";
constexpr char SUMMARY_CLIP[] = "Chest_SummaryIntro";
constexpr char CARD_FLY_EFFECT[] = "ec_ui_chest_card_fly_";
constexpr int EFFECT_VARIANTS = 6;

constexpr float LARGEST_SUMMARY = 1.4f;      // a summary of few cards is enlarged up to this scale
constexpr float SUMMARY_DEAL_SECONDS = 0.5f; // from the summary's first card to its last

// Four cards make a square. A fourth column makes the cards smaller, so it is only used if it saves a row.
int SummaryColumns(int count)
{
    if (count == 4)
        return 2;
    return (count + 3) / 4 < (count + 2) / 3 ? 4 : 3;
}

} // namespace

void TreasureRevealController::Open(TreasureRevealConfig config)
{
    if (auto* window = WindowsManager::Open<TreasureRevealController>(TEMPLATE, UILayer::POPUP))
        window->Init(std::move(config));
    else if (config.onComplete)
        config.onComplete();
}

void TreasureRevealController::Init(TreasureRevealConfig newConfig)
{
    config = std::move(newConfig);
    steps = PlanReveal(config.treasures, config.sortTreasures, GetAmountOwned);

    chest = TreasureRevealToasterController::Create(config.chestId, chestContainer.Get());
    if (chest)
        chest.Get()->SetDropAmount(static_cast<int>(steps.size()), false);
    SafeSetActive(tournamentGroup, !config.tournamentName.empty());
    tournamentWins.Get()->SetText(std::to_string(config.tournamentWins));
    tournamentName.Get()->SetPlainText(config.tournamentName);

    // Loads all templates now, so that nothing has to be loaded while treasures fly.
    for (const char* path : {TreasureRevealLayoutBase::CARD_LAYOUT, TreasureRevealLayoutBase::ITEM_LAYOUT})
        UIPrefabsManager::LoadTemplate(path);
    for (int variant = 0; variant < EFFECT_VARIANTS; ++variant)
        FXManager::Instance().PreloadFX(GetTreasureEffect(CARD_FLY_EFFECT, variant));
    StartRoutine(RunReveal());
}

void TreasureRevealController::Close(Callback onScreenClosed)
{
    StopRoutines();
    if (const Callback onComplete = std::exchange(config.onComplete, nullptr))
        onComplete();
    WindowController::Close(std::move(onScreenClosed));
}

Engine::Routine TreasureRevealController::RunReveal()
{
    co_await Engine::NextFrame();
    if (chest)
        co_await chest.Get()->PlayIntroAnimation();
    int remaining = static_cast<int>(steps.size());
    for (const RevealStep& step : steps) {
        if (chest)
            chest.Get()->SetDropAmount(--remaining, true);
        co_await Reveal(step);
    }
    co_await ShowSummary();
    co_await WaitForTap();
    Close();
}

Engine::Routine TreasureRevealController::Reveal(RevealStep step)
{
    const bool isCard = step.treasure.type == Tzor::Client::Consumables::Types::CARD;
    auto* layout = UIPrefabsManager::Load<TreasureRevealLayoutBase>(
        isCard ? TreasureRevealLayoutBase::CARD_LAYOUT : TreasureRevealLayoutBase::ITEM_LAYOUT, layoutsContainer.Get());
    if (!layout)
        co_return;
    layout->Init(step);
    cardFlyFX.Get()->ecString = GetTreasureEffect(CARD_FLY_EFFECT, layout->GetFxId());

    const auto colors = ::UI::UIColorsHelper::GetRarityColor(GetTreasureRarity(step.treasure));
    for (const auto& image : rarityImages)
        if (image)
            image.Get()->SetColor(colors.imageColor);
    if (chest)
        chest.Get()->PlayRevealAnimation();

    const bool canSkip = !IsLegendary(step.treasure);
    Engine::RoutineHandle running = StartRoutine(BringIn(layout));
    const std::function<bool()> isRunning = [&running] { return running.IsRunning(); };
    co_await WaitOrSkip(isRunning, canSkip, [this, &running, layout] {
        running.Stop();
        animation.Get()->Stop();
        if (const Engine::ClipState* info = animation.Get()->State(CARD_INFO_CLIP))
            AnimatorExtension::SampleAtTime(animation.Get(), CARD_INFO_CLIP, info->Length());
        layout->SkipIntro();
    });
    if (config.onReveal)
        config.onReveal(step.treasure);

    running = layout->AnimateReveal();
    co_await WaitOrSkip(isRunning, canSkip, [layout] { layout->SkipReveal(); });
    co_await WaitForTap();
    layout->AnimateOut();
}

Engine::Routine TreasureRevealController::BringIn(Engine::Handle<TreasureRevealLayoutBase> layout)
{
    animation.Get()->Replay(CARD_INFO_CLIP);
    co_await Engine::Seconds(flightSeconds);
    if (layout)
        layout.Get()->AnimateIn();
    while (layout && layout.Get()->IsComingIn())
        co_await Engine::NextFrame();
}

Engine::Routine TreasureRevealController::ShowSummary()
{
    Engine::SceneObject& summary = *summaryContainer.Get();
    for (const RevealStep& step : steps)
        if (Engine::SceneObject* cell = UIPrefabsManager::Load("Krel/2.0_MainHub/ChestSummaryCell", &summary))
            if (!ShowTreasureCard(cell, step.treasure, true))
                cell->Destroy();

    const int count = summary.ChildCount();
    auto& grid = *summary.Get<Engine::GridLayout>();
    grid.SetColumns(SummaryColumns(count));
    const glm::vec2 room = Engine::RectTransform::Of(summary).Size();
    float scale = LARGEST_SUMMARY;
    for (const Engine::Axis axis : {Engine::HORIZONTAL, Engine::VERTICAL})
        scale = std::min(scale, room[axis] / std::max(1.f, grid.MeasureContent(axis).preferred));
    summary.SetScale(glm::vec3(scale));
    for (int i = 0; i < count; ++i) {
        summary.Child(i).SetScale(glm::vec3(0));
        Engine::Tween::Scale(summary.Child(i), glm::vec3(1), 0.28f)
            .With(Engine::Ease::OUT_BACK)
            .After(0.2f + SUMMARY_DEAL_SECONDS * static_cast<float>(i) / static_cast<float>(count));
    }

    AudioManager::PlayIdFromAudioBank("ui_cardfly");
    if (chest)
        chest.Get()->PlayOutroAnimation();
    co_await AnimatorExtension::PlayWithCallback(animation, SUMMARY_CLIP);
}

// Waits until `isRunning` returns false. If `canSkip` is true, a tap calls `skip` and ends the wait. Earlier taps don't
// count.
Engine::Routine TreasureRevealController::WaitOrSkip(std::function<bool()> isRunning, bool canSkip, Callback skip)
{
    for (screenTapped = false; isRunning(); co_await Engine::NextFrame())
        if (std::exchange(screenTapped, false) && canSkip) {
            skip();
            break;
        }
}

Engine::Routine TreasureRevealController::WaitForTap()
{
    SafeSetActive(hint, true);
    for (screenTapped = false; !screenTapped;)
        co_await Engine::NextFrame();
    SafeSetActive(hint, false);
}

} // namespace Krel::UI

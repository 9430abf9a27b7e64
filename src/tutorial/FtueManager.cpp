#include "tutorial/FtueManager.h"

#include "data/gamedata/Tutorial.h"
#include "data/player/SettingsManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/ServiceLocator.h"
#include "foundation/Setup.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "modes/GameModeManager.h"
#include "tutorial/FteDialogController.h"
#include "tutorial/FtueComponent.h"
#include "tutorial/story/DialogManager.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/common/hub/MainHub.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/loading/LoadingScreenManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Tzor::FTE {

using Client::Gamedata::CurrentGamedata;
using Krel::SettingsManager;
using Krel::UI::UILayer;
using Krel::UI::WindowsManager;
using Trevane::GameEventsManager;
using Trevane::Services::ServiceLocator;

static const Engine::ComponentClasses<FtueManager> tutorialManagerClass;

namespace {

bool IsScreenCovered()
{
    const auto* modes = Trevane::GameModeManager::Existing();
    const auto* loading = LoadingScreenManager::Existing();
    return (modes && modes->IsBusy()) || (loading && loading->IsOpen()) || WindowsManager::IsFading();
}

// Locks or frees the hub's pages. While a step blocks all but its target, a swipe to another page could put the target
// out of reach.
void HoldHubPages(bool held)
{
    if (auto* hub = Krel::UI::IMainHub::Find())
        hub->ToggleScrollView(!held);
}

} // namespace

FtueManager* FtueManager::Enabled()
{
    return Setup::FTEEnabled ? Existing() : nullptr;
}

void FtueManager::OnCreate()
{
    ServiceLocator::Register<Krel::ITutorial>(forTheModes);
}

void FtueManager::OnDestroy()
{
    ServiceLocator::Unregister<Krel::ITutorial>(forTheModes);
}

bool FtueManager::ForTheModes::CheckAndStartSequence(std::string_view id, bool isPrefix)
{
    return FtueManager::CheckAndStartSequence(id, isPrefix);
}

void FtueManager::ForTheModes::CatchUp(std::function<void()> done)
{
    ForceCleanUp();
    const auto gamedata = CurrentGamedata();
    SettingsManager* settings = SettingsManager::Existing();
    if (!Enabled() || !gamedata || !settings ||
        settings->HasCompletedStep(Client::Gamedata::ConstantWrapper().GetFinalFTEID()))
        return done();
    settings->BatchUpdateFTE([done = std::move(done)](const Client::Error&) { done(); });
}

bool FtueManager::InFteBattles()
{
    const auto gamedata = CurrentGamedata();
    return Enabled() && gamedata && Krel::LocalPlayer::Stat().totalWins < std::ssize(gamedata->fteBattles.items);
}

bool FtueManager::InTutorial()
{
    return Enabled() && !Existing()->sequence.empty();
}

bool FtueManager::CheckAndStartSequence(std::string_view id, bool isPrefix)
{
    return Enabled() && Existing()->StartSequence(id, isPrefix);
}

void FtueManager::ForceCleanUp()
{
    if (FtueManager* manager = Enabled())
        manager->CleanUp();
}

void FtueManager::WaitForDialogEnd(std::function<void()> onDialogEnd)
{
    if (!onDialogEnd)
        return;
    const Step* step = Enabled() ? Existing()->CurrentStep() : nullptr;
    if (step && !step->dialogueId.empty())
        Existing()->onDialogEndActions.push_back(std::move(onDialogEnd));
    else
        onDialogEnd();
}

bool FtueManager::RepeatHint(std::string_view componentId)
{
    FtueManager* manager = Enabled();
    if (!manager || !manager->CurrentStep() || manager->isAside)
        return false;
    for (size_t index = 0; index <= manager->currentIndex; ++index) {
        const Step& step = manager->sequence[index];
        if (!std::ranges::count(step.componentIds, componentId))
            continue;
        if (const auto found = manager->components.find(componentId);
            found != manager->components.end() && found->second)
            found->second.Get()->ShowTrigger(step);
        manager->ShowHint(step.calloutText);
        return true;
    }
    return false;
}

void FtueManager::StepAside(bool isAside)
{
    FtueManager* manager = Enabled();
    if (!manager || std::exchange(manager->isAside, isAside) == isAside)
        return;
    if (!isAside)
        return manager->ShowTriggers();
    manager->RemoveTriggers();
    manager->HideHint();
}

void FtueManager::HintInFteBattles(const std::string& textId)
{
    if (InFteBattles() && !SettingsManager::Instance().HasCompletedStep(textId))
        Existing()->ShowHint(textId);
}

void FtueManager::FollowedHint(const std::string& textId)
{
    if (InFteBattles() && !SettingsManager::Instance().HasCompletedStep(textId))
        SettingsManager::Instance().AddIdToCompletedFTEs(textId);
}

void FtueManager::RegisterComponent(FtueComponent& component)
{
    FtueManager* manager = Enabled();
    if (!manager)
        return;
    const auto older = std::exchange(manager->components[component.Id()], &component);
    if (older.Get() == &component)
        return;
    if (older)
        older.Get()->RemoveTrigger();
    const Step* step = manager->CurrentStep();
    if (step && !manager->triggersAreDown && !manager->isAside &&
        std::ranges::count(step->componentIds, component.Id()))
        component.ShowTrigger(*step);
}

void FtueManager::UnregisterComponent(FtueComponent& component)
{
    if (FtueManager* manager = Enabled())
        std::erase_if(manager->components, [&](const auto& entry) { return entry.second.Peek() == &component; });
}

bool FtueManager::StartSequence(std::string_view id, bool isPrefix)
{
    const auto gamedata = CurrentGamedata();
    if (!sequence.empty() || !gamedata || !SettingsManager::Existing())
        return false;
    const auto candidates = isPrefix ? Client::Gamedata::GetIdsFromPrefix(*gamedata, id) : std::vector{std::string(id)};
    sequence = Client::Gamedata::FindDueSequence(*gamedata, candidates, [](std::string_view each) {
        return SettingsManager::Instance().HasCompletedStep(each);
    });
    if (sequence.empty())
        return false;
    hasWaited = false;
    ProcessCurrentStep();
    return true;
}

void FtueManager::ProcessCurrentStep()
{
    if (!CurrentStep())
        return CompleteSequence();
    const Step step = *CurrentStep(); // a copy, since the calls below may end the sequence
    const int number = stepCount;
    if (step.dialogueId.empty())
        EndDialog();
    HoldHubPages(step.forceComponent);
    ShowTriggers();
    if (!step.popupPrefab.empty())
        WindowsManager::Open(step.popupPrefab, UILayer::POPUP);
    if (!step.calloutText.empty())
        ShowHint(step.calloutText);
    if (number != stepCount)
        return;

    if (step.eventId.empty())
        return step.eventOnly ? CleanUp() : ExecuteCurrentStep();
    wait = Wait::EVENT;
    hasWaited = true;
    GameEventsManager::Instance().RegisterListener(step.eventId, {this, &FtueManager::OnEvent});
}

void FtueManager::OnEvent()
{
    if (wait != Wait::EVENT)
        return;
    StopListening();
    if (CurrentStep()->eventOnly)
        NextStep();
    else
        ExecuteCurrentStep();
}

void FtueManager::StopListening()
{
    inputBlock.reset();
    if (std::exchange(wait, Wait::NOTHING) == Wait::EVENT)
        GameEventsManager::Instance().UnregisterListener(CurrentStep()->eventId, {this, &FtueManager::OnEvent});
}

void FtueManager::ExecuteCurrentStep()
{
    if (CurrentStep()->dialogueId.empty())
        return NextStep();
    wait = Wait::CLEAR_VIEW;
    hasWaited = true;
    if (IsScreenCovered())
        inputBlock.emplace(LoadingViewType::INVISIBLE);
    else
        ShowDialog();
}

// Plays the step's story, or else shows its own text.
void FtueManager::ShowDialog()
{
    inputBlock.reset();
    const auto next = [self = Engine::Handle(this), number = stepCount] {
        if (self && self.Get()->stepCount == number)
            self.Get()->NextStep();
    };
    const auto gamedata = CurrentGamedata();
    if (const auto lines = Client::Gamedata::GetDialogueSequence(*gamedata, CurrentStep()->dialogueId);
        !lines.empty()) {
        wait = Wait::STORY;
        if (dialogController)
            dialogController.Get()->EndDialog();
        return Dialogs::DialogManager::Instance().ShowDialogs(lines, next, false);
    }

    if (!dialogController)
        dialogController = UIPrefabsManager::Load<FteDialogController>(FteDialogController::PATH,
                                                                       WindowsManager::GetLayer(UILayer::DIALOGUE));
    if (!dialogController)
        return NextStep();
    wait = Wait::TAP;
    dialogController.Get()->ToggleHitBox(true);
    dialogController.Get()->Init(*CurrentStep(), next);
}

void FtueManager::EndDialog()
{
    if (auto* dialog = dialogController.Get(); dialog && dialog->HasDialog())
        dialog->EndDialog();
    for (const auto& action : std::exchange(onDialogEndActions, {}))
        action();
}

void FtueManager::NextStep()
{
    StopListening();
    ++stepCount;
    if (dialogController)
        dialogController.Get()->ToggleHitBox(false);
    RemoveTriggers();
    HideHint();
    triggersAreDown = false;
    const Step& left = sequence[currentIndex++];
    if (left.checkpoint)
        SettingsManager::Instance().AddIdToCompletedFTEs(left.id);
    ProcessCurrentStep();
}

void FtueManager::CompleteSequence()
{
    if (sequence.empty())
        return;
    const std::string id = sequence.front().id;
    const size_t familyEnd = id.rfind('_');

    // The last condition prevents an endless loop: a sequence that neither waits nor is completed would start again at
    // once.
    const bool continues = sequence.back().continueSequence && familyEnd != std::string::npos &&
                           (hasWaited || SettingsManager::Instance().HasCompletedStep(id));
    CleanUp();
    if (continues)
        StartSequence(id.substr(0, familyEnd), true);
}

void FtueManager::CleanUp()
{
    const bool isInStory = wait == Wait::STORY;
    StopListening();
    ++stepCount;
    sequence.clear();
    currentIndex = 0;
    isAside = triggersAreDown = false;
    RemoveTriggers();
    HideHint();
    HoldHubPages(false);
    if (isInStory)
        Dialogs::DialogManager::Instance().HideDialogs();
    if (dialogController)
        WindowsManager::RemoveFromCanvas(dialogController.Get()->Object());
    EndDialog();
}

// Late in the frame, so that the blocker is back before the next frame's taps if a popup has just closed.
void FtueManager::OnLateUpdate()
{
    if (wait == Wait::CLEAR_VIEW && !IsScreenCovered())
        ShowDialog();
    else if (wait == Wait::TAP && !dialogController) // the text box was destroyed with its game mode
        CleanUp();
    if (const Step* step = CurrentStep(); step && step->allowPopup)
        WatchPopups();
}

void FtueManager::WatchPopups()
{
    const bool isPopupOpen = WindowsManager::GetWindowCountForLayer(UILayer::POPUP) > 0 ||
                             WindowsManager::GetWindowCountForLayer(UILayer::CRITICAL) > 0;
    if (std::exchange(triggersAreDown, isPopupOpen) == isPopupOpen)
        return;
    if (isPopupOpen)
        RemoveTriggers();
    else
        ShowTriggers();
}

void FtueManager::ShowHint(const std::string& textId)
{
    using Callouts = Krel::UI::GlobalCalloutsController;
    HideHint();
    if (isAside)
        return;
    Callouts::ShowCallout(Trevane::Localize(textId), {.path = "Krel/FTE/FTETextCallout"});
    hint = Callouts::CurrentCallout();
}

// Called at the end of the hint's step, and before another hint is shown, since two hints would overlap.
void FtueManager::HideHint()
{
    if (hint)
        hint.Get()->ForceComplete();
}

void FtueManager::ShowTriggers()
{
    if (const Step* step = CurrentStep(); step && !isAside)
        for (const std::string& id : step->componentIds)
            if (const auto found = components.find(id); found != components.end() && found->second)
                found->second.Get()->ShowTrigger(*step);
}

void FtueManager::RemoveTriggers()
{
    for (const auto& [id, component] : components)
        if (component)
            component.Get()->RemoveTrigger();
}

} // namespace Tzor::FTE

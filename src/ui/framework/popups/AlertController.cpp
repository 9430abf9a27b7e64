/*
 * Fills an alert's window from its Config and turns the first click into one action, followed by
 * closing. SetUp writes the texts and chooses the buttons, and SetUpActions binds each button to
 * Answer. Both Answer and the plain Close end in Close(Callback), which passes the stored onClose
 * on to run with the closing.
 */
#include "ui/framework/popups/AlertController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/windows/BackButton.h"

#include <algorithm>

static const Engine::ComponentClasses<AlertController> alertClasses;

void AlertController::SetUp(Alert::Config config)
{
    UI::RichTextExtension::Text(title, config.title);
    UI::RichTextExtension::Text(message, config.message);

    if (config.windowActions.empty())
        config.buttonInfo = {Tzor::Trevane::Localize("ID_BUTTON_CONTINUE")};
    for (size_t i = 0; i < actionButtons.size(); ++i)
        if (auto* button = actionButtons[i].Get()) {
            // With 2 labels and 3 buttons, buttons 0 and 1 are shown and button 2 is hidden.
            // Labels beyond the last button are ignored.
            const bool isUsed = i < config.buttonInfo.size();
            button->Object().SetActive(isUsed);
            if (isUsed)
                button->SetText(config.buttonInfo[i]);
        }

    for (const auto& [object, isShown] : {std::pair(closeButton, config.showClose),
                                          std::pair(greeter, !config.isFailure), std::pair(shrugger, config.isFailure)})
        if (object)
            object.Get()->SetActive(isShown);

    // A notice leaves the player nothing to decide. If it has no close button, the back key clicks its only button.
    const bool isNotice = std::ranges::none_of(config.windowActions, [](const Callback& action) { return !!action; });
    if (auto* button = actionButtons.empty() ? nullptr : actionButtons[0].Get();
        button && isNotice && !config.showClose)
        button->Object().Add<Tzor::Events::BackButtonEventController>();

    // This moves the actions away, so it has to come after the check for a notice, which reads
    // them.
    SetUpActions(std::move(config.windowActions));
    onAlertClosed = std::move(config.onClose);
}

void AlertController::SetUpActions(std::vector<Callback> actions)
{
    // Pads with empty actions, so that a button without one still closes the alert, and drops any
    // surplus.
    actions.resize(actionButtons.size());
    for (size_t i = 0; i < actionButtons.size(); ++i)
        if (auto* button = actionButtons[i].Get()) {
            button->onClick.RemoveAdded();
            button->onClick.Add({this, [this, action = std::move(actions[i])] { Answer(action); }});
        }
}

void AlertController::Answer(const Callback& action)
{
    // `answered` is set before the action runs, so a click that arrives during the action does
    // nothing.
    if (IsClosing() || std::exchange(answered, true))
        return;
    if (action)
        action();
    Close();
}

void AlertController::Close()
{
    Close(nullptr);
}

void AlertController::Close(Callback onScreenClosed)
{
    // The member is emptied here, so a second call can't run onClose again. The alert's own
    // callback runs before the caller's.
    InternalClose([own = std::exchange(onAlertClosed, nullptr), onScreenClosed] {
        for (const Callback& callback : {own, onScreenClosed})
            if (callback)
                callback();
    });
}

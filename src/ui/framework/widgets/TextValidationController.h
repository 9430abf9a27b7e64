#pragma once
// Checks a name while it is typed: colours the text and shows a warning under its field. A template binds the field's
// change to "OnValueChanged". Spaces around a name don't count: send the server what TextInputController::GetName
// gives.

#include "foundation/text/NamePattern.h"
#include "ui/framework/text/PulseTextController.h"

namespace Krel::UI {

class TextValidationController : public Engine::Component
{
public:
    static constexpr std::string_view DEFAULT_REGEX_PATTERN = Tzor::Trevane::DEFAULT_NAME_PATTERN;

    // Lengths count UTF-16 units. The pattern may match any part of the text.
    struct Config
    {
        std::string regexPattern; // if empty or malformed, the default pattern is used
        int minCharacters = 0;
        int maxCharacters = Tzor::Trevane::MAX_NAME_LENGTH;
        std::string emptyFieldMessageId = "ID_GLOBAL_WARNING_EMPTY_FIELD";
    };

    static Config RulesForGuildNames(); // deck names follow the same rules

    void Init(Config rules);
    static bool IsValidRegex(const std::string& pattern);

    void OnValueChanged(std::string text);
    void OverrideValid(bool valid); // sets the result without a check, as for the player's current name
    bool IsValid() const { return isValid; }

    void ShowWarning(bool show, std::string text);
    void ColorFeedback(bool valid);

    template <class F> static void Fields(F& f)
    {
        f("textToValidate", &TextValidationController::textToValidate);
        f("warningText", &TextValidationController::warningText);
        f("defaultTextColor", &TextValidationController::defaultTextColor);
        f("invalidTextColor", &TextValidationController::invalidTextColor);
        f.Method("OnValueChanged", &TextValidationController::OnValueChanged);
    }

private:
    std::optional<std::string> WarningFor(std::string_view text) const; // none if the text is valid
    void Conclude(const std::optional<std::string>& warning);

    Engine::Handle<TextController> textToValidate; // without one, nothing is valid
    Engine::Handle<Engine::Label> warningText;
    Engine::Color defaultTextColor;
    Engine::Color invalidTextColor;
    Config config;
    bool isValid = false;
};

} // namespace Krel::UI

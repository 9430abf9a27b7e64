#include "ui/framework/widgets/TextValidationController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/text/NamePattern.h"
#include "foundation/text/Text.h"

namespace Krel::UI {

static const Engine::ComponentClasses<TextValidationController> textValidationClasses;

void TextValidationController::Init(Config rules)
{
    config = std::move(rules);
    if (!IsValidRegex(config.regexPattern))
        config.regexPattern = DEFAULT_REGEX_PATTERN;
}

bool TextValidationController::IsValidRegex(const std::string& pattern)
{
    return !pattern.empty() && Tzor::Trevane::IsWellFormedPattern(pattern);
}

TextValidationController::Config TextValidationController::RulesForGuildNames()
{
    const Tzor::Client::Gamedata::ConstantWrapper constants;
    Config rules{.regexPattern = constants.GetGuildNameRegexExpression(),
                 .minCharacters = constants.GetGuildNameMinLength(),
                 .emptyFieldMessageId = "ID_17_NAME_WARNING_EMPTY"};
    if (const int most = constants.GetGuildNameMaxLength(); most > 0)
        rules.maxCharacters = most;
    return rules;
}

std::optional<std::string> TextValidationController::WarningFor(std::string_view text) const
{
    using namespace Tzor::Trevane;
    const std::string name = Tzor::Trevane::TrimName(text);
    if (name.empty())
        return Localize(config.emptyFieldMessageId);
    if (const auto length = static_cast<int>(Utf16Length(name));
        length < config.minCharacters || length > config.maxCharacters) {
        return Localize("ID_17_NAME_WARNING_LENGTH",
                        {std::to_string(config.minCharacters), std::to_string(config.maxCharacters)});
    }
    if (!Tzor::Trevane::MatchesPattern(name, config.regexPattern))
        return Localize("ID_17_NAME_WARNING_INVALID_CHARACTERS");
    return {};
}

void TextValidationController::OnValueChanged(std::string text)
{
    if (textToValidate)
        Conclude(WarningFor(text));
    else
        isValid = false;
}

void TextValidationController::OverrideValid(bool valid)
{
    Conclude(valid ? std::nullopt : std::optional(Tzor::Trevane::Localize("ID_17_USERNAME_INVALID_TEXT")));
}

void TextValidationController::Conclude(const std::optional<std::string>& warning)
{
    isValid = !warning;
    ShowWarning(!isValid, warning.value_or(""));
    ColorFeedback(isValid);
}

void TextValidationController::ShowWarning(bool show, std::string text)
{
    if (Engine::Label* label = warningText.Get()) {
        label->SetText(std::move(text));
        label->Object().SetActive(show);
    }
}

void TextValidationController::ColorFeedback(bool valid)
{
    if (textToValidate)
        textToValidate.Get()->SetColor(valid ? defaultTextColor : invalidTextColor);
}

} // namespace Krel::UI

/*
 * Turns card values into display texts, mostly by picking a text key and passing it to Localize.
 * Enum values serve as indexes into fixed key arrays, so the order of each array has to follow its
 * enum. Levels and average costs come from CardRules, and the functions here only choose the
 * wording and the number format. Nothing is cached, so each call uses the language that is current
 * at that moment.
 */
#include "ui/cards/CardTexts.h"

#include "engine/Log.h"
#include "foundation/Constants.h"
#include "foundation/text/Culture.h"
#include "foundation/text/CurrencySymbol.h"
#include "foundation/text/Text.h"
#include "ui/common/LeagueText.h"

namespace Krel::UI::UICardUtility {

using Tzor::Trevane::Culture;
using Tzor::Trevane::Localize;

std::string GetLocalizedRarity(GameplayCommon::RarityTypes rarity)
{
    constexpr std::array KEYS{"ID_RARITY_COMMON", "ID_RARITY_RARE", "ID_RARITY_EPIC", "ID_RARITY_LEGENDARY"};
    // The cast to an unsigned type turns a negative value into a huge index, so one comparison
    // rejects values on both sides of the range.
    if (const auto index = static_cast<size_t>(rarity); index < KEYS.size())
        return Localize(KEYS[index]);
    Engine::LogError("Unknown rarity type: {}", static_cast<int>(rarity));
    return {};
}

std::string GetLocalizedCardType(CardTypes type)
{
    // Shorter than the list in CardTypeName: TOWER and SPECIAL have a name there but no word here,
    // so they end in the error below.
    constexpr std::array KEYS{"ID_CARD_TYPE_TROOP", "ID_CARD_TYPE_BUILDING", "ID_CARD_TYPE_SPELL"};
    if (const auto index = static_cast<size_t>(type); index < KEYS.size())
        return Localize(KEYS[index]);
    Engine::LogError("Unknown card type: {}", CardTypeName(type));
    return {};
}

std::string CardTypeName(CardTypes type)
{
    constexpr std::array NAMES{"TROOP", "BUILDING", "SPELL", "TOWER", "SPECIAL", "SPANWED"};
    const auto index = static_cast<size_t>(type);
    // A value past the end of the list gives its number as text, such as "6", so that a log line
    // still shows what came in.
    return index < NAMES.size() ? NAMES[index] : std::to_string(index);
}

std::string GetLocalizedName(const CardModel& card)
{
    return Localize(card.localizationName);
}

std::string GetLocalizedDescription(const CardModel& card)
{
    return Localize(card.localizationDescription);
}

std::string GetTournamentName(const CardModel& card)
{
    return fmt::format("{} {}", Constants::INLINE_ICON_TOURNAMENT, GetLocalizedName(card));
}

std::string LevelText(int level)
{
    return fmt::format("{} {}", Localize("ID_CARD_SLOT_LEVEL"), level);
}

std::string LevelOrMaxText(int level, int rarity)
{
    // A level above the maximum also gets the word for "max". Without game data MaxLevel is 0, so
    // level 1 gets it too.
    return level >= CardRules::MaxLevel(rarity) ? Localize("ID_GLOBAL_CARD_MAX_LEVEL") : LevelText(level);
}

std::string ShortLevelText(int level)
{
    return Localize("ID_CARD_SLOT_LEVEL_SMALL_FORMAT", {std::to_string(level)});
}

std::string ArenaText(int league)
{
    // League 0 has no number to show, so LeagueText words it alone; the others get the label and
    // the number.
    return league == 0 ? LeagueText(league) : fmt::format("{} {}", Localize("ID_CARD_SLOT_ARENA"), league);
}

std::string PriceText(int softCurrency)
{
    return PriceWithSymbol(Tzor::Client::Consumables::Types::SOFT_CURRENCY, softCurrency);
}

std::string AverageCostText(std::span<const std::string> cardIds)
{
    const double average = CardRules::AverageCost(cardIds);
    // An average of 3.7 is shown with one decimal, but 0, the result for a deck without known
    // cards, as a bare 0.
    return Localize("ID_CARD_MANAGEMENT_AVERAGECOST",
                    {Constants::INLINE_ICON_ENERGY, Culture::Current().FormatNumber(average, average > 0 ? 1 : 0)});
}

std::string DeckName(int deckId, std::string_view name)
{
    // Only an empty name is replaced; a name made of spaces counts as chosen.
    return name.empty() ? Localize("ID_GLOBAL_DEFAULT_DECK_NAME", {std::to_string(deckId + 1)}) : std::string(name);
}

} // namespace Krel::UI::UICardUtility

/*
 * Checks how text is measured, cut and formatted, and how time spans and ages are worded. The code
 * under test isn't handed a language: it finds one through the ServiceLocator, where English and
 * OtherLanguage put themselves on construction and which they leave on destruction. A test that
 * needs words therefore keeps such an object alive on its stack, and ages also need a ManualClock.
 * Two languages must not overlap, since the locator keeps the first.
 */
#include "foundation/text/Text.h"
#include "engine/time/Clock.h"
#include "foundation/ServiceLocator.h"
#include "foundation/text/TimeText.h"

#include <gtest/gtest.h>

#include <limits>
#include <map>

namespace Tzor::Trevane {

TEST(Text, LengthsCountUtf16UnitsAndCuttingKeepsCharactersWhole)
{
    const struct
    {
        std::string_view text;
        size_t length;
        std::string_view firstThree;
    } cases[] = {
        {"", 0, ""},
        {"abcd", 4, "abc"},
        {"äöüß", 4, "äöü"},
        {"a€😀b", 5, "a€"},
        {"a😀b", 4, "a😀"},
        {"\xF0\x9F\x98", 3, "\xF0\x9F\x98"},     // a character without its last byte
        {"\x80\x80\x80\x80", 4, "\x80\x80\x80"}, // each stray byte counts as a character
    };
    // At a limit of 3 units, the emoji in "a€😀b" would take units 3 and 4, so only the 2 units of
    // "a€" stay. In "a😀b" it takes units 2 and 3 and fits.
    for (const auto& [text, length, firstThree] : cases) {
        EXPECT_EQ(Utf16Length(text), length) << text;
        EXPECT_EQ(TruncateToUtf16(text, 3), firstThree) << text;
    }
}

TEST(Text, FormatsFillInOrFail)
{
    EXPECT_EQ(FormatText("{1} of {0}{{}}", {"ten", "two"}), "two of ten{}");
    // There are two arguments, so {2} is out of range, and the long index fits no 64-bit integer.
    // One bad placeholder or lone brace voids the whole result.
    for (const char* broken :
         {"{", "}", "{}", "{0", "{2}", "{-1}", "{x}", "{99999999999999999999}", "{0:00}", "{0|a|b}", "{0:a|b", "a}b"})
        EXPECT_EQ(FormatText(broken, {"ten", "two"}), std::nullopt) << broken;
}

namespace {

struct English : Services::ILocalizationProvider
{
    English() { Services::ServiceLocator::Register<Services::ILocalizationProvider>(*this); }
    ~English() override { Services::ServiceLocator::Unregister<Services::ILocalizationProvider>(*this); }

    std::string Localize(std::string_view key) const override
    {
        // The key's last digit, 0 to 3, picks the letter: ID_TIME_FORMAT_1 gives "h".
        if (key.starts_with("ID_TIME_FORMAT_"))
            return std::string(1, "dhms"[key.back() - '0']);
        // Handing back the key shows in the result which key was chosen, and {0} shows the amount.
        return std::string(key) + (key == "ID_NOW" ? "" : " {0}");
    }
    bool Initialized() const override { return true; }
};

struct OtherLanguage : English
{
    std::string culture;

    explicit OtherLanguage(std::string culture) : culture(std::move(culture)) {}
    // The culture decides the plural rule, so it is the answer to every key.
    std::string Localize(std::string_view) const override { return culture; }
};

} // namespace

TEST(Text, WordsTakeTheFormThatTheirAmountWants)
{
    const struct
    {
        const char* culture;
        const char* format;
        std::vector<std::pair<const char*, const char*>> expected;
    } cases[] = {
        {"en-US", "{0} {0:day|days} left", {{"0", "0 days left"}, {"1", "1 day left"}, {"21", "21 days left"}}},
        {"fr-FR", "{0} {0:jour|jours}", {{"0", "0 jour"}, {"1", "1 jour"}, {"2", "2 jours"}}},
        {"ru-RU", "{0} {0:день|дня|дней}", {{"1", "1 день"}, {"3", "3 дня"}, {"11", "11 дней"}, {"21", "21 день"}}},
    };
    for (const auto& [culture, format, expected] : cases) {
        // Built anew in each round, so that the previous culture has left the locator before this
        // one registers.
        const OtherLanguage language(culture);
        for (const auto& [amount, text] : expected)
            EXPECT_EQ(FormatText(format, {amount}), text);
    }
}

TEST(TimeText, SpansShowTheirLargestUnits)
{
    const English english;
    const double span = 3 * 86400 + 4 * 3600 + 5 * 60 + 6;
    EXPECT_EQ(TimeSpanExtension::GetFormattedTime(span, false), "03d:04h:05m:06s");
    EXPECT_EQ(TimeSpanExtension::GetFormattedTime(3600, false), "01h:00m:00s");
    EXPECT_EQ(TimeSpanExtension::GetFormattedTime(3600, true), "00d:01h:00m:00s");

    // With 2 units, zeros are dropped only at the front: 3600 starts at hours and keeps its 00m,
    // while 45 shows just seconds.
    const struct
    {
        double seconds;
        int maxUnits;
        const char* expected;
    } cases[] = {
        {span, 2, "03d:04h"}, {span, std::numeric_limits<int>::max(), "03d:04h:05m:06s"},
        {3600, 2, "01h:00m"}, {45, 2, "45s"},
        {0.5, 3, "00s"},      {45, 0, "00h:00m:45s"},
    };
    for (const auto& [seconds, maxUnits, expected] : cases)
        EXPECT_EQ(TimeSpanExtension::GetFormattedTime(seconds, maxUnits), expected) << seconds;
}

TEST(TimeText, AgesNameTheirUnit)
{
    const English english;
    const Engine::ManualClock clock(1'700'000'000);
    const std::map<int64_t, const char*> cases = {
        {-10, "ID_NOW"},
        {0, "ID_NOW"},
        {1, "ID_SECOND_AGO 1"},
        {59, "ID_SECONDS_AGO 59"},
        {60, "ID_MINUTE_AGO 1"},
        {3599, "ID_MINUTES_AGO 59"},
        {86400, "ID_DAY_AGO 1"},
        {5184000, "ID_MONTHS_AGO 2"},
        {70000000, "ID_YEARS_AGO 2"},
    };
    // Stamps are in milliseconds, the clock in seconds. Amounts round down: 3599 s gives 59
    // minutes, and 70000000 s is 810 days, which gives 2 years.
    for (const auto& [age, expected] : cases)
        EXPECT_EQ(GetTimeStampInDeltaTextFormat((1'700'000'000 - age) * 1000), expected) << age;
}

} // namespace Tzor::Trevane

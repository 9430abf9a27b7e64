/*
 * Checks how numbers, prices and dates are written in four languages, and what serves when no
 * language is known.
 */
#include "foundation/text/Culture.h"

#include <gtest/gtest.h>

namespace Tzor::Trevane {

TEST(CultureTest, NumbersAndDatesFollowTheLanguage)
{
    // Noon in UTC, so the day is the same in nearly all time zones.
    constexpr int64_t FOURTH_OF_MARCH = 1'709'553'600;
    for (const auto& [name, number, price, date] :
         {std::tuple("en-US", "1234.3", "$1.99", "March 4"), std::tuple("de-DE", "1234,3", "1,99\u00A0$", "4. März"),
          std::tuple("pt-BR", "1234,3", "US$\u00A01,99", "4 de março"),
          std::tuple("ru-RU", "1234,3", "1,99\u00A0$", "4 марта")}) {
        const Culture culture = Culture::Find(name).value();
        // 1234.25 is exact in binary and so a true tie, which is rounded up to 1234.3; rounding to
        // even would give 1234.2. No language groups the thousands here.
        EXPECT_EQ(culture.FormatNumber(1234.25, 1), number);
        EXPECT_EQ(culture.FormatPrice(1.99, "USD"), price);
        EXPECT_EQ(culture.FormatMonthAndDay(FOURTH_OF_MARCH, Culture::Zone::UTC), date);
    }
    // This call takes no zone, so only month and year are compared.
    EXPECT_TRUE(Culture::Find("de-DE")->FormatFullDateAndTime(FOURTH_OF_MARCH).find("März 2024") != std::string::npos);
}

TEST(CultureTest, WithoutALanguageThereIsNoneAndEnglishServes)
{
    EXPECT_FALSE(Culture::Find("zz-ZZ"));
    // GetCultureInfo admits that no language is set, while Current always has one to format with.
    EXPECT_FALSE(Culture::GetCultureInfo());
    EXPECT_EQ(Culture::Current().Name(), "en-US");
}

} // namespace Tzor::Trevane

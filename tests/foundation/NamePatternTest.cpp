/*
 * Checks the pattern that a name must match and the trimming of spaces around it. Patterns and
 * names are UTF-8. A pattern that can't be used must neither stop every player nor let everything
 * through.
 */
#include "foundation/text/NamePattern.h"

#include <gtest/gtest.h>

#include <vector>

using Tzor::Trevane::MatchesPattern;
using Tzor::Trevane::TrimName;

TEST(NamePatternTest, AllowsOnlyWhatAReadablePatternFinds)
{
    // The pattern comes first here, while MatchesPattern takes the name first.
    struct Case
    {
        std::string pattern, name;
        bool isAllowed;
    };
    const std::string letters = R"(^[\p{L}\p{N}_ ]+$)";
    // Letters of any script pass. The line break at the end must not, though in many dialects $
    // also matches before it, and neither must broken UTF-8 such as "\xff". A match anywhere is
    // enough unless the pattern is anchored: "^[a-z]+" allows "ab!". An empty pattern allows all,
    // and with the unclosed "[a-z" the name "ab" still passes but "?!" doesn't. The last case
    // would take a backtracking engine some 2^40 attempts.
    for (const Case& each : std::vector<Case>{{letters, "Zoë 7", true},
                                              {letters, "Зоя", true},
                                              {letters, "a<b", false},
                                              {letters, "Zoe\n", false},
                                              {letters, "", false},
                                              {letters, "a\xff", false},
                                              {R"(^\w+$)", "Zoë", true},
                                              {"^[a-z]+", "ab!", true},
                                              {"", "anything", true},
                                              {"[a-z", "ab", true},
                                              {"[a-z", "?!", false},
                                              {R"(\C)", "ab", true},
                                              {"^(a+)+$", std::string(40, 'a') + "!", false}})
        EXPECT_EQ(MatchesPattern(each.name, each.pattern), each.isAllowed) << each.pattern << " " << each.name;
}

TEST(NamePatternTest, SpacesAroundANameAreNoPartOfIt)
{
    // Spaces inside the name stay, and a name of nothing but spaces becomes empty.
    for (const auto& [typed, name] :
         std::vector<std::pair<const char*, const char*>>{{"  Zoë 7 ", "Zoë 7"}, {"Zoë", "Zoë"}, {"   ", ""}, {"", ""}})
        EXPECT_EQ(TrimName(typed), name);
}

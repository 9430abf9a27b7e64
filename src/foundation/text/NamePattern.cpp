/*
 * Tests names against patterns with PCRE2. A pattern is compiled anew on each call and freed at
 * its end, so no state is shared between calls. Both the check of a pattern and the match go
 * through CompilePattern, and so agree on which patterns are well formed.
 */
#include "foundation/text/NamePattern.h"

#include "engine/Log.h"

// Must come before pcre2.h, which refuses to compile without it; 8 selects the functions that work
// on bytes.
#define PCRE2_CODE_UNIT_WIDTH 8
#include <pcre2.h>

#include <algorithm>
#include <memory>

namespace Tzor::Trevane {

namespace {

// With DOLLAR_ENDONLY, `$` doesn't match before a line break at the end of a name.
constexpr uint32_t OPTIONS = PCRE2_UTF | PCRE2_UCP | PCRE2_NEVER_BACKSLASH_C | PCRE2_DOLLAR_ENDONLY;

// Stops a runaway pattern after some milliseconds. Others need far fewer steps, since names are short.
constexpr uint32_t MATCH_LIMIT = 100'000;

struct Free
{
    void operator()(pcre2_code* code) const { pcre2_code_free(code); }
    void operator()(pcre2_match_data* data) const { pcre2_match_data_free(data); }
    void operator()(pcre2_match_context* context) const { pcre2_match_context_free(context); }
};

PCRE2_SPTR Units(const std::string& text)
{
    return reinterpret_cast<PCRE2_SPTR>(text.c_str());
}

std::unique_ptr<pcre2_code, Free> CompilePattern(const std::string& pattern)
{
    // Both outputs are unused but required: pcre2_compile returns null if either pointer is null.
    int error = 0;
    size_t place = 0;
    return std::unique_ptr<pcre2_code, Free>(
        pcre2_compile(Units(pattern), pattern.size(), OPTIONS, &error, &place, nullptr));
}

} // namespace

bool IsWellFormedPattern(const std::string& pattern)
{
    return CompilePattern(pattern) != nullptr;
}

bool MatchesPattern(const std::string& name, const std::string& pattern)
{
    auto code = CompilePattern(pattern);
    if (!code) {
        Engine::LogError("no pattern for names: \"{}\"", pattern);
        code = CompilePattern(DEFAULT_NAME_PATTERN);
    }
    const std::unique_ptr<pcre2_match_data, Free> found(pcre2_match_data_create_from_pattern(code.get(), nullptr));
    const std::unique_ptr<pcre2_match_context, Free> limits(pcre2_match_context_create(nullptr));
    pcre2_set_match_limit(limits.get(), MATCH_LIMIT);
    // Errors are negative as well, so a name that isn't UTF-8 or a match that hits the limit
    // counts as no match.
    return pcre2_match(code.get(), Units(name), name.size(), 0, 0, found.get(), limits.get()) >= 0;
}

std::string TrimName(std::string_view name)
{
    // For three spaces, first is 3 and npos + 1 wraps to 0; the huge count that results is cut at
    // the end, which leaves an empty name.
    const size_t first = std::min(name.find_first_not_of(' '), name.size());
    return std::string(name.substr(first, name.find_last_not_of(' ') + 1 - first));
}

} // namespace Tzor::Trevane

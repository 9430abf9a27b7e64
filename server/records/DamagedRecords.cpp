#include "server/records/DamagedRecords.h"

#include "engine/Log.h"
#include "json/Json.h"

#include <boost/json/stream_parser.hpp>

#include <span>

namespace Tzor::Server {

namespace {

// What may replace a damaged letter: one of JSON's punctuation marks, or a question mark for any other letter.
constexpr std::string_view SIGNS = "\"{}[],:?";
constexpr size_t REACH = 8;   // how far back to look: a lost quotation mark is noticed only after the next one
constexpr int MAX_FAULTS = 8; // a text with more damage than this isn't trusted

// The number of letters that are left when the parser can't go on. 0 if all of the text can be read.
size_t Unreadable(std::string_view text)
{
    boost::json::parse_options options;
    options.max_depth = 200;
    boost::json::stream_parser parser({}, options);
    boost::system::error_code error;
    const size_t rest = text.size() - parser.write_some(text.data(), text.size(), error);
    return error || !parser.done() ? std::max<size_t>(rest, 1) : rest;
}

// The text without the member or entry at the index `at`.
std::string Cut(std::string text, size_t at)
{
    const size_t start = text.find_last_of(",{[", at > 0 ? at - 1 : 0);
    const size_t end = text.find_first_of(",}]", at);
    if (start == text.npos || end == text.npos)
        return text;
    if (text[start] == ',')
        return text.erase(start, end - start);
    return text.erase(start + 1, end - start - (text[end] == ',' ? 0 : 1));
}

// Tries to repair the fault, and returns the attempt of which the most can be read.
std::string Mend(const std::string& text, size_t unreadable)
{
    const size_t fault = text.size() - unreadable;
    std::string best = text;
    const auto attempt = [&](const std::string& changed) {
        if (const size_t rest = Unreadable(changed); rest < unreadable) {
            unreadable = rest;
            best = changed;
        }
    };
    for (size_t back = 0; back <= std::min(fault, REACH); ++back) // the nearest letter is the likeliest
        for (const char sign : SIGNS) {
            std::string changed = text;
            changed[fault - back] = sign;
            attempt(changed);
        }
    attempt(Cut(text, fault));
    return best;
}

// Removes the member or entry to which the path `way` leads. If the path's end doesn't exist, removes the last part
// that does. False if not even the first one exists.
bool LeaveOut(Json::Value& holder, std::span<const std::string> way)
{
    if (way.empty())
        return false;
    if (auto* members = holder.if_object()) {
        Json::Value* member = members->if_contains(way[0]);
        if (member && !LeaveOut(*member, way.subspan(1)))
            members->erase(way[0]);
        return member;
    }
    auto* entries = way[0].starts_with('[') ? holder.if_array() : nullptr;
    const size_t index = entries ? std::stoul(way[0].substr(1)) : 0;
    Json::Value* entry = entries ? entries->if_contains(index) : nullptr;
    if (entry && !LeaveOut(*entry, way.subspan(1)))
        entries->erase(entries->begin() + static_cast<std::ptrdiff_t>(index));
    return entry;
}

} // namespace

std::string Salvage(std::string text, std::string_view name, const std::function<void(std::string_view)>& read)
{
    int faults = 0;
    while (const size_t unreadable = Unreadable(text)) {
        std::string mended = Mend(text, unreadable);
        if (mended == text || ++faults > MAX_FAULTS)
            throw Json::Error(fmt::format("it makes no sense at letter {}", text.size() - unreadable));
        Engine::LogError("{} is damaged at letter {}; {}", name, text.size() - unreadable,
                         mended.size() == text.size() ? "another takes its place" : "what stands there is left out");
        text = std::move(mended);
    }
    for (;;)
        try {
            read(text);
            return text;
        } catch (const Json::Error& error) {
            Json::Value record = Json::ParseText(text);
            if (!LeaveOut(record, error.Steps()))
                throw;
            Engine::LogError("{} is damaged and loses {}", name, error.what());
            text = Json::ToText(record);
        }
}

} // namespace Tzor::Server

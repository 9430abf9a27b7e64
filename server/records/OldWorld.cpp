/*
 * Moves accounts with their replays, guilds and chat from a JSON file into a World. Read parses
 * the whole text at once, then takes accounts and guilds one by one, so that a bad record costs
 * only itself. Its results stay in the world even if it ends with an error text. SetAside gives
 * the file another name, after which Exists no longer finds it.
 */
#include "server/records/OldWorld.h"

#include "engine/File.h"
#include "engine/Log.h"
#include "server/World.h"

#include <cerrno>
#include <cstring>

namespace Tzor::Server {

namespace {

// Accounts used to hold their replays themselves.
struct OldReplays
{
    std::map<std::string, Model::GetMatchReplayResponse> byMatch;

    // Read from the same JSON object as the account, of which this is one key.
    template <class F> static void Fields(F& f) { f("replays", &OldReplays::byMatch); }
};

struct OldChannels
{
    std::map<std::string, std::vector<Quib::Message>> history;
    std::vector<MessageReport> reports;
    int64_t lastMessageId = 0;

    template <class F> static void Fields(F& f)
    {
        f("history", &OldChannels::history);
        f("reports", &OldChannels::reports);
        f("last_message_id", &OldChannels::lastMessageId);
    }
};

template <class Take> void ForEachRecord(const boost::json::object& document, std::string_view kind, const Take& take)
{
    // A kind that is absent or isn't an object counts as having no records.
    const Json::Value* records = document.if_contains(kind);
    if (!records || !records->is_object())
        return;
    for (const auto& [id, record] : records->get_object())
        try {
            // Caught for each record, so that the loop goes on with the next one.
            take(std::string(id), record);
        } catch (const Json::Error& error) {
            Engine::LogError("{} {} can't be read and is left out: {}", kind, std::string_view(id), error.what());
        }
}

} // namespace

OldWorld::OldWorld(const std::filesystem::path& database) : path(database)
{
    // "world.db" becomes "world.json". An empty path has to stay empty, as it would otherwise turn
    // into ".json".
    if (!path.empty())
        path.replace_extension(".json");
}

bool OldWorld::Exists() const
{
    // With an error code, a failing look at the disk gives false instead of throwing.
    std::error_code error;
    return !path.empty() && std::filesystem::exists(path, error);
}

std::string OldWorld::Read(World& world) const
{
    const std::optional<std::string> text = Engine::ReadFile(path);
    if (!text)
        return fmt::format("can't read the players in {}: {}", path.string(), std::strerror(errno));
    try {
        const Json::Value document = Json::ParseText(*text);
        const boost::json::object& kinds = document.is_object() ? document.get_object() : boost::json::object();
        ForEachRecord(kinds, "accounts", [&](const std::string& id, const Json::Value& record) {
            // Account and replays are both read before the world changes, so if either throws,
            // neither is taken.
            auto account = Json::Read<Account>(record);
            for (auto& [match, replay] : Json::Read<OldReplays>(record).byMatch)
                world.replays[account.ReplayId(match)] = std::move(replay);
            world.accounts.Create(id) = std::move(account);
        });
        ForEachRecord(kinds, "guilds", [&](const std::string& id, const Json::Value& record) {
            // The right side is evaluated first, so a guild that throws leaves no empty entry.
            world.guilds[id] = Json::Read<GuildRecord>(record);
        });
        // The channels are a single record outside ForEachRecord: an error in them reaches the
        // outer catch and ends Read.
        if (const Json::Value* record = kinds.if_contains("channels")) {
            const auto channels = Json::Read<OldChannels>(*record);
            for (const auto& [id, messages] : channels.history)
                world.channels.history[id] = messages;
            for (const MessageReport& report : channels.reports)
                world.channels.Add(report);
            world.channels.LastMessageId() = channels.lastMessageId;
        }
    } catch (const Json::Error& error) {
        return fmt::format("can't take the players over from {}: {}", path.string(), error.what());
    }
    // Also reached if the document isn't an object or no account was readable, even when guilds
    // were.
    if (world.accounts.All().empty())
        return fmt::format("can't take the players over from {}: it holds none", path.string());
    return {};
}

void OldWorld::SetAside() const
{
    std::error_code error;
    // Appends to the full name: "world.json" becomes "world.json.old".
    std::filesystem::rename(path, path.string() + ".old", error);
    if (!error)
        Engine::LogInfo("the players of {} have been taken over", path.string());
    else
        Engine::LogWarning("{} isn't needed any more, but can't be renamed: {}", path.string(), error.message());
}

} // namespace Tzor::Server

/*
 * Gives the chat channels a past and keeps one of them lively. FillChannels turns fixed lists of
 * lines into messages with dates in the past and adds them to the channels directly. LiveInGlade
 * then wakes at a steady interval and, if somebody is subscribed to the glade, has two sample
 * players hold a short conversation through Publish, one line at a time on the world's schedule.
 * The channel's history is the only memory of what was said, and decides which conversation comes
 * next.
 */
#include "server/sample/SampleChannels.h"

#include "data/guild/GuildTexts.h"
#include "server/Calendar.h"
#include "server/rules/ChannelAccess.h"
#include "server/sample/SampleTexts.h"

#include <algorithm>
#include <array>

namespace Tzor::Server {

namespace {

// `speaker` is an index into the list of those who talk in the channel. If `text` is a sticker's id, the sticker is
// sent.
struct ChannelLine
{
    int speaker;
    std::string_view text;
};

// Negative, so that it can't be mistaken for an index. Converse must test for it before it takes
// the remainder by the number of speakers.
constexpr int KEEPER = -1; // the speaker of the moderator's lines

// The 26 conversations in Sample::GLADE last 26 * 410 = 10,660 seconds, nearly three hours. Then
// the glade is quiet until the oldest is a day old.
constexpr double SECONDS_BETWEEN_TALKS = 410; // from the beginning of one conversation to the next

constexpr char GLADE_ROOM[] = "glade"; // everybody hears this channel, and the hub shows it

constexpr ChannelLine GLADE_TALK[] = {
    {0, "Morning, glade! ☀️"},
    {1, "It is never morning here. Look at the sky."},
    {0, "sticker_laugh"},
    {2, "Which chest do I unlock first, the short one or the long one?"},
    {3, "Short ones while you play, the long one overnight."},
    {2, "Makes sense, thanks"},
    {4, "Just won with eleven hit points left on my last tower"},
    {5, "sticker_wonder"},
    {1, "Share the replay with your guild, they will want to see that."},
    {6, "Hallo zusammen! Spielt hier noch jemand mit dem Wespennest?"},
    {7, "Ja, aber nur hinter einem dicken Baum 🌳"},
    {8, "How do you all deal with flyers? I keep losing to them."},
    {3, "Always keep one card in hand that can hit the air. Don't spend it on anything else."},
    {8, "So patience. I was afraid of that."},
    {9, "sticker_asleep"},
    {KEEPER, "A gentle reminder: nobody from the game will ever ask for your link code. Keep it to yourself."},
    {10, "Всем привет! Кто уже добрался до третьей лиги?"},
    {11, "Я вчера. Там совсем другие колоды 😅"},
    {4, "Cheap decks or heavy decks?"},
    {5, "Cheap. I like having something to do."},
    {12, "Heavy. I like watching them panic."},
    {4, "sticker_fox"},
    {13, "First legendary!!! 🎉🎉"},
    {0, "Congratulations!"},
    {7, "Which one?"},
    {13, "The one that fits none of my decks, of course."},
    {9, "Time for a new deck, then."},
    {14, "Is it better to wait for full energy at the start?"},
    {12, "Mostly. Play something slow at the back just before it fills, so that none is wasted."},
    {14, "sticker_love"},
    {2, "Anybody else lose a battle because the cat walked over the screen?"},
    {1, "Mine has a better record than I do."},
    {6, "😂"},
    {15, "Good luck in the tournament, everybody. Except against me."},
    {3, "See you at the bridge."},
    {8, "Kept my air card in hand and won three in a row. Thank you!"},
    {3, "sticker_owl"},
    {11, "The fireflies are out. One more battle 🌙"},
    {5, "That's what you said an hour ago."},
};

// The indices go on from those of GLADE_TALK, so that other players talk here, given at least 22
// of them. The guilds named are in Sample::GUILDS, and a new name must go into both places.
constexpr ChannelLine SEEKERS_TALK[] = {
    {16, "Looking for a quiet guild that donates. I play most evenings."},
    {17, "Try Acorn Academy, they take everybody."},
    {18, "Suche eine Gilde, in der man Deutsch spricht."},
    {19, "Schau mal bei der Wurzelbande vorbei!"},
    {KEEPER, "Please advertise each guild once a day at most, so that everybody gets seen."},
    {20, "I hear that Puddle Jumpers have room, and need no trophies 🐸"},
    {21, "Which guilds finish the weekly quest?"},
    {17, "Lantern Keepers always do, but they are full. Have a look at the rankings."},
};

constexpr ChannelLine NOTICES[] = {
    {KEEPER, "Welcome to the glade! This board is where we tell you what is going on."},
    {KEEPER, "Seen something unkind in the chat? Tap the sender's name and report it. We read every report."},
    {KEEPER, "There are stickers from the pond now. Two of them are free. 🐸"},
};

constexpr ChannelLine GUILD_TALK[] = {
    {0, "This is our own room: nobody outside the guild can read it."},
    {2, "So I can admit that I still don't know when to use my spell."},
    {1, "When it hits three things or finishes a tower. Otherwise hold it."},
    {2, "sticker_acorn"},
    {3, "Friendlies tonight, anybody?"},
    {0, "Count me in ⚔️"},
};

// Fills a channel with these lines. The first was said three days ago and the last a few minutes ago, with shorter and
// shorter pauses.
void Converse(World& world, const std::string& channelId, std::span<const ChannelLine> lines,
              const std::vector<const Account*>& speakers, const Account& moderator)
{
    constexpr double SPAN_SECONDS = 3 * SECONDS_IN_DAY;
    constexpr double QUIET_SECONDS = 240;
    const double now = Engine::Clock::Instance().UtcTime();
    for (size_t i = 0; i < lines.size(); ++i) {
        const auto& [speaker, text] = lines[i];
        const Account& sender = speaker == KEEPER ? moderator : *speakers[speaker % speakers.size()];
        // Runs from 1 for the first line to 0 for the last, and its square shortens the pauses.
        // The three lines of NOTICES are 72, 18 and 0 hours old, plus QUIET_SECONDS. A list needs
        // at least two lines, or this would divide zero by zero.
        const double past = 1 - static_cast<double>(i) / static_cast<double>(lines.size() - 1);
        Quib::Message message{.from = sender.id,
                              .nick = *sender.user->nickname,
                              .to = channelId,
                              .created =
                                  static_cast<int64_t>((now - QUIET_SECONDS - past * past * SPAN_SECONDS) * 1000)};
        if (text.starts_with("sticker_"))
            message.data = {{Quib::DataKey::TYPE, Quib::DataType::STICKER},
                            {Quib::DataKey::STICKER_ID, std::string(text)}};
        else
            message.body = text;
        // A guild's channel has the guild's id, so this adds the sender's rank only to lines in
        // their own guild. Stickers have no body and are left out, since the assignment would
        // replace their data.
        if (!message.body.empty() && sender.stat->guildId == channelId)
            message.data = {{Quib::DataKey::GUILD_USER_STATUS, GetGuildUserStatusName(sender.stat->guildUserStatus)}};
        world.channels.Add(std::move(message));
    }
}

// Counts bytes: a line of 40 bytes takes 12 + 40 / 4 = 22 seconds, and Cyrillic text takes longer
// than Latin text with as many letters.
double SecondsToWrite(std::string_view text)
{
    return 12 + static_cast<double>(text.size()) / 4;
}

// Says the line at the index `turn`, and later the rest of the conversation.
void SayInGlade(World& world, const Sample::Conversation& lines, const std::array<std::string, 2>& speakers,
                size_t turn)
{
    const Account* speaker = world.accounts.Find(speakers[turn % speakers.size()]);
    if (!speaker)
        return;
    Publish(world, {.from = speaker->id,
                    .nick = speaker->user->nickname.value_or(""),
                    .to = GLADE_ROOM,
                    .body = lines[turn],
                    .created = UtcMilliseconds()});
    // `lines` can be captured by reference because the conversations are constants that live as
    // long as the program. `speakers` belongs to the caller and must be copied.
    if (turn + 1 < lines.size())
        world.schedule.After(SecondsToWrite(lines[turn + 1]),
                             [&world, &lines, speakers, turn] { SayInGlade(world, lines, speakers, turn + 1); });
}

// Lets two sample players have the conversation that was heard the longest ago, unless that was within the last day.
void TalkInGlade(World& world)
{
    std::vector<const Account*> inhabitants;
    for (const auto& [id, account] : world.accounts.All())
        if (account.sampleWinsPerWeek > 0 && account.user->nickname != Sample::MODERATOR)
            inhabitants.push_back(&account);
    const auto* history = world.channels.history.Find(GLADE_ROOM);
    // Only the opening line is looked for, from the newest message back. 0 means that the history
    // doesn't hold it.
    const auto lastHeard = [&](const Sample::Conversation& lines) -> int64_t {
        if (!history)
            return 0;
        const auto found = std::find_if(history->rbegin(), history->rend(),
                                        [&](const Quib::Message& message) { return message.body == lines[0]; });
        return found == history->rend() ? 0 : found->created;
    };
    // Unheard conversations count as 0 and come first, in the order of the list, as min_element
    // returns the first of equals. If even this one is less than a day old, so are all the others.
    const Sample::Conversation& lines = *std::ranges::min_element(Sample::GLADE, {}, lastHeard);
    const int64_t now = UtcMilliseconds();
    const size_t count = inhabitants.size();
    if (count < 2 || now - lastHeard(lines) < SECONDS_IN_DAY * 1000)
        return;
    const size_t first = now / 1000 % count;
    // Half the list apart, the two are different players whenever there are at least two: with 5
    // players and first = 4, the other is (4 + 2) % 5 = 1.
    SayInGlade(world, lines, {inhabitants[first]->id, inhabitants[(first + count / 2) % count]->id}, 0);
}

} // namespace

void FillChannels(World& world, const Account& moderator)
{
    std::vector<const Account*> everybody;
    for (const auto& [id, account] : world.accounts.All())
        if (&account != &moderator)
            everybody.push_back(&account);
    Converse(world, GLADE_ROOM, GLADE_TALK, everybody, moderator);
    Converse(world, "seekers", SEEKERS_TALK, everybody, moderator);
    Converse(world, "notices", NOTICES, everybody, moderator);

    for (const auto& [guildId, record] : world.guilds.All()) {
        std::vector<const Account*> members;
        for (const auto& [id, member] : record.members)
            members.push_back(&world.accounts.All().at(id));
        std::ranges::stable_sort(members, {}, [](const Account* member) { return member->stat->guildUserStatus; });
        // GUILD_TALK has four speakers. In a smaller guild, the remainder in Converse would let
        // one member answer themselves.
        if (members.size() > 3)
            Converse(world, guildId, GUILD_TALK, members, moderator);
    }
}

void LiveInGlade(World& world)
{
    world.schedule.After(SECONDS_BETWEEN_TALKS, [&world] {
        if (const auto listeners = world.subscribers.find(GLADE_ROOM);
            listeners != world.subscribers.end() && !listeners->second.empty())
            TalkInGlade(world);
        // Starts the next wait whether or not anybody listened. LiveInGlade must be called from
        // outside only once, since a second call would start another chain of talks beside the
        // first.
        LiveInGlade(world);
    });
}

} // namespace Tzor::Server

/*
 * Holds the tables of constants from which the sample world gets its people and its talk. A row in
 * GUILDS names the language of a guild's members, TalkIn finds the conversations and the welcome
 * for a language, and the guild's chat plays them line by line. GLADE stands apart from the
 * languages and serves the channel of that name. Both kinds of chat recognise a conversation by
 * its opening line, so within a list no two conversations may open with the same words.
 */
#pragma once
// The names of the sample world's players and guilds, and what they say to each other.

#include "model/guild/Guild.h"
#include "server/sample/SampleWorld.h"

#include <algorithm>
#include <array>
#include <span>
#include <string_view>

namespace Tzor::Server::Sample {

// A name is one start and one end. The lengths of the lists have no common divisor, so going round both gives every
// pair. No start ends in a double letter, which some ends would make a triple one.
inline constexpr const char* NAME_STARTS[] = {"Heath", "Briar", "Dew",    "Ember", "Thorn", "Wren", "Sloe",
                                              "Reed",  "Ash",   "Clover", "Dusk",  "Hazel", "Mist", "Rook",
                                              "Sedge", "Tansy", "Yarrow", "Pine",  "Cinder"};
// With 19 starts and 13 ends there are 19 * 13 = 247 pairs. A change in length must keep the lists
// free of a common divisor: 26 starts with 13 ends would repeat after 26 names.
inline constexpr const char* NAME_ENDS[] = {"foot", "wick", "song",  "cap",  "tail", "brook", "wing",
                                            "paw",  "dale", "spark", "nose", "root", "bell"};

inline constexpr const char* COUNTRIES[] = {"US", "GB", "DE", "RU", "CA", ""};

// Three lines, said in turn by two players.
using Conversation = std::array<const char*, 3>;

// The speaker is chosen by turn % 2, so the one who opens also has the third line and it must suit
// them. A conversation rests for a day after its opening line was heard in the guild. At one
// conversation in about 13 minutes, these twelve last some two and a half hours.
inline constexpr Conversation ENGLISH[] = {
    {"Hello, everybody!", "Hi! Any luck today?", "Three wins in a row, and then the moths came."},
    {"How do you stop a Bristleboar at the bridge?",
     "Drop something cheap in front of it, so that the charge is wasted. The tower does the rest.",
     "That worked, thank you 🙂"},
    {"Thanks for the cards, whoever that was.", "Any time.", "One more upgrade and my deck is done."},
    {"Who helps with this week's quest?", "I'll fell a few towers after supper.", "Same here 🌲"},
    {"Is the Wasp Nest worth its energy?", "Only if you can defend it. I keep Frostcap in hand for that.",
     "I'll try it in a friendly first."},
    {"New league!", "Well done! 🎉", "It only took me eleven tries."},
    {"Lost by one hit point.", "Ouch. Overtime?", "The very last second of it."},
    {"What do you play against Emberants?", "Rolling Stump. One roll, and they're gone.", "That simple? Thanks!"},
    {"My chest was full of stumps.", "Mine too. Must be the season.", "At least we won't be cold 🔥"},
    {"Who else saves their chests for the night?", "Everybody with a Moon Chest.", "Then good night 🌙"},
    {"Frost Bloom or Hailburst?", "Bloom, if you have somebody to send after it.", "Then Bloom it is."},
    {"Finally beat that flying deck!", "How?", "Slingers behind the tower, and patience."},
};

// With nine conversations, a guild that talks German runs out after about two hours, and begins
// again when the oldest is a day old.
inline constexpr Conversation GERMAN[] = {
    {"Hallo zusammen!", "Hallo! Wie läuft es heute?", "Drei Siege am Stück, und dann kamen die Motten."},
    {"Danke für die Karten, wer immer das war.", "Gern geschehen.", "Noch eine Aufwertung, dann steht mein Deck."},
    {"Wer hilft bei der Wochenaufgabe?", "Ich fälle nach dem Essen noch ein paar Türme.", "Ich auch 🌲"},
    {"Neue Liga!", "Glückwunsch! 🎉", "Hat ja auch nur elf Anläufe gebraucht."},
    {"Um einen einzigen Punkt verloren.", "Autsch. In der Verlängerung?", "In der allerletzten Sekunde."},
    {"Was spielt ihr gegen Glutameisen?", "Den Rollenden Stamm. Einmal drüber, und weg sind sie.",
     "So einfach? Danke!"},
    {"In meiner Truhe war nur Holz.", "In meiner auch. Liegt wohl an der Jahreszeit.",
     "Wenigstens frieren wir nicht 🔥"},
    {"Frostblüte oder Hagelschlag?", "Frostblüte, wenn du noch jemanden hinterherschicken kannst.", "Dann die Blüte."},
    {"Endlich das Fliegerdeck geschlagen!", "Wie denn?", "Schleuderer hinter den Turm, und Geduld."},
};

// The chat is searched for the exact text. After a change to an opening line, a conversation that
// the chat holds in the old words counts as unheard.
inline constexpr Conversation RUSSIAN[] = {
    {"Всем привет!", "Привет! Как успехи?", "Три победы подряд, а потом прилетели мотыльки."},
    {"Спасибо за карты, кто бы это ни был.", "Не за что.", "Ещё одно улучшение, и колода готова."},
    {"Кто поможет с недельным заданием?", "После ужина повалю пару башен.", "Я тоже 🌲"},
    {"Новая лига!", "Поздравляю! 🎉", "Всего-то с одиннадцатой попытки."},
    {"Не хватило одного очка прочности.", "Обидно. В дополнительное время?", "На самой последней секунде."},
    {"Чем вы бьёте Огнемурашек?", "Пень-колодой. Прокатится разок, и нет их.", "Так просто? Спасибо!"},
    {"В сундуке одни пеньки.", "И у меня. Сезон такой.", "Зато не замёрзнем 🔥"},
    {"Морозник или Градобой?", "Морозник, если есть кого послать следом.", "Значит, Морозник."},
    {"Колода летунов наконец-то сдалась!", "Как?", "Желудемёты за башней и терпение."},
};

// A list may have any length but 0: StartConversation dereferences the result of min_element,
// which would be the end of an empty list.
inline constexpr Conversation SPANISH[] = {
    {"¡Hola a todos!", "¡Buenas! ¿Qué tal hoy?", "Tres victorias seguidas, y luego llegaron las polillas."},
    {"Gracias por las cartas, quienquiera que fuese.", "No hay de qué.", "Una mejora más y mi mazo está listo."},
    {"¿Quién ayuda con la misión de la semana?", "Después de cenar derribo unas torres.", "Yo también 🌲"},
    {"¡Nueva liga!", "¡Enhorabuena! 🎉", "Solo me ha costado once intentos."},
    {"He perdido por un solo punto.", "Uf. ¿En la prórroga?", "En el último segundo."},
    {"¿Qué usan contra las Hormibrasas?", "El Tocón rodante. Una pasada y adiós.", "¿Así de fácil? ¡Gracias!"},
    {"Mi cofre solo traía tocones.", "El mío también. Será la temporada.", "Al menos no pasaremos frío 🔥"},
    {"¿Flor de escarcha o Granizada?", "La flor, si tienes a quién mandar detrás.", "Pues la flor."},
    {"¡Por fin he ganado al mazo de voladores!", "¿Cómo?", "Tirabellotas detrás de la torre y paciencia."},
};

// Conversations in the channel that everybody hears, in several languages. Each is held once a day at most; together
// they are enough for three hours.
inline constexpr Conversation GLADE[] = {
    {"Dropped my Mossback right behind theirs. Two gentlemen, out for a walk.", "Who won?", "The walls lost."},
    {"Is anybody else's tower always down to its last splinter?", "That's what splinters are for.", "😂"},
    {"Hallo! Lohnt sich der Nadelpfahl noch?", "Gegen Falter immer. Stell ihn zwischen die beiden Wege.",
     "Danke, probiere ich gleich."},
    {"Day two. I can beat the first league, but only on Tuesdays.", "Then we'll talk again on Tuesday.", "Deal 🤝"},
    {"What do you do with ten energy and a bad hand?", "Play the slowest card at the very back, and smile.",
     "It worked! Well, the smiling did."},
    {"Всем доброго вечера. Чем встречать Мохоспина?", "Толпой. Он смотрит только на стены.", "И правда, спасибо!"},
    {"My Thornguard stood alone against three moths.", "And?", "He can't reach them. He was very brave about it."},
    {"Best time to use Earthsong?", "When they have just spent everything at your tower.",
     "So not at the start, because it looks nice. Noted."},
    {"¡Buenas! ¿Alguien más juega en el autobús?", "Yo. Ya me he pasado dos paradas.", "Yo tres 😅"},
    {"I waited for the perfect moment to send my Fenlurker.", "And when was it?", "About a minute earlier."},
    {"Does anybody win with two buildings in the deck?", "Yes, but bring a book.", "🐢"},
    {"Bonsoir à tous\u00a0! Première victoire à trois étoiles ce soir.", "Bravo\u00a0! Avec quel deck\u00a0?",
     "Un deck de débutant et beaucoup de chance."},
    {"Somebody laughed at me with an acorn and then took both my towers.", "Acorns are like that.",
     "Good game, acorn 🌰"},
    {"How many cards do you upgrade at once?", "The eight I play. The others can wait for their turn.",
     "That explains my empty purse."},
    {"Rolling Stump into twelve ants. I could watch that all day.", "I was the ants.", "Sorry 🙈"},
    {"Ich habe den Hagelschlag auf leeres Gras gespielt.", "Dem Gras hast du es gezeigt.", "Es war sehr beeindruckt."},
    {"Overtime again! My tea is cold.", "Did you win, at least?", "The tea did."},
    {"Does Shellwright really mend itself?", "If you leave it alone for a bit. So don't.",
     "Ah. That's what I did wrong."},
    {"Ciao! Da dove venite tutti quanti?", "Da una lega più in basso, purtroppo.", "Ci rivediamo lassù, allora!"},
    {"Сундук откроется через час. Успею проиграть ещё разок.", "Главное — настрой 😄", "Выиграл! Случайно."},
    {"My little brother beat me with cards that I gave him.", "Ask for them back.", "He wants a rematch first."},
    {"Left lane or right lane?", "The one they have just left.", "You sound like somebody from a higher league."},
    {"Boa noite! Alguém tem uma dica contra voadores?", "Guarda sempre uma carta que acerte alvos aéreos.",
     "Obrigado, vou tentar."},
    {"Three losses. I'm going to water my plants.", "Wise. They never play moths.", "One of them looked at me funny 🌱"},
    {"Their last tower had one point left, and I had no energy.", "Pain.", "I still think of that point."},
    {"Is it bad that I only play for the chests?", "What else is there?", "Trophies, I heard."},
};

// Only points to the arrays above, without a copy of them. They are constants with static storage,
// so references to a conversation stay valid in scheduled calls.
struct Talk
{
    // Compared as a whole with a player's language, so "en" doesn't match a longer code such as
    // "en-GB".
    const char* language;
    std::span<const Conversation> conversations; // at least as many as a new guild's chat shows
    // SayAWord looks for this text in the chat, so as to say it only once in 12 minutes. Several
    // newcomers within that time share one welcome.
    const char* welcome;                         // to whoever joins
};

// English must stay first, as TalkIn falls back to the first entry.
inline constexpr Talk TALKS[] = {
    {"en", ENGLISH, "Welcome! If you need cards, just ask."},
    {"de", GERMAN, "Willkommen! Wenn dir Karten fehlen, frag einfach."},
    {"ru", RUSSIAN, "Привет! Нужны карты — просто попроси."},
    {"es", SPANISH, "¡Hola! Si te faltan cartas, pídelas."},
};

// What members say in this language, or in English if there are no lines in it.
inline const Talk& TalkIn(std::string_view language)
{
    // The entries hold C strings, but a comparison with a string_view goes by characters, not by
    // address. "de" finds the second entry; "fr" finds none and gets English.
    const auto* found = std::ranges::find(TALKS, language, &Talk::language);
    return found == std::end(TALKS) ? TALKS[0] : *found;
}

// The rows of GUILDS fill these fields by position. A new field in the middle means a change to
// every row; one at the end with a default doesn't.
struct GuildPlan
{
    const char* name;
    const char* region;
    int badge;
    Client::Model::GuildTypes type;
    // Below bestTrophies in each row, as with 2400 and 3900 for Crown of Thorns, so that the
    // leader meets the guild's own threshold.
    int minPoints;
    int level;
    // The guild's chat depends on this number: FillChannels writes old talk only for more than 3
    // members, and StartConversation wants 2 sample members. The one member of Lone Baobab can
    // welcome people, but not converse.
    int members;
    int bestTrophies; // of the guild's leader; the other members have at least minPoints
    const char* description;
    // The last field, with a default, so that rows for English guilds can leave it out. Other
    // values should be a language in TALKS, or TalkIn will answer with English.
    const char* language = "en"; // of the guild's members
};

using enum Client::Model::GuildTypes;

// SEEKERS_TALK spells this name out in one of its lines, so a new name must go there too.
inline constexpr char INVITING_GUILD[] = "Acorn Academy";

// The numbers of members add up to 187. Together with PLAYERS_WITHOUT_GUILD that makes 207
// players, which leaves 40 of the 247 names from NAME_STARTS and NAME_ENDS to spare.
inline constexpr GuildPlan GUILDS[] = {
    {"Crown of Thorns", "INTL", 8, ASK_TO_JOIN, 2400, 6, 14, 3900, "Top of the canopy, three seasons running."},
    {"Lantern Keepers", "EU", 1, OPEN, 400, 5, 50, 2600, "We keep the lights on. Give what you can spare."},
    {SAMPLE_GUILD, "INTL", 11, OPEN, 300, 3, 23, 1750, "Up late, always ready for a friendly. Be kind, donate daily."},
    {"Root and Branch", "NA", 12, ASK_TO_JOIN, 600, 4, 18, 2200, "Tell us your favourite card when you knock."},
    {"Moonlit Mire", "AS", 3, OPEN, 1400, 4, 12, 2900, "Slow decks, deep waters."},
    {"Die Wurzelbande", "EU", 9, OPEN, 0, 2, 15, 1400, "Gemütlich, aber nicht zu unterschätzen.", "de"},
    {"Лесная братва", "EU", 21, OPEN, 0, 3, 13, 1900, "Делимся картами и не ссоримся.", "ru"},
    {INVITING_GUILD, "INTL", 2, OPEN, 0, 2, 17, 700, "New to the glade? No question is too small."},
    {"Puddle Jumpers", "OC", 13, OPEN, 0, 1, 9, 520, "Here for the splash."},
    {"Maple Moths", "CA", 23, ASK_TO_JOIN, 0, 2, 7, 1100, "Drawn to every light."},
    {"Luciérnagas", "SA", 18, OPEN, 0, 2, 8, 1600, "Pequeñas, pero brillamos juntas.", "es"},
    {"Lone Baobab", "AF", 25, OPEN, 0, 1, 1, 640, "One tree is the start of a forest."},
};

inline constexpr int PLAYERS_WITHOUT_GUILD = 20;
// No pair of NAME_STARTS and NAME_ENDS gives this name. TalkInGlade tells the moderator from the
// other sample players by it, and would leave out anybody else who had it.
inline constexpr char MODERATOR[] = "Lamplighter"; // chatrooms.json has the account id that is made from this name

} // namespace Tzor::Server::Sample

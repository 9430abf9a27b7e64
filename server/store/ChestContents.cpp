#include "server/store/ChestContents.h"

#include "data/gamedata/Cards.h"
#include "data/gamedata/TableLookup.h"
#include "model/gamedata/GamedataWrapper.h"
#include "server/Chance.h"
#include "json/Json.h"

#include <fmt/format.h>

#include <numeric>

namespace Tzor::Server {

using namespace Client::Gamedata;

namespace {

struct Odds
{
    const char* name;
    int perThousand; // the odds for a card whose rarity isn't guaranteed
};
constexpr std::array<Odds, 4> ODDS{
    {{"ID_RARITY_COMMON", 860}, {"ID_RARITY_RARE", 120}, {"ID_RARITY_EPIC", 18}, {"ID_RARITY_LEGENDARY", 2}}};

constexpr int CARDS_PER_STACK = 4; // n cards of one rarity come in 1 + n / 4 stacks of equal cards
constexpr int MOST_STACKS = 3;     // of one rarity

int DrawRarity()
{
    int roll = RandomBetween(0, 999);
    int rarity = 0;
    while ((roll -= ODDS[rarity].perThousand) >= 0)
        ++rarity;
    return rarity;
}

// The range is written as "40-60", or as one number.
int DrawAmount(const std::string& range)
{
    const int least = std::atoi(range.c_str());
    const size_t dash = range.find('-');
    return dash == std::string::npos ? least : RandomBetween(least, std::atoi(range.c_str() + dash + 1));
}

// How many cards of each rarity the chest holds: the promised ones, and the rest at random. If the league has no cards
// of a rarity yet, the random ones are of the rarity below it instead.
std::array<int, ODDS.size()> DrawRarities(const GamedataWrapper& gamedata, const Model::ChestData& chest, int league)
{
    std::array<int, ODDS.size()> counts{};
    for (int left = chest.totalCards -
                    std::reduce(chest.guaranteedCountForRarity.begin(), chest.guaranteedCountForRarity.end());
         left > 0; --left)
        ++counts[DrawRarity()];
    for (size_t rarity = counts.size() - 1; rarity > 0; --rarity)
        if (CardsOnOffer(gamedata, rarity, league).empty())
            counts[rarity - 1] += std::exchange(counts[rarity], 0);
    for (size_t rarity = 0; rarity < std::min(counts.size(), chest.guaranteedCountForRarity.size()); ++rarity)
        counts[rarity] += chest.guaranteedCountForRarity[rarity];
    return counts;
}

// The league's cards of this rarity. If the league has none yet, returns those of the next league that has some, since
// the chest has promised such cards.
std::vector<std::string> CardsInChest(const GamedataWrapper& gamedata, int rarity, int league)
{
    std::vector<std::string> ids = CardsOnOffer(gamedata, rarity, league);
    for (const auto& next : gamedata.pvpLeaguesData.items)
        if (ids.empty() && next.number > league)
            ids = CardsOnOffer(gamedata, rarity, next.number);
    return ids;
}

std::string EscapeHtml(std::string_view text)
{
    std::string escaped;
    for (const char character : text)
        escaped += character == '<' ? "&lt;" : character == '&' ? "&amp;" : std::string(1, character);
    return escaped;
}

} // namespace

std::vector<std::string> CardsOnOffer(const GamedataWrapper& gamedata, int rarity, int league)
{
    std::vector<std::string> ids;
    for (const CardModel& card : gamedata.cards.items)
        if (card.rarity == rarity && card.arenaUnlock <= league && IsDeckCard(card))
            ids.push_back(card.id);
    return ids;
}

std::vector<Model::ProductDrop> OpenChest(Account& account, const GamedataWrapper& gamedata,
                                          const Model::ChestData& chest, Told told)
{
    std::vector<Model::ProductDrop> drops;
    const auto counts = DrawRarities(gamedata, chest, account.stat->league);
    for (int rarity = counts.size() - 1; rarity >= 0; --rarity) {
        std::vector<std::string> cards = CardsInChest(gamedata, rarity, account.stat->league);
        int left = counts[rarity];
        const int kinds = std::min(1 + left / CARDS_PER_STACK, MOST_STACKS);
        for (int stacks = std::min<int>(kinds, cards.size()); stacks > 0 && left > 0; --stacks) {
            const int amount = stacks == 1 ? left : RandomBetween(1, left * 3 / (2 * stacks));
            const auto card = cards.begin() + RandomBetween(0, cards.size() - 1);
            drops.push_back(Give(account, gamedata, *card, amount, told));
            cards.erase(card);
            left -= amount;
        }
    }
    if (const int gold = DrawAmount(chest.softCurrency); gold > 0)
        drops.push_back(Give(account, gamedata, "sc", gold, told));
    std::ranges::reverse(drops); // gold first, the rarest last
    return drops;
}

std::string MakeOddsPage(const std::string& textTable)
{
    auto texts = Json::Parse<LocalizationWrapper>(textTable);
    CreateIndex(texts);
    const auto text = [&](const char* id) {
        const LocalizationData* row = FindByPK(texts, id);
        return EscapeHtml(row ? row->text : id);
    };
    std::string rows;
    for (const Odds& odds : ODDS)
        rows += fmt::format("<tr><td>{}<td align=right>{:.1f} %\n", text(odds.name), odds.perThousand / 10.0);
    return fmt::format(R"(<!doctype html><meta charset=utf-8><meta name=viewport content="width=device-width">
<title>{0}</title>
<body style="background:#0B232D;color:#FFF3D6;font:18px/1.5 sans-serif;max-width:28em;margin:2em auto;padding:0 1em">
<h1>{0}</h1><p>{1}</p><table width=100% cellpadding=8 style="background:#17444F;border-radius:14px 5px">
{2}</table>
)",
                       text("ID_ODDS_TITLE"), text("ID_ODDS_TEXT"), rows);
}

} // namespace Tzor::Server

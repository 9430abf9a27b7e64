/*
 * Parses the game data and builds the index of its tables before anyone gets to see it; from then
 * on it is shared as const.
 */
#include "data/gamedata/Gamedata.h"

#include "data/gamedata/TableLookup.h"
#include "json/Json.h"

namespace Tzor::Client::Gamedata {

namespace {

// A visitor for GamedataWrapper::Fields, which calls it with the name and the member pointer of a
// table. The name isn't needed here.
struct TableIndexer
{
    GamedataWrapper& gamedata;

    template <class Table> void operator()(std::string_view, Table GamedataWrapper::*table)
    {
        CreateIndex(gamedata.*table);
    }
};

} // namespace

std::shared_ptr<const GamedataWrapper> MakeGamedata(GamedataWrapper tables)
{
    // The tables move to their final place first, and the indexes are built there.
    auto gamedata = std::make_shared<GamedataWrapper>(std::move(tables));
    TableIndexer indexer{*gamedata};
    GamedataWrapper::Fields(indexer);
    return gamedata;
}

std::shared_ptr<const GamedataWrapper> LoadGamedata(std::string_view document)
{
    return MakeGamedata(Json::Parse<GamedataWrapper>(document));
}

} // namespace Tzor::Client::Gamedata

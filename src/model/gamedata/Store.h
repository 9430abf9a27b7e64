#pragma once
// What players own and buy: items and their kinds, gems, treasures, and how the store describes its products.

#include "model/gamedata/BaseGameData.h"

namespace Tzor::Client::Gamedata {

struct ItemData
{
    std::string id; // "sc", "hc" and "pc" are the currencies
    std::string friendlyName;
    std::string description;
    int type = 0; // a Consumables::Types
    std::string itemId;
    int quantity = 0;
    int amount = 0;
    int sellValue = 0;
    std::string icon; // empty for the icon of its type
    bool isHidden = false;
    std::string cardPath;

    template <class F> static void Fields(F& f)
    {
        f("id", &ItemData::id);
        f("fid", &ItemData::friendlyName);
        f("did", &ItemData::description);
        f("type", &ItemData::type);
        f("item_id", &ItemData::itemId);
        f("qty", &ItemData::quantity);
        f("amt", &ItemData::amount);
        f("sell_value", &ItemData::sellValue);
        f("icon", &ItemData::icon);
        f("is_hidden", &ItemData::isHidden);
        f("card_path", &ItemData::cardPath);
    }
};

struct ItemTypeData
{
    int id = 0;              // a Consumables::Types
    std::string description; // a plain text, not a text id
    std::string icon;

    template <class F> static void Fields(F& f)
    {
        f("id", &ItemTypeData::id);
        f("desc", &ItemTypeData::description);
        f("icon", &ItemTypeData::icon);
    }
};

struct GemData
{
    std::string id;
    std::string friendlyName;
    std::string description;
    std::string type;
    int tier = 0;
    int health = 0;
    int strength = 0;
    int defense = 0;
    int evasion = 0;
    int luck = 0;
    int initiative = 0;
    int requiredLevel = 0;
    int upcost = 0;
    std::vector<GamedataKeyValueStringInteger> requiredItems;
    int sellValue = 0;
    int socketCost = 0;
    int removeCost = 0;

    template <class F> static void Fields(F& f)
    {
        f("id", &GemData::id);
        f("fid", &GemData::friendlyName);
        f("did", &GemData::description);
        f("type", &GemData::type);
        f("tier", &GemData::tier);
        f("hp", &GemData::health);
        f("str", &GemData::strength);
        f("def", &GemData::defense);
        f("eva", &GemData::evasion);
        f("luk", &GemData::luck);
        f("init", &GemData::initiative);
        f("req_level", &GemData::requiredLevel);
        f("upcost", &GemData::upcost);
        f("req_items", &GemData::requiredItems);
        f("sell_value", &GemData::sellValue);
        f("socket_cost", &GemData::socketCost);
        f("remove_cost", &GemData::removeCost);
    }
};

struct TreasureData
{
    std::string id;
    std::string assetName;

    template <class F> static void Fields(F& f)
    {
        f("id", &TreasureData::id);
        f("asset", &TreasureData::assetName);
    }
};

// One line in the list of a product's contents.
struct ProductContents
{
    std::string id;
    std::string value;
    std::string typeLocId;
    std::string locFormat; // id of a text such as "{0} x {1}", for the value and the type

    template <class F> static void Fields(F& f)
    {
        f("id", &ProductContents::id);
        f("value", &ProductContents::value);
        f("loc_t", &ProductContents::typeLocId);
        f("loc_f", &ProductContents::locFormat);
    }
};

struct CatalogData
{
    std::string id;
    std::string productId;
    std::string originalProduct;
    std::string ecId; // the effect that presents the product
    std::string productDesc;
    std::string icon;
    std::string category;
    std::string friendlyName;
    std::string friendlyDesc;
    std::string growth;
    Json::Value productContents; // a list of ProductContents

    template <class F> static void Fields(F& f)
    {
        f("id", &CatalogData::id);
        f("product_id", &CatalogData::productId);
        f("orig_prod", &CatalogData::originalProduct);
        f("ec_id", &CatalogData::ecId);
        f("product_desc", &CatalogData::productDesc);
        f("icon", &CatalogData::icon);
        f("category", &CatalogData::category);
        f("box_name", &CatalogData::friendlyName);
        f("box_desc", &CatalogData::friendlyDesc);
        f("growth", &CatalogData::growth);
        f("product_contents", &CatalogData::productContents);
    }
};

} // namespace Tzor::Client::Gamedata

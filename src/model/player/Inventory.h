#pragma once
// What a player owns besides cards and currencies, and the requests that change it.

#include "json/Fields.h"

#include <string>
#include <vector>

namespace Tzor::Client::Model {

struct InventoryItem
{
    std::string id;
    int quantity = 0;

    template <class F> static void Fields(F& f)
    {
        f("id", &InventoryItem::id);
        f("qty", &InventoryItem::quantity);
    }
};

// A timer, such as that of an opening chest or of the next card request.
struct InventoryToken
{
    std::string id;
    int expiresAt = 0;       // UTC seconds
    std::string referenceId; // the product or the recipe that it belongs to
    int totalUsedCount = 0;

    template <class F> static void Fields(F& f)
    {
        f("id", &InventoryToken::id);
        f("e_at", &InventoryToken::expiresAt);
        f("ref_id", &InventoryToken::referenceId);
        f("used_count", &InventoryToken::totalUsedCount);
    }
};

struct Inventory
{
    std::string id;
    std::vector<InventoryItem> gems;
    std::vector<InventoryItem> recipes; // includes chests
    std::vector<InventoryItem> potions;
    std::vector<InventoryToken> tokens;

    template <class F> static void Fields(F& f)
    {
        f("id", &Inventory::id);
        f("gems", &Inventory::gems);
        f("recipes", &Inventory::recipes);
        f("potions", &Inventory::potions);
        f("tokens", &Inventory::tokens);
    }
};

struct SellItemRequest
{
    std::string itemId;
    int quantity = 0;

    template <class F> static void Fields(F& f)
    {
        f("item_id", &SellItemRequest::itemId);
        f("qty", &SellItemRequest::quantity);
    }
};

struct CraftGemRequest
{
    std::string gemId;
    int quantity = 0;

    template <class F> static void Fields(F& f)
    {
        f("gem_id", &CraftGemRequest::gemId);
        f("qty", &CraftGemRequest::quantity);
    }
};

struct UsePotionRequest
{
    std::string potionId;
    std::string targetId;

    template <class F> static void Fields(F& f)
    {
        f("potion_id", &UsePotionRequest::potionId);
        f("target_id", &UsePotionRequest::targetId);
    }
};

struct UsePotionResponse
{
    Inventory inventory;

    template <class F> static void Fields(F& f) { f("inventory", &UsePotionResponse::inventory); }
};

} // namespace Tzor::Client::Model

/*
 * Works out from a sticker's row in the game data what it costs, whether the player must still buy
 * it and which picture to show. Cost is the base of the rest: PriceOf adds the currency to it, and
 * IsLocked compares it with the stickers that QuibManager knows as unlocked.
 */
#include "chat/Stickers.h"

#include "chat/QuibManager.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "ui/framework/images/KrelSpriteManager.h"

namespace Krel::Stickers {

// The number of the currency's symbol. -1 for a currency for which no stickers are sold.
static int GetInlineCurrencySpriteIndex(Tzor::Client::Consumables::Types currency)
{
    using enum Tzor::Client::Consumables::Types;
    return currency == HARD_CURRENCY ? 2 : currency == SOFT_CURRENCY ? 0 : -1;
}

std::string Price::Text() const
{
    const int index = GetInlineCurrencySpriteIndex(currency);
    const std::string number = std::to_string(amount);
    return index < 0 ? number : fmt::format("<sprite=\"currency\" index={}> {}", index, number);
}

int Cost(const ChatStickersData& sticker)
{
    // Only the first cost entry counts, and a negative value becomes 0, so -5 makes the sticker
    // free.
    return sticker.purchaseable == 1 && !sticker.cost.empty() ? std::max(0, GetValue(sticker.cost.front())) : 0;
}

std::optional<Price> PriceOf(const ChatStickersData& sticker)
{
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    // The key of the cost names an item, whose type is the currency. The cost is tested first,
    // which guarantees that an entry exists.
    const auto* item = gamedata && Cost(sticker) > 0 ? FindByPK(gamedata->items, sticker.cost.front().key) : nullptr;
    if (!item)
        return std::nullopt;
    return Price{static_cast<Tzor::Client::Consumables::Types>(item->type), Cost(sticker)};
}

bool IsLocked(const ChatStickersData& sticker)
{
    return Cost(sticker) > 0 && !QuibManager::Instance().IsStickedUnlocked(sticker.id);
}

Engine::AssetRef<Engine::Sprite> Picture(const ChatStickersData* sticker)
{
    // Without a sprite manager the result is an unset reference, not the emblem.
    const KrelSpriteManager* sprites = KrelSpriteManager::Existing();
    if (!sprites)
        return {};
    const auto picture = sprites->GetSprite("KrelAtlas_Stickers", sticker ? sticker->stickerImage : "");
    return picture.IsSet() ? picture : sprites->GetSprite("KrelAtlas_Global", "icon_hub");
}

} // namespace Krel::Stickers

#pragma once
// The price, the lock and the picture of a sticker in the game data.

#include "graphics/images/Sprite.h"
#include "model/Consumables.h"
#include "model/gamedata/Chat.h"

#include <optional>

namespace Krel::Stickers {

using Tzor::Client::Gamedata::ChatStickersData;

struct Price
{
    Tzor::Client::Consumables::Types currency{};
    int amount = 0;

    std::string Text() const; // rich text with the currency's symbol
};

int Cost(const ChatStickersData& sticker);                     // the price; 0 if the sticker isn't for sale
std::optional<Price> PriceOf(const ChatStickersData& sticker); // none if the sticker isn't for sale in a known currency
bool IsLocked(const ChatStickersData& sticker);                // whether the player must buy the sticker first

// The sticker's picture, or the game's emblem if the sticker is null or this client lacks its picture.
Engine::AssetRef<Engine::Sprite> Picture(const ChatStickersData* sticker);

} // namespace Krel::Stickers

#pragma once
// What the picker, the checkout and the message list need to know of a sticker of the game data.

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

    std::string Text() const; // markup, with the currency's symbol
};

int Cost(const ChatStickersData& sticker);                     // 0 unless it is for sale
std::optional<Price> PriceOf(const ChatStickersData& sticker); // none also if its currency isn't an item
bool IsLocked(const ChatStickersData& sticker);                // for sale, and not yet bought

// The game's emblem for null, and for a sticker whose picture this client hasn't got.
Engine::AssetRef<Engine::Sprite> Picture(const ChatStickersData* sticker);

} // namespace Krel::Stickers

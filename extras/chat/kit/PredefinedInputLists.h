#pragma once
// Lists of phrases and stickers, by tag and by last use, for a chat panel that offers them. This game needs no such
// lists: its players pick stickers from the game data, and only read phrases. A game with lists of its own provides
// them like this:
//
//     Engine::Port<IQuibPredefinedInputDataProvider>::Provide(std::make_unique<OurInputLists>());
//     IPredefinedInputLists::Current().GetAllTags();

#include "chat/kit/input/BuiltInPhrases.h"

namespace Quib::UI {

class IPredefinedInputLists : public IQuibPredefinedInputDataProvider
{
public:
    using Ids = std::vector<std::string>;

    virtual std::vector<std::string> GetAllTags() const = 0; // each tag once
    virtual Ids GetAllPhrases(std::string_view tag) const = 0;
    virtual Ids GetAllStickers(std::string_view tag) const = 0;
    virtual std::optional<QuibPredefinedStickerDataItem> GetSticker(std::string_view id) const = 0;

    // The latest addition comes first.
    virtual Ids GetRecentPhrases() const = 0;
    virtual Ids GetRecentStickers() const = 0;
    virtual void AddPhraseToRecent(std::string_view id) = 0;
    virtual void AddStickerToRecent(std::string_view id) = 0;

    static IPredefinedInputLists& Current(); // those that the game has provided; else the built-in ones
};

// The lists of the built-in resource. GetAllTags begins with the tags of the phrases. The device remembers what was
// used; a phrase or sticker that is used again keeps its place.
class PredefinedInputLists : public IPredefinedInputLists
{
public:
    std::vector<std::string> GetAllTags() const override;
    Ids GetAllPhrases(std::string_view tag) const override;
    Ids GetAllStickers(std::string_view tag) const override;
    std::optional<QuibPredefinedPhraseDataItem> GetPhrase(std::string_view id) const override;
    std::optional<QuibPredefinedStickerDataItem> GetSticker(std::string_view id) const override;
    Ids GetRecentPhrases() const override;
    Ids GetRecentStickers() const override;
    void AddPhraseToRecent(std::string_view id) override;
    void AddStickerToRecent(std::string_view id) override;
};

} // namespace Quib::UI

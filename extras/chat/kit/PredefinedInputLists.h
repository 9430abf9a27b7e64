#pragma once
// For a game whose players pick from the phrases and stickers that the chat's views bring along: all that a panel of
// them asks for. In this game players pick from the stickers of the game data, and read phrases that others have sent,
// so the port in src/chat knows only single phrases. A game with lists of its own provides them there:
//
//     Engine::Port<IQuibPredefinedInputDataProvider>::Provide(std::make_unique<OurInputLists>());
//     IPredefinedInputLists::Current().GetAllTags();

#include "chat/kit/input/QuibPredefinedInputData.h"

namespace Quib::UI {

class IPredefinedInputLists : public IQuibPredefinedInputDataProvider
{
public:
    using Ids = std::vector<std::string>;

    virtual std::vector<std::string> GetAllTags() const = 0; // each tag once
    virtual Ids GetAllPhrases(std::string_view tag) const = 0;
    virtual Ids GetAllStickers(std::string_view tag) const = 0;
    virtual std::optional<QuibPredefinedStickerDataItem> GetSticker(std::string_view id) const = 0;

    // The phrase or sticker that was used last comes first.
    virtual Ids GetRecentPhrases() const = 0;
    virtual Ids GetRecentStickers() const = 0;
    virtual void AddPhraseToRecent(std::string_view id) = 0;
    virtual void AddStickerToRecent(std::string_view id) = 0;

    static IPredefinedInputLists& Current(); // the provided one, if it has lists; else the resource's
};

// The lists of the resource, in which the tags of phrases come first. This device remembers what was used; a phrase or
// sticker that is used again keeps its place.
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

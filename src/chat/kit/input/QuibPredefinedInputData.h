#pragma once
// The phrases and stickers that the chat's views bring along, in the resource "QuibPredefinedInputData". A phrase
// travels as its id, so that everybody reads it in his own language. The stickers that players pick aren't these, but
// the game data's. Main thread only.

#include "engine/scene/Codecs.h"
#include "graphics/images/Sprite.h"

namespace Quib::UI {

struct QuibPredefinedDataItem
{
    std::string id;
    std::string tag;

    template <class F> static void Fields(F& f)
    {
        f("id", &QuibPredefinedDataItem::id);
        f("tag", &QuibPredefinedDataItem::tag);
    }
};

struct QuibPredefinedPhraseDataItem : QuibPredefinedDataItem
{
    Json::OrderedMap<std::string, std::string> localizedPhrases; // by language: "en"

    std::string GetLocalizedContent(const std::string& language) const; // or else in the first that is listed

    template <class F> static void Fields(F& f)
    {
        QuibPredefinedDataItem::Fields(f);
        f("localizedPhrases", &QuibPredefinedPhraseDataItem::localizedPhrases);
    }
};

struct QuibPredefinedStickerDataItem : QuibPredefinedDataItem
{
    Engine::AssetRef<Engine::Sprite> content;

    template <class F> static void Fields(F& f)
    {
        QuibPredefinedDataItem::Fields(f);
        f("content", &QuibPredefinedStickerDataItem::content);
    }
};

struct QuibStaticPredefinedInputData : Engine::Asset
{
    static constexpr std::string_view Kind = "chat input data";

    std::vector<QuibPredefinedPhraseDataItem> phrases;
    std::vector<QuibPredefinedStickerDataItem> stickers;

    // Never null: without the resource it is empty, with an error in the log.
    static std::shared_ptr<const QuibStaticPredefinedInputData> Instance();

    template <class F> static void Fields(F& f)
    {
        f("phrases", &QuibStaticPredefinedInputData::phrases);
        f("stickers", &QuibStaticPredefinedInputData::stickers);
    }
};

// Registry holds the one in use.
class IQuibPredefinedInputDataProvider
{
public:
    using Ids = std::vector<std::string>;

    virtual ~IQuibPredefinedInputDataProvider() = default;

    virtual std::vector<std::string> GetAllTags() const = 0; // each once; those of the phrases first
    virtual Ids GetAllPhrases(std::string_view tag) const = 0;
    virtual Ids GetAllStickers(std::string_view tag) const = 0;
    virtual std::optional<QuibPredefinedPhraseDataItem> GetPhrase(std::string_view id) const = 0;
    virtual std::optional<QuibPredefinedStickerDataItem> GetSticker(std::string_view id) const = 0;

    // Newest first. One that is used again keeps its place.
    virtual Ids GetRecentPhrases() const = 0;
    virtual Ids GetRecentStickers() const = 0;
    virtual void AddPhraseToRecent(std::string_view id) = 0;
    virtual void AddStickerToRecent(std::string_view id) = 0;
};

class QuibStaticPredefinedInputDataProvider : public IQuibPredefinedInputDataProvider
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

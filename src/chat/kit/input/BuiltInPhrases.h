#pragma once
// The chat's built-in phrases and stickers, from the resource "QuibPredefinedInputData". A phrase is sent as its id, so
// that everybody reads it in their own language. Players pick other stickers: those of the game data. Main thread only.

#include "engine/Port.h"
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
    Json::OrderedMap<std::string, std::string> localizedPhrases; // by language code, such as "en"

    std::string GetLocalizedContent(const std::string& language) const; // if missing, in the first listed language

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
    static constexpr std::string_view KIND = "chat input data";

    std::vector<QuibPredefinedPhraseDataItem> phrases;
    std::vector<QuibPredefinedStickerDataItem> stickers;

    // Never null. If the resource is missing, it is empty, and an error is logged.
    static std::shared_ptr<const QuibStaticPredefinedInputData> Instance();

    template <class F> static void Fields(F& f)
    {
        f("phrases", &QuibStaticPredefinedInputData::phrases);
        f("stickers", &QuibStaticPredefinedInputData::stickers);
    }
};

// Provides the phrases. It is a port, so that another game can provide its own. The lists that offer phrases to players
// are in extras/chat/kit/PredefinedInputLists.h.
class IQuibPredefinedInputDataProvider
{
public:
    virtual ~IQuibPredefinedInputDataProvider() = default;

    virtual std::optional<QuibPredefinedPhraseDataItem> GetPhrase(std::string_view id) const = 0;

    static std::unique_ptr<IQuibPredefinedInputDataProvider> Desktop(); // provides the built-in phrases
};

class QuibStaticPredefinedInputDataProvider : public IQuibPredefinedInputDataProvider
{
public:
    std::optional<QuibPredefinedPhraseDataItem> GetPhrase(std::string_view id) const override;
};

} // namespace Quib::UI

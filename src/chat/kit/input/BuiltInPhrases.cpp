/*
 * Finds a phrase by its id in the chat's input resource and picks its text for a language. Each
 * search asks for the resource anew.
 */
#include "chat/kit/input/BuiltInPhrases.h"

#include "assets/AssetLibrary.h"
#include "assets/AssetLoader.h"
#include "json/Find.h"

namespace Quib::UI {

using InputData = QuibStaticPredefinedInputData;

static const Engine::AssetLoader<InputData> inputDataLoader(".chatinput");

std::string QuibPredefinedPhraseDataItem::GetLocalizedContent(const std::string& language) const
{
    if (const std::string* content = localizedPhrases.Find(language))
        return *content;
    // A phrase listed in "en" and then "de" gives its "en" text for "fr"; one with no texts gives
    // an empty string.
    return localizedPhrases.empty() ? std::string() : localizedPhrases.front().second;
}

std::shared_ptr<const InputData> InputData::Instance()
{
    if (auto loaded = Engine::Resources::Load<InputData>("QuibPredefinedInputData"))
        return loaded;
    Engine::LogError("Unable to find QuibStaticPredefinedInputData. It should be placed under Resource directory.");
    return std::make_shared<InputData>();
}

std::unique_ptr<IQuibPredefinedInputDataProvider> IQuibPredefinedInputDataProvider::Desktop()
{
    return std::make_unique<QuibStaticPredefinedInputDataProvider>();
}

std::optional<QuibPredefinedPhraseDataItem> QuibStaticPredefinedInputDataProvider::GetPhrase(std::string_view id) const
{
    // This pointer keeps the rows alive while found points into them; the result is a copy, which
    // the caller can keep.
    const auto data = InputData::Instance();
    const auto* found = Json::FindRow(data->phrases, id, &QuibPredefinedPhraseDataItem::id);
    return found ? std::optional(*found) : std::nullopt;
}

} // namespace Quib::UI

/*
 * Loads a content folder once and offers its game data through the service locator for as long as
 * the object lives. The localization manager calls back for the texts of a language, which are
 * then parsed and indexed from the loaded content.
 */
#include "look/SampleContent.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "foundation/ServiceLocator.h"
#include "json/Json.h"

namespace Look {

using namespace Tzor::Client::Gamedata;
using Tzor::Trevane::Services::ServiceLocator;

SampleContent::SampleContent(const std::filesystem::path& folder)
    : content(LoadContent(folder)), gamedata(LoadGamedata(content.gamedata)),
      localization({"en"}, folder / "offline",
                   [this](const std::string& language, const auto& callback) { callback(TextsOf(language)); })
{
    ServiceLocator::Register<IGamedataProvider>(*this);
}

SampleContent::~SampleContent()
{
    ServiceLocator::Unregister<IGamedataProvider>(*this);
}

void SampleContent::SetLanguage(const std::string& language)
{
    localization.SetLanguage(language, [](const auto&) {});
}

Krel::LanguageFile SampleContent::TextsOf(const std::string& language) const
{
    const auto file = content.languages.find(language);
    // A language that the folder lacks gives an empty result instead of an error.
    if (file == content.languages.end())
        return {};
    const auto texts = std::make_shared<LocalizationWrapper>(Json::Parse<LocalizationWrapper>(file->second));
    texts->pk = "id";
    CreateIndex(*texts);
    return {.texts = texts};
}

} // namespace Look

/*
 * Fetches a language's texts through the cached download and turns them into an indexed table. The
 * download first passes the document to a function that parses it and reports whether it is
 * usable, and then gives the outcome to a second one, which builds the LanguageFile.
 */
#include "data/localisation/LanguageFile.h"

#include "data/CachedDownload.h"
#include "data/gamedata/TableLookup.h"
#include "engine/Log.h"
#include "json/Json.h"

namespace Krel {

using Tzor::Client::ResponseError;
using Tzor::Client::Gamedata::LocalizationWrapper;

namespace {

// Null for anything but a table of texts, such as an error that came as JSON.
std::shared_ptr<const LocalizationWrapper> ReadTexts(const std::string& document)
{
    try {
        auto texts = std::make_shared<LocalizationWrapper>(Json::Parse<LocalizationWrapper>(document));
        texts->pk = "id"; // some files don't name their key
        // Must follow the setting of pk, which names the member to index; without an index
        // FindByPK finds nothing.
        CreateIndex(*texts);
        return texts->items.empty() ? nullptr : texts;
    } catch (const Json::Error& error) {
        Engine::LogError("language file: {}", error.what());
        return nullptr;
    }
}

} // namespace

void DownloadLanguageFile(CachedDownload& downloads, const std::string& url, LanguageFile::Callback callback)
{
    // Both functions share this holder, through which the parsed table reaches the second. It
    // stays null if no document was usable.
    auto texts = std::make_shared<std::shared_ptr<const LocalizationWrapper>>();
    downloads.Load(
        url,
        [texts](const std::string& document) {
            *texts = ReadTexts(document);
            return *texts != nullptr;
        },
        [texts, callback = std::move(callback)](CachedDownload::Outcome outcome) {
            LanguageFile file{.error = {}, .texts = *texts};
            // Only this outcome is an error. A file that is no good leaves just the texts null, so
            // the caller can fall back to another language.
            if (outcome == CachedDownload::Outcome::UNREACHABLE)
                file.error = ResponseError{.message = "ID_ERROR_SLOW_CONNECTION", .fatal = true};
            callback(std::move(file));
        });
}

} // namespace Krel

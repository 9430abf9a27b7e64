#pragma once
// The file with the texts of a language. Only English has none, since its texts come with the game data.

#include "model/Response.h"
#include "model/gamedata/Constants.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace Krel {

class CachedDownload;

struct LanguageFile
{
    std::optional<Tzor::Client::ResponseError> error; // the file couldn't be fetched, which ends the login
    // Null after an error, and if the file is no good.
    std::shared_ptr<const Tzor::Client::Gamedata::LocalizationWrapper> texts;

    using Callback = std::function<void(LanguageFile file)>;
};

// Calls back exactly once, on the main thread.
void DownloadLanguageFile(CachedDownload& downloads, const std::string& url, LanguageFile::Callback callback);

} // namespace Krel

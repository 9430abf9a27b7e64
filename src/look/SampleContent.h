#pragma once
// Provides the game data and the texts of one language, as they would be after a login, to the components that are
// drawn.

#include "data/gamedata/LoadContent.h"
#include "data/localisation/LocalizationManager.h"

namespace Look {

class SampleContent : public Tzor::Trevane::Services::IGamedataProvider
{
public:
    // Throws Json::Error if the folder can't be read.
    explicit SampleContent(const std::filesystem::path& folder);
    ~SampleContent() override;

    void SetLanguage(const std::string& language);

    std::shared_ptr<const Tzor::Client::Gamedata::GamedataWrapper> Gamedata() const override { return gamedata; }
    bool Initialized() const override { return true; }

private:
    Krel::LanguageFile TextsOf(const std::string& language) const;

    Tzor::Client::Gamedata::Content content;
    std::shared_ptr<const Tzor::Client::Gamedata::GamedataWrapper> gamedata;
    Krel::LocalizationManager localization;
};

} // namespace Look

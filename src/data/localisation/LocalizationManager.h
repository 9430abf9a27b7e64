#pragma once
// The player's language. Texts are written as ids ("ID_BUTTON_CONTINUE"), which Localize replaces. Made at start-up,
// lives for the whole run; main thread only.
//
// English comes with the game data, every other language in a file of its own, and a few offline texts serve the time
// before the login. After LoadLanguage or SetLanguage, labels that are on screen show the new language once refreshed.

#include "data/localisation/LanguageFile.h"
#include "engine/SingleInstance.h"
#include "engine/scene/Handle.h"
#include "foundation/Providers.h"
#include "net/neighbours/ILanguage.h"

#include <array>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace Krel {

struct DeviceLocale
{
    std::string language; // "fr" or "pt-BR"
    std::string country;  // "BR"; empty if not known

    // The locale that the system's environment names.
    static DeviceLocale Current();
};

class LocalizationManager : public Engine::SingleInstance<LocalizationManager>,
                            public Engine::Tracked,
                            public Tzor::Trevane::Services::ILocalizationProvider,
                            public Tzor::Client::ILanguage
{
public:
    static constexpr std::array<std::string_view, 8> SUPPORTED = {"en", "fr", "pt", "de", "ru", "es", "it", "debug"};

    // An error ends the login; the texts then stay as they were.
    using Callback = std::function<void(const std::optional<Tzor::Client::ResponseError>& error)>;
    using Download = std::function<void(const std::string& language, LanguageFile::Callback callback)>;

    // The folder holds the offline texts.
    LocalizationManager(DeviceLocale device, std::filesystem::path offlineFolder, Download download);
    ~LocalizationManager() override;

    // For the time before the login: chooses this language, or else the device's, and loads its offline texts.
    void Initialize(std::string_view language = {});

    std::string Locale() const override { return locale; } // one of SUPPORTED, unless SetLanguage got another one
    std::string GetCountryCode() const override { return device.country; }
    bool Initialized() const override;

    // Replaces each word that is a known id by its text, and trims the result. "{0}" stays: Trevane::Localize with
    // arguments fills it in.
    std::string Localize(std::string_view text) const override;

    // Takes a locale such as "pt-BR" or "PT_br", and uses its language if that is supported, else English.
    void SetLocale(std::string_view newLocale);

    // Loads the texts of the locale, or the English ones if the game data doesn't list the locale or its file is no
    // good. Calls back exactly once, perhaps before it returns.
    void LoadLanguage(Callback callback) override;

    // Changes the language. With "debug" or an empty text, the screens show the ids of their texts.
    void SetLanguage(std::string language, Callback callback);

    // Loads the language's own font, if there is one, and calls back. The screens' code sets `loadAssets`; without it,
    // there is nothing to load.
    static inline void (*loadAssets)(std::string_view fontId, std::function<void()> callback) = nullptr;
    void LoadLocAssets(std::string_view fontId, std::function<void()> callback);

    // Adds a text for an id that has none yet.
    void AddEntry(std::string_view id, std::string_view text);

private:
    using Texts = Tzor::Client::Gamedata::LocalizationWrapper;

    const std::string* FindText(std::string_view id) const;
    std::optional<Tzor::Client::ResponseError> LoadEnglish();
    void UseTexts(std::shared_ptr<const Texts> newTexts);
    void LoadOfflineData();

    const DeviceLocale device;
    const std::filesystem::path offlineFolder;
    const Download download;
    std::string locale = "en";
    std::shared_ptr<const Texts> texts;                        // from the game data or from a language file
    std::map<std::string, std::string, std::less<>> additions; // texts for ids that `texts` lacks
};

} // namespace Krel

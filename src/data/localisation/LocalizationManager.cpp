/*
 * Chooses the language, loads its texts and replaces the keys in a text by them. Texts come from
 * two places: the main table, which is downloaded or, for English, part of the game data, and the
 * additions from the offline files, which only fill gaps. Initialize makes the offline texts
 * available before anything is loaded; LoadLanguage then brings the main table and rebuilds the
 * additions. A language that can't be used ends in English.
 */
#include "data/localisation/LocalizationManager.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "engine/File.h"
#include "engine/Log.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/ServiceLocator.h"
#include "json/Find.h"
#include "json/Json.h"

#include <boost/algorithm/string/case_conv.hpp>
#include <boost/algorithm/string/trim.hpp>

#include <algorithm>
#include <cstdlib>

namespace Krel {

using Tzor::Client::ILanguage;
using Tzor::Client::ResponseError;
using Tzor::Client::Gamedata::ConstantWrapper;
using Tzor::Client::Gamedata::CurrentGamedata;
using Tzor::Trevane::Services::IGamedataProvider;
using Tzor::Trevane::Services::ILocalizationProvider;
using Tzor::Trevane::Services::ServiceLocator;

namespace {

constexpr std::string_view ENGLISH = "en";
constexpr std::string_view KEY_PREFIX = "ID_";

bool IsSupported(std::string_view locale)
{
    return std::ranges::find(LocalizationManager::SUPPORTED, locale) != LocalizationManager::SUPPORTED.end();
}

// Empty if the entry is no object, or the member is missing or no text. The view points into the
// entry and lives no longer than it.
std::string_view TextMember(const Json::Value& entry, std::string_view name)
{
    const auto* object = entry.if_object();
    const auto* member = object ? object->if_contains(name) : nullptr;
    return member && member->is_string() ? std::string_view(member->get_string()) : std::string_view();
}

} // namespace

DeviceLocale DeviceLocale::Current()
{
    std::string_view name;
    // The first variable that is set and not empty wins; the later ones are then passed over.
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(variable); value && *value && name.empty())
            name = value;
    name = name.substr(0, name.find_first_of(".@")); // "de_DE.UTF-8" gives "de_DE"
    // Without a separator the whole name is the language and the country stays empty.
    const size_t separator = std::min(name.find('_'), name.size());
    DeviceLocale locale{std::string(name.substr(0, separator)), {}};
    if (separator < name.size())
        locale.country = name.substr(separator + 1);
    return locale;
}

LocalizationManager::LocalizationManager(DeviceLocale device, std::filesystem::path offlineFolder, Download download)
    : device(std::move(device)), offlineFolder(std::move(offlineFolder)), download(std::move(download))
{
    ServiceLocator::Register<ILocalizationProvider>(*this);
    ServiceLocator::Register<ILanguage>(*this);
}

LocalizationManager::~LocalizationManager()
{
    ServiceLocator::Unregister<ILanguage>(*this);
    ServiceLocator::Unregister<ILocalizationProvider>(*this);
}

void LocalizationManager::Initialize(std::string_view language)
{
    // An empty language means that of the device.
    SetLocale(language.empty() ? device.language : language);
    additions.clear();
    LoadOfflineData();
}

bool LocalizationManager::Initialized() const
{
    return (texts && !texts->items.empty()) || !additions.empty();
}

std::string LocalizationManager::Localize(std::string_view text) const
{
    std::string result;
    result.reserve(text.size());
    while (true) {
        // Goes from space to space, so keys are recognised only as whole words: in "ID_A 5" the
        // first word is looked up and "5" is kept. An unknown key stays visible as it is.
        const std::string_view word = text.substr(0, text.find(' '));
        const std::string* replacement = word.starts_with(KEY_PREFIX) ? FindText(word) : nullptr;
        result += replacement ? *replacement : word;
        // The last word has no space after it. Going on would remove more than is left.
        if (word.size() == text.size())
            break;
        result += ' ';
        text.remove_prefix(word.size() + 1);
    }
    boost::trim(result);
    return result;
}

const std::string* LocalizationManager::FindText(std::string_view id) const
{
    // The main table comes before the additions. The pointer is good only until either of them
    // changes.
    if (const auto* row = texts ? FindByPK(*texts, id) : nullptr)
        return &row->text;
    return Json::FindValue(additions, id);
}

void LocalizationManager::SetLocale(std::string_view newLocale)
{
    std::string name = boost::to_lower_copy(std::string(newLocale));
    // Both spellings are accepted: "pt-BR" becomes "pt_br". If that isn't supported, "pt" is
    // tried, and then English.
    std::ranges::replace(name, '-', '_');
    if (!IsSupported(name))
        name.resize(std::min(name.find('_'), name.size()));
    locale = IsSupported(name) ? name : ENGLISH;
}

void LocalizationManager::LoadLanguage(Callback callback)
{
    // Without texts Localize leaves the keys as they are.
    if (locale.empty() || locale == "debug") {
        texts = nullptr;
        additions.clear();
        return callback(std::nullopt);
    }
    // The game data may list fewer languages than SUPPORTED. English needs no entry there.
    if (const auto gamedata = CurrentGamedata(); gamedata && locale != ENGLISH) {
        const auto listed = ConstantWrapper(*gamedata).GetSupportedLanguages();
        if (std::ranges::find(listed, locale) == listed.end())
            locale = ENGLISH;
    }
    if (locale == ENGLISH)
        return callback(LoadEnglish());

    download(locale, [this, living = Engine::Handle(this), language = locale, callback](const LanguageFile& file) {
        // The manager may be gone by the time the file arrives, so living must be tested before
        // the member locale is read. The callback is still called, with no error if the answer has
        // merely been overtaken.
        if (file.error || !living || language != locale) // the language may have been changed meanwhile
            return callback(file.error);
        // A file that is no good doesn't end the login; English takes its place.
        if (!file.texts) {
            locale = ENGLISH;
            return callback(LoadEnglish());
        }
        UseTexts(file.texts);
        LoadLocAssets(locale, [callback] { callback(std::nullopt); });
    });
}

std::optional<ResponseError> LocalizationManager::LoadEnglish()
{
    const auto gamedata = CurrentGamedata();
    // A provider without data is an error. With no provider at all, the offline texts have to do.
    if (!gamedata && ServiceLocator::Get<IGamedataProvider>())
        return ResponseError{.message = "INVALID GAME DATA", .fatal = true};
    // Points at the table inside the game data but shares ownership of the whole, so the texts
    // outlive a change of game data.
    UseTexts(gamedata ? std::shared_ptr<const Texts>(gamedata, &gamedata->localization) : nullptr);
    return std::nullopt;
}

void LocalizationManager::UseTexts(std::shared_ptr<const Texts> newTexts)
{
    texts = std::move(newTexts);
    // The additions depend on the main table, because AddEntry skips the ids it has. They are
    // therefore built anew once the table is in place.
    additions.clear();
    LoadOfflineData();
}

void LocalizationManager::SetLanguage(std::string language, Callback callback)
{
    // Taken as given, without the matching that SetLocale does.
    locale = std::move(language);
    LoadLanguage(std::move(callback));
}

void LocalizationManager::LoadLocAssets(std::string_view fontId, std::function<void()> callback)
{
    // Without a loader the callback runs at once, so loading a language still finishes.
    if (loadAssets)
        loadAssets(fontId, std::move(callback));
    else
        callback();
}

void LocalizationManager::AddEntry(std::string_view id, std::string_view text)
{
    // An id that already has a text keeps it, so the first entry wins.
    if (!FindText(id))
        additions.emplace(id, text);
}

// Entries are read one by one, so that a mistake in one doesn't lose the others.
void LocalizationManager::LoadOfflineData()
{
    // The English file stands in if the language has none of its own. With neither, there are
    // simply no additions.
    auto document = Engine::ReadFile(offlineFolder / fmt::format("offline_loc_{}.json", locale));
    if (!document)
        document = Engine::ReadFile(offlineFolder / "offline_loc_en.json");
    if (!document)
        return;
    try {
        const Json::Value content = Json::ParseText(*document);
        const auto* items = content.is_object() ? content.get_object().if_contains("items") : nullptr;
        if (!items || !items->is_array())
            return;
        for (const Json::Value& entry : items->get_array())
            if (const auto text = TextMember(entry, "description"); !text.empty())
                AddEntry(TextMember(entry, "id"), text);
    } catch (const Json::Error& error) {
        Engine::LogError("offline texts: {}", error.what());
    }
}

} // namespace Krel

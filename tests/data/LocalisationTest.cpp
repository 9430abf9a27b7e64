/*
 * Checks how the texts of a language are fetched, stored and looked up. The first half runs
 * DownloadLanguageFile over a real CachedDownload and a temporary folder, with ContentNetwork
 * giving the answers through the main thread's queue. The second half leaves downloading out:
 * LocalisationTest hands its manager whatever the test put into file, and is itself the provider
 * of the game data. There the texts come from the game data, a language file or the offline file,
 * and the tests fix which of them is used and what remains when one fails.
 */
#include "../net/transport/MainLoop.h"
#include "data/CachedDownload.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "data/localisation/LocalizationManager.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/MainThreadManager.h"
#include "foundation/storage/CompressionHelper.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace Krel {
namespace {

using Tzor::Client::HttpResponse;
using Tzor::Client::ResponseError;
using Tzor::Client::Gamedata::GamedataWrapper;
using Tzor::Client::Gamedata::LocalizationWrapper;
namespace CompressionHelper = Tzor::Trevane::CompressionHelper;
using Tzor::Trevane::MainThreadManager;
using Tzor::Trevane::ReadFile;
using Tzor::Trevane::TemporaryFolder;
using Tzor::Trevane::WriteFile;
using Tzor::Trevane::Services::IGamedataProvider;
using Tzor::Trevane::Services::ServiceLocator;

const std::string URL = "https://content.example/gd/7/loc_fr.json.gzip";
const std::string FRENCH = R"({"pk": "id", "items": [{"id": "ID_WIN", "desc": "Gagné"}]})";

// Stands in for the content network, and always gives the same answer.
struct ContentNetwork
{
    std::optional<ResponseError> error;
    int status = 200;
    std::string body;
    // Tells a file read from the folder from one that was fetched again, which the loaded texts
    // alone can't show.
    int fetches = 0;

    CachedDownload::Fetch AsFetch()
    {
        return [this](const std::string&, CachedDownload::Progress, CachedDownload::Fetched fetched) {
            ++fetches;
            const auto response = std::make_shared<HttpResponse>(HttpResponse{status, {}, body});
            // The answer is queued instead of given inside the call, so the code under test has to
            // cope with a callback that comes later. The error is copied now, so a later change to
            // the member doesn't reach a request already made.
            MainThreadManager::Instance().QueueEvent([error = error, response, fetched = std::move(fetched)] {
                // A failed request carries no response at all, whatever status and body are set.
                fetched(error, error ? nullptr : response);
            });
        };
    }
};

class LanguageFileTest : public testing::Test
{
protected:
    // Makes a new CachedDownload for each call, so that only the files in the folder carry over
    // from one load to the next, as between two runs of the program. It also checks that the
    // callback comes just once, and not before DownloadLanguageFile has returned.
    LanguageFile Load()
    {
        std::optional<LanguageFile> result;
        CachedDownload downloads(folder.path, network.AsFetch());
        DownloadLanguageFile(downloads, URL, [&](LanguageFile file) {
            EXPECT_FALSE(result);
            result = std::move(file);
        });
        EXPECT_FALSE(result);
        // The callback writes to locals of this method, so it has to wait here until the main loop
        // has delivered the answer.
        EXPECT_TRUE(WaitFor([&] { return result.has_value(); }));
        return std::move(*result);
    }

    // Looks for any entry in the folder, not just the one at CachePath, so a leftover partial file
    // would count too.
    bool IsKept() const { return !std::filesystem::is_empty(folder.path); }

    TemporaryFolder folder;
    ContentNetwork network;
};

} // namespace

TEST_F(LanguageFileTest, KeepsWhatItCouldRead)
{
    network.body = CompressionHelper::CompressString(FRENCH);
    ASSERT_TRUE(Load().texts);
    // The network sends the file compressed, but what is stored is the unpacked text.
    EXPECT_EQ(ReadFile(CachedDownload(folder.path, {}).CachePath(URL)), FRENCH);

    // Served from the folder: the number of fetches stays at 1.
    EXPECT_EQ(Load().texts->items.at(0).text, "Gagné");
    EXPECT_EQ(network.fetches, 1);
}

TEST_F(LanguageFileTest, KeepsNothingElse)
{
    struct Case
    {
        const char* name;
        int status;
        std::string body;
        // Fatal means that the result carries an error. Otherwise both texts and error are empty,
        // and the caller can go on with another language.
        bool isFatal;
    };
    const std::string packed = CompressionHelper::CompressString(FRENCH);
    for (const Case& answer : {
             // The first two bodies are valid, so only the status can reject them. The last one
             // unpacks and parses well but holds no items, so being JSON is not enough to be
             // stored.
             Case{"a server that fails, with a body that would do", 503, packed, true},
             Case{"not found, with a body that would do", 404, packed, false},
             Case{"a page for signing in", 200, "<html>", false},
             Case{"half a file", 200, packed.substr(0, packed.size() / 2), false},
             Case{"an error as JSON", 200, CompressionHelper::CompressString(R"({"error": "busy"})"), false},
         }) {
        SCOPED_TRACE(answer.name);
        network.status = answer.status;
        network.body = answer.body;
        const LanguageFile file = Load();
        EXPECT_FALSE(file.texts);
        EXPECT_EQ(file.error.has_value(), answer.isFatal);
        EXPECT_FALSE(IsKept());
    }
    // With an error set, the status and body left by the last case no longer matter.
    network.error = ResponseError::TimedOut(false);
    EXPECT_EQ(Load().error->message, "ID_ERROR_SLOW_CONNECTION");
}

TEST_F(LanguageFileTest, ReplacesAStoredFileThatIsDamaged)
{
    network.body = CompressionHelper::CompressString(FRENCH);
    const auto path = CachedDownload(folder.path, {}).CachePath(URL);
    // Stored files are unpacked text, so the first 20 bytes of the JSON make a file that opens but
    // doesn't parse. It has to be fetched again and overwritten, or the player would be stuck with
    // it.
    WriteFile(path, FRENCH.substr(0, 20));
    EXPECT_TRUE(Load().texts);
    EXPECT_EQ(ReadFile(path), FRENCH);
}

TEST_F(LanguageFileTest, GoesOnWithoutRoomToStoreIt)
{
    network.body = CompressionHelper::CompressString(FRENCH);
    // With a plain file in place of the folder, nothing can be written below it. A failed write
    // must not cost the player the texts that were already downloaded.
    std::filesystem::remove_all(folder.path);
    WriteFile(folder.path, "a file where the folder should be");
    EXPECT_TRUE(Load().texts);
}

TEST(CachedDownloadTest, FindsTheFilesOfEarlierVersions)
{
    const CachedDownload downloads("", {});
    // The name made from the URL is pinned to a literal, because a different scheme would no
    // longer find files already stored under the old names.
    EXPECT_EQ(downloads.CachePath("abc"), "gd1099313834");
}

namespace {

// Registers itself as the game data provider for as long as the test lasts. Gamedata reads the
// member at each call, so a test can take the data away midway by setting it to null.
class LocalisationTest : public testing::Test, public IGamedataProvider
{
protected:
    LocalisationTest()
    {
        GamedataWrapper tables;
        tables.localization = {.pk = "id",
                               .items = {{"ID_A", "Win"},
                                         {"ID_B", "more points"},
                                         {"ID_PADDED", " padded "},
                                         {"ID_BOTH", "from the game data"}}};
        // German is left out of this list on purpose. English isn't listed either, yet it loads,
        // since its texts are in the game data.
        tables.constants = {.pk = "id", .items = {{"supported_lang", "fr,it"}}};
        gamedata = MakeGamedata(std::move(tables));
        ServiceLocator::Register<IGamedataProvider>(*this);

        // ID_BOTH is in both sources to show which one wins. The empty description, the entry with
        // wrong types and the bare number must not keep the good entries from loading.
        WriteFile(folder.path / "offline_loc_en.json", R"({"items": [
            {"id": "ID_BOTH", "description": "offline"}, {"id": "ID_OFFLINE", "description": "offline"},
            {"id": "ID_EMPTY", "description": ""}, {"id": 7, "description": []}, 3]})");
    }
    ~LocalisationTest() override { ServiceLocator::Unregister<IGamedataProvider>(*this); }

    std::shared_ptr<const GamedataWrapper> Gamedata() const override { return gamedata; }
    bool Initialized() const override { return gamedata != nullptr; }

    // Loads a language. Returns the error's message, or the locale that is used now.
    std::string LoadLanguage(const std::string& language)
    {
        // The callback runs before LoadLanguage returns, because the loader below answers at once.
        // An empty result would mean that it was not called.
        manager.SetLocale(language);
        std::string result;
        manager.LoadLanguage([&](const auto& error) {
            EXPECT_EQ(result, "");
            result = error ? error->message : manager.Locale();
        });
        return result;
    }

    std::shared_ptr<const GamedataWrapper> gamedata;
    TemporaryFolder folder;
    LanguageFile file;
    std::vector<std::string> downloads;
    // Declared last because it takes folder.path, and its loader uses file and downloads: members
    // are built in the order of their declaration.
    LocalizationManager manager{DeviceLocale{"de-AT", "AT"}, folder.path,
                                [this](const std::string& language, LanguageFile::Callback callback) {
                                    // Noted before answering, so the tests can also see that a
                                    // language was not asked for.
                                    downloads.push_back(language);
                                    callback(file);
                                }};
};

} // namespace

TEST_F(LocalisationTest, ReplacesWholeWords)
{
    ASSERT_EQ(LoadLanguage("en"), "en");
    // Words are split at spaces and must match an id exactly: "ID_A," with its comma stays as it
    // is. Inner runs of spaces survive, but the ends of the result are trimmed, even when the
    // blanks came from the text itself, as with ID_PADDED. ID_BOTH shows that the game data goes
    // before the offline text, and ID_EMPTY that an empty text counts as none.
    for (const auto& [text, expected] : std::vector<std::pair<const char*, const char*>>{
             {"ID_A and ID_B", "Win and more points"},
             {"ID_MISSING text", "ID_MISSING text"},
             {"ID_A, ID_A", "ID_A, Win"},
             {"an ID_A  ID_A", "an Win  Win"},
             {"  ID_A  ", "Win"},
             {"ID_PADDED", "padded"},
             {"", ""},
             {"   ", ""},
             {"ID_BOTH ID_OFFLINE ID_EMPTY", "from the game data offline ID_EMPTY"},
         })
        EXPECT_EQ(manager.Localize(text), expected) << text;
}

TEST_F(LocalisationTest, ChoosesASupportedLocale)
{
    // The part before "-" or "_" decides, in lower case, and anything unknown becomes "en". "_fr"
    // has nothing before its separator, so it falls back too. Portuguese and Spanish pass although
    // the game data lists only "fr,it": that list matters when a language is loaded, not here.
    for (const auto& [name, expected] : std::vector<std::pair<const char*, const char*>>{{"pt-BR", "pt"},
                                                                                         {"es_MX", "es"},
                                                                                         {"FR", "fr"},
                                                                                         {"zh", "en"},
                                                                                         {"", "en"},
                                                                                         {"_fr", "en"},
                                                                                         {"DEBUG", "debug"}}) {
        manager.SetLocale(name);
        EXPECT_EQ(manager.Locale(), expected) << name;
    }
    // Takes the device's locale, "de-AT", in place of the "debug" set last.
    manager.Initialize();
    EXPECT_EQ(manager.Locale(), "de");
    EXPECT_EQ(manager.Localize("ID_OFFLINE"), "offline"); // there are no offline texts in German
    // Initialize doesn't bring in the texts of the game data, so an id found only there comes back
    // unchanged.
    EXPECT_EQ(manager.Localize("ID_A"), "ID_A");
}

TEST_F(LocalisationTest, LoadsTheLanguageOrEnglish)
{
    // These texts don't pass through the code that reads a file, so their index has to be created
    // by hand before they are shared.
    file.texts = std::make_shared<LocalizationWrapper>([] {
        LocalizationWrapper texts{.pk = "id", .items = {{"ID_A", "Gagné"}}};
        CreateIndex(texts);
        return texts;
    }());
    EXPECT_EQ(LoadLanguage("fr"), "fr");
    // ID_B is missing in the French file and stays an id: the English text of the game data
    // doesn't fill the gap.
    EXPECT_EQ(manager.Localize("ID_A ID_B"), "Gagné ID_B");

    EXPECT_EQ(LoadLanguage("de"), "en"); // the game data doesn't list German
    EXPECT_EQ(manager.Localize("ID_A"), "Win");
    // German was turned down before any download was tried.
    EXPECT_EQ(downloads, std::vector<std::string>{"fr"});

    file.texts = nullptr;
    EXPECT_EQ(LoadLanguage("it"), "en"); // the Italian file can't be read
    EXPECT_EQ(manager.Localize("ID_A"), "Win");

    // A file without texts leads to English, but an error goes to the caller instead, and the
    // texts in use stay as they were.
    file.error = ResponseError{.message = "ID_ERROR_SLOW_CONNECTION"};
    EXPECT_EQ(LoadLanguage("fr"), "ID_ERROR_SLOW_CONNECTION");
    EXPECT_EQ(manager.Localize("ID_A"), "Win");

    gamedata = nullptr;
    EXPECT_EQ(LoadLanguage("en"), "INVALID GAME DATA");
    EXPECT_EQ(manager.Localize("ID_A"), "Win"); // texts outlive the game data that they came with

    bool answered = false;
    // Needs neither game data nor a download, so it succeeds although the data was just taken
    // away. It drops the loaded texts, which makes the ids themselves visible.
    manager.SetLanguage("debug", [&](const auto& error) { answered = !error; });
    EXPECT_TRUE(answered);
    EXPECT_FALSE(manager.Initialized());
    EXPECT_EQ(manager.Localize("ID_A"), "ID_A");
}

TEST_F(LocalisationTest, ShipsReadableOfflineTexts)
{
    // Reads the offline folder of the source tree instead of the fixture's. If its texts couldn't
    // be read, the id would come back and the comparison would fail.
    LocalizationManager shipped({}, SourcePath("content/offline"), {});
    shipped.Initialize();
    EXPECT_EQ(shipped.Localize("ID_BUTTON_CONTINUE"), "Continue");
}

} // namespace Krel

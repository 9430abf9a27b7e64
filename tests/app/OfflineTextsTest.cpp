/*
 * Compares the texts that the client carries for its start with the game's full texts in every
 * language listed, and checks that the startup code uses no key that they lack. The English file
 * decides which ids are needed.
 */
#include "support/Folders.h"
#include "support/TemporaryFolder.h"
#include "json/Json.h"

#include <gtest/gtest.h>

#include <regex>

namespace {

using TextsById = std::map<std::string, std::string>;

TextsById OfflineTexts(const std::string& language)
{
    TextsById texts;
    const Json::Value file =
        Json::ParseText(Tzor::Trevane::ReadFile(SourcePath("content/offline/offline_loc_" + language + ".json")));
    for (const Json::Value& item : file.at("items").as_array())
        texts[item.at("id").as_string().c_str()] = item.at("description").as_string();
    return texts;
}

} // namespace

TEST(OfflineTexts, AreCopiesOfTheGamesOwnInEveryLanguage)
{
    for (const std::string language : {"en", "fr", "pt", "de", "ru", "es", "it"}) {
        TextsById all;
        // The texts of a language are spread over several files. If an id occurs twice, merge
        // keeps the one that came first.
        for (const auto& file : std::filesystem::directory_iterator(SourcePath("content/localisation/" + language)))
            all.merge(Json::Parse<TextsById>(Tzor::Trevane::ReadFile(file)));

        TextsById offline = OfflineTexts(language);
        for (const auto& [id, english] : OfflineTexts("en")) {
            EXPECT_EQ(offline[id], all[id]) << id << " in " << language;
            // An id missing on both sides gives two empty texts, which are equal, so the check
            // above would pass it.
            EXPECT_NE(offline[id], "") << id << " in " << language;
        }
    }
}

// Until the login has fetched the game's texts there are no others, and the screen would show the bare key.
TEST(OfflineTexts, HoldAllThatTheStartShows)
{
    // Finds only keys that stand in the source as whole quoted literals. The group leaves out the
    // quotes.
    const std::regex key("\"(ID_[A-Z0-9_]+)\"");
    const TextsById offline = OfflineTexts("en");
    int found = 0;
    for (const auto& file : std::filesystem::directory_iterator(SourcePath("src/app/startup"))) {
        const std::string source = Tzor::Trevane::ReadFile(file);
        for (std::sregex_iterator match(source.begin(), source.end(), key), end; match != end; ++match, ++found)
            EXPECT_TRUE(offline.contains((*match)[1])) << (*match)[1] << " in " << file.path();
    }
    // Without a single key, for instance after the folder's files have moved, the loop would pass
    // without checking anything.
    EXPECT_GT(found, 0);
}

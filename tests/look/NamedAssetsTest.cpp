// Some data names assets in plain texts. These tests check that those assets exist; the packer checks only the fields
// that are declared to hold an asset.

#include "assets/AssetId.h"
#include "assets/AssetLibrary.h"
#include "engine/File.h"
#include "simulation/data/SplitText.h"
#include "support/Folders.h"
#include "json/Json.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <regex>

namespace Look {
namespace {

using namespace Engine;

// Each text under this key of a file, at any depth, names an asset. The asset's id is `pattern`, with the text in place
// of {}.
struct NameInData
{
    const char* file;    // below content/, without ".json"
    const char* key;     // a regular expression
    const char* pattern; // or several with " or " between them, one of which must exist
};

constexpr NameInData NAMES_IN_DATA[] = {
    {"gamedata/units", "ch", "characters_bundle/pf_chr_unit_{}.prefab"},
    {"gamedata/units", "id", "audio_bundle/Events/General/Characters/AudioEvent_{}_spawn.prefab"},
    {"gamedata/cards", "i", "ui_bundle/Art/Portraits/{}.sprite"},
    {"gamedata/chatstickers", "img", "ui_bundle/Art/Stickers/{}.sprite"},
    {"gamedata/pvpemotes", "emote_prefab", "ui_bundle/Krel/1.0_Battle/Emotes/{}.prefab"},
    {"gamedata/fte", "portrait_id", "ui_bundle/Art/Story/{}.sprite"},
    {"gamedata/fte", "arrow_prefab", "ui_bundle/Krel/FTE/{}.prefab"},
    {"gamedata/fte", "popup_prefab", "ui_bundle/{}.prefab"},
    {"gamedata/dialogue", "background", "dialog_bundle/Backgrounds/{}.prefab"},
    {"gamedata/dialogue", "port_.*", "dialog_bundle/Portraits/{}.prefab"},
    {"gamedata/pvpleagues", "id", "ui_bundle/Art/Leagues/island_{}.sprite"},
    {"gamedata/pvpleagues", "id", "ui_bundle/Krel/CommonIcons/Leagues/{}.prefab"},
    {"gamedata/pvpleagues", "lid", "{0}_bundle/{0}.scene"},
    {"gamedata/seasonleagues", "id", "ui_bundle/Art/Leagues/icon_{}_small.sprite"},
    {"gamedata/seasonleagues", "icon", "ui_bundle/Krel/CommonIcons/Leagues/{}.prefab"},
    {"gamedata/items", "icon", "ui_bundle/Krel/CommonIcons/{}.prefab"},
    {"gamedata/itemtypes", "icon", "ui_bundle/Krel/CommonIcons/{}.prefab"},
    {"gamedata/catalog", "icon", "ui_bundle/Krel/CommonIcons/{}.prefab"},
    {"gamedata/achievements", "icon", "ui_bundle/Krel/CommonIcons/{}.prefab"},
    {"gamedata/liveevents", "icon", "ui_bundle/Krel/CommonIcons/{}.prefab"},
    {"gamedata/eventinfo", "imgpath", "ui_bundle/Krel/CommonIcons/{}.prefab"},
    {"gamedata/tournaments", "icon", "ui_bundle/Krel/CommonIcons/Tournaments/{}.prefab"},
    {"gamedata/tournaments", "bg_icon", "ui_bundle/Krel/CommonIcons/Tournaments/{}.prefab"},
    {"store/products", "img", "ui_bundle/Art/Icons/{0}.sprite or ui_bundle/Art/Chests/{0}.sprite"},
    {"store/products", "cell_bg", "ui_bundle/Krel/4.0_Store/CellBackgrounds/pf_store_cell_background_{}.prefab"},
    {"resources/DB/LevelInfo", "assetpath", "{}.scene"},
    {"resources/DB/LevelInfo", "music", "audiostream_bundle/Music/{}"},
    {"resources/DB/LevelInfo", "ambience", "audiostream_bundle/Ambience/{}"},
    {"resources/DB/LevelInfo", "ambienceFX", "audio_bundle/Events/General/{}"},
    {"resources/DB/LevelInfo", "target", "Cameras/Sequences/{}.prefab"},
};

// Keys of any template, scene or clip whose texts name assets. `pattern` is as in NameInData.
struct NameInTemplates
{
    const char* keys; // a regular expression
    const char* pattern;
};

constexpr NameInTemplates NAMES_IN_TEMPLATES[] = {
    {"effect|EC_ID", "fx_bundle/EC/{}.prefab"},
    {"move", "fx_bundle/Moves/{}.prefab"},
    {"audioId", "audio_bundle/Events/General/{}.prefab"},
    {"[a-z]+Sound", "audio_bundle/audiobanks/AudioEvent_{}.prefab"},
};

// The texts by their key, each with one of the files that hold it.
using TextsByKey = std::map<std::string, std::map<std::string, std::string>>;

// Leaves out references to objects, which begin with a slash.
void GatherTexts(const Json::Value& value, std::string_view key, const std::string& file, TextsByKey& texts)
{
    if (const auto* object = value.if_object()) {
        for (const auto& member : *object)
            GatherTexts(member.value(), member.key(), file, texts);
    } else if (const auto* list = value.if_array()) {
        for (const Json::Value& element : *list)
            GatherTexts(element, key, file, texts);
    } else if (const auto* text = value.if_string(); text && !text->empty() && !text->starts_with('/')) {
        // A clip's sounds have their times as keys ("0.4": "PlaySound splash"), so they are listed under "eventSound".
        const std::string_view whole = *text;
        if (constexpr std::string_view call = "PlaySound "; whole.starts_with(call))
            texts["eventSound"].emplace(whole.substr(call.size()), file);
        else
            texts[std::string(key)].emplace(whole, file);
    }
}

bool AnyExists(AssetLibrary& assets, std::string_view ids)
{
    return std::ranges::any_of(Tzor::Simulation::SplitText(ids, " or "),
                               [&](std::string_view id) { return assets.Exists(std::string(id)); });
}

TextsByKey TextsOfAllTemplates(AssetLibrary& assets)
{
    std::vector<std::string> bundles{""};
    for (const auto& file : std::filesystem::directory_iterator(assets.Folder() / AssetLibrary::BUNDLE_FOLDER))
        if (file.path().string().ends_with("_bundle"))
            bundles.push_back(file.path().filename());

    TextsByKey texts;
    for (const std::string& name : bundles) {
        const auto bundle = assets.OpenBundle(name);
        for (const std::string& entry : bundle->Names())
            if (entry.ends_with(".prefab") || entry.ends_with(".scene") || entry.ends_with(".clip"))
                GatherTexts(Json::ParseText(bundle->Read(entry).value()), "", entry.substr(BUNDLE_ENTRY_PREFIX.size()),
                            texts);
    }
    return texts;
}

} // namespace

TEST(NamedAssets, AllThatTheGameDataOrATemplateNamesExists)
{
    AssetLibrary assets;
    const auto expectAll = [&](const TextsByKey& texts, const char* keys, const char* pattern) {
        const std::regex wanted(keys);
        size_t found = 0;
        for (const auto& [key, names] : texts) {
            if (!std::regex_match(key, wanted))
                continue;
            found += names.size();
            for (const auto& [name, file] : names)
                EXPECT_TRUE(AnyExists(assets, fmt::format(fmt::runtime(pattern), name)))
                    << file << ": " << key << ": " << name << " needs " << fmt::format(fmt::runtime(pattern), name);
        }
        EXPECT_GT(found, 0u) << "nothing stands under " << keys << " for " << pattern;
    };

    for (const auto& [file, key, pattern] : NAMES_IN_DATA) {
        TextsByKey texts;
        GatherTexts(Json::ParseText(ReadFile(SourcePath(fmt::format("content/{}.json", file))).value()), "", file,
                    texts);
        expectAll(texts, key, pattern);
    }
    const TextsByKey texts = TextsOfAllTemplates(assets);
    for (const auto& [keys, pattern] : NAMES_IN_TEMPLATES)
        expectAll(texts, keys, pattern);
}

TEST(NamedAssets, EverySoundOfNoSingleUnitIsPlayed)
{
    AssetLibrary assets;
    std::set<std::string> named;
    for (const auto& [key, names] : TextsOfAllTemplates(assets))
        if (key != "name") // a sound's own object has the sound's name, which says nothing about its use
            for (const auto& [name, file] : names)
                named.insert(NormalId(name.substr(name.rfind('/') + 1)));

    constexpr std::string_view SOUND = "events/general/audioevent_fx_", ENDING = ".prefab";
    size_t found = 0;
    for (const std::string& entry : assets.OpenBundle("audio_bundle")->Names()) {
        if (entry.find(SOUND) == std::string::npos)
            continue;
        ++found;
        const std::string sound =
            entry.substr(entry.rfind('/') + 1, entry.size() - entry.rfind('/') - 1 - ENDING.size());
        EXPECT_TRUE(named.contains(sound) || named.contains(sound + std::string(ENDING))) << sound;
    }
    EXPECT_GT(found, 0u);
}

} // namespace Look

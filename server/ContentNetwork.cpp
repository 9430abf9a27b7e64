/*
 * Builds a map from paths to finished responses, which Find looks up. Publish fills it with the
 * packed game data and languages, the pages of odds and the files that name the server's address,
 * and sets the descriptor that leads to the current data. PublishDownloads adds a folder of assets
 * and their manifest. Everything goes through Add, which replaces what stood under the same path
 * and leaves all other paths alone.
 */
#include "server/ContentNetwork.h"

#include "data/gamedata/Gamedata.h"
#include "engine/File.h"
#include "foundation/storage/CompressionHelper.h"
#include "foundation/storage/Digest.h"
#include "model/ManifestInfo.h"
#include "net/client/BuildInfo.h"
#include "net/transport/Url.h"
#include "server/store/ChestContents.h"
#include "json/Find.h"
#include "json/Json.h"

#include <fmt/format.h>
#include <zlib.h>

namespace Tzor::Server {

namespace {

constexpr const char* CLIENT_VERSION = "v3.0.1";
constexpr const char* JSON = "application/json";
constexpr const char* GZIP = "application/x-gzip";

} // namespace

void ContentNetwork::Publish(const Client::Gamedata::Content& content, const std::string& address)
{
    // Whatever may throw comes first, so that unreadable content changes nothing.
    auto newGamedata = Client::Gamedata::LoadGamedata(content.gamedata);
    std::map<std::string, std::string> oddsPages; // by language
    for (const auto& [language, texts] : content.languages)
        oddsPages[language] = MakeOddsPage(texts);
    // Empty text is allowed and means no products. If the parse throws, the assignment doesn't
    // happen and the old products stay.
    products = content.products.empty() ? Client::Model::Products()
                                        : Json::Parse<Client::Model::ProductWrapper>(content.products).products;
    // Only the pointer changes, so callers of SharedGamedata keep the data they hold. References
    // from Gamedata may end here.
    gamedata = std::move(newGamedata);

    std::string all = content.gamedata;
    for (const auto& [language, texts] : content.languages)
        all += texts;
    // The version covers the languages too, so a change in one text is enough for a new folder.
    // The hash covers the game data alone.
    descriptor.version = Trevane::Md5(all).substr(0, 12);
    descriptor.hash = Trevane::Md5(content.gamedata);

    const std::string folder = "/gamedata/" + descriptor.version;
    descriptor.url = address + folder + "/data.json.gzip";
    Add(folder + "/data.json.gzip", Trevane::CompressionHelper::CompressString(content.gamedata), GZIP);
    for (const auto& [language, texts] : content.languages) {
        Add(folder + "/loc_" + language + ".json.gzip", Trevane::CompressionHelper::CompressString(texts), GZIP);
        Add(folder + "/probability_loc_" + language + ".html", oddsPages[language], "text/html; charset=utf-8");
    }

    // These paths don't contain the data's version, so each Publish overwrites them with the
    // current address.
    for (const char* platform : {"android", "ios"})
        Add(fmt::format("/servers/{}/{}.json", platform, CLIENT_VERSION), Json::ToText({{"server", address}}), JSON);
    Add("/production.json", Json::ToText({{"default", address}}), JSON);
}

void ContentNetwork::PublishDownloads(const std::filesystem::path& folder)
{
    const std::string build = fmt::format("/assets/android/{}/", Client::BuildInfo::CL);
    Client::Model::ManifestInfo manifest;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        if (!file.is_regular_file())
            continue;
        // The manifest is added after the loop, so it isn't published if a file can't be read,
        // though the files before it are already on offer.
        auto bytes = Engine::ReadFile(file.path());
        if (!bytes)
            throw std::filesystem::filesystem_error("can't be read", file.path(),
                                                    std::make_error_code(std::errc::io_error));

        // Generic form has forward slashes on every platform, which the test for "Bundles/" and
        // the URL need. The file Bundles/a keeps that name here and is offered as Bundles/a.gz.
        const std::string name = file.path().lexically_relative(folder).generic_string();
        const bool isPacked = name.starts_with("Bundles/");
        auto& entry = manifest.assetList.emplace_back();
        entry.assetName = isPacked ? name + ".gz" : name;
        entry.uncompressed_assetName = name;
        // Must come before the packing, as this is the unpacked size. The checksum comes after it
        // and covers the bytes that are sent.
        entry.assetSize = std::ssize(*bytes);
        if (isPacked)
            bytes = Trevane::CompressionHelper::CompressString(*bytes);
        entry.assetCRC = crc32_z(0, reinterpret_cast<const Bytef*>(bytes->data()), bytes->size());
        // Only the path is escaped; the manifest keeps the plain name. The bytes are moved away
        // here, so nothing may read them afterwards.
        Add(build + Client::EscapePath(entry.assetName), std::move(*bytes),
            isPacked ? GZIP : "application/octet-stream");
    }
    Add(build + "DLCManifest.json", Json::WriteText(manifest), JSON);
}

const Client::Model::Product* ContentNetwork::FindProduct(std::string_view id) const
{
    // Publish replaces the products, so the result shouldn't be kept beyond it.
    const auto* found = Json::FindRowIf(products, [&](const auto& product) { return product->id == id; });
    return found ? found->get() : nullptr;
}

void ContentNetwork::Add(const std::string& path, std::string bytes, const char* type)
{
    // The body is shared, so a copy of the response costs little and survives the replacement of
    // this entry.
    files[path] = {200, type, std::make_shared<const std::string>(std::move(bytes))};
}

const HttpResponse* ContentNetwork::Find(const std::string& path) const
{
    return Json::FindValue(files, path);
}

} // namespace Tzor::Server

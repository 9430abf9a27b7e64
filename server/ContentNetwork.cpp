#include "server/ContentNetwork.h"

#include "data/gamedata/Gamedata.h"
#include "foundation/storage/CompressionHelper.h"
#include "foundation/storage/Digest.h"
#include "json/Json.h"

namespace Tzor::Server {

namespace {

constexpr const char* CLIENT_VERSION = "v3.0.1";
constexpr const char* JSON = "application/json";
constexpr const char* GZIP = "application/x-gzip";

} // namespace

void ContentNetwork::Publish(const Client::Gamedata::Content& content, const std::string& address)
{
    auto newGamedata = Client::Gamedata::LoadGamedata(content.gamedata);
    products = content.products.empty() ? Client::Model::Products()
                                        : Json::Parse<Client::Model::ProductWrapper>(content.products).products;
    gamedata = std::move(newGamedata);

    std::string all = content.gamedata;
    for (const auto& [language, texts] : content.languages)
        all += texts;
    descriptor.version = Trevane::Md5(all).substr(0, 12);
    descriptor.hash = Trevane::Md5(content.gamedata);

    const std::string folder = "/gamedata/" + descriptor.version;
    descriptor.url = address + folder + "/data.json.gzip";
    Add(folder + "/data.json.gzip", Trevane::CompressionHelper::CompressString(content.gamedata), GZIP);
    for (const auto& [language, texts] : content.languages)
        Add(folder + "/loc_" + language + ".json.gzip", Trevane::CompressionHelper::CompressString(texts), GZIP);

    for (const char* platform : {"android", "ios"})
        Add(fmt::format("/servers/{}/{}.json", platform, CLIENT_VERSION), Json::ToText({{"server", address}}), JSON);
    Add("/production.json", Json::ToText({{"default", address}}), JSON);
}

const Client::Model::Product* ContentNetwork::FindProduct(std::string_view id) const
{
    const auto found = std::ranges::find_if(products, [&](const auto& product) { return product->id == id; });
    return found == products.end() ? nullptr : found->get();
}

void ContentNetwork::Add(const std::string& path, std::string bytes, const char* type)
{
    files[path] = {200, type, std::make_shared<const std::string>(std::move(bytes))};
}

const HttpResponse* ContentNetwork::Find(const std::string& path) const
{
    const auto found = files.find(path);
    return found == files.end() ? nullptr : &found->second;
}

} // namespace Tzor::Server

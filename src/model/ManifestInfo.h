#pragma once
// The files that the content network holds for a build: "DLCManifest.json".

#include "json/Fields.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

struct ManifestInfo
{
    struct ManifestAsset
    {
        // The file's path in the build's folder; if it ends in ".gz", the client stores the file unpacked, without that
        // ending.
        std::string assetName;
        std::string uncompressed_assetName;
        uint32_t assetCRC = 0; // CRC-32 of the bytes as they are published
        int64_t assetSize = 0; // in bytes, of the file as the client stores it

        template <class F> static void Fields(F& f)
        {
            f("asset_id", &ManifestAsset::assetName);
            f("uncompressed_asset_id", &ManifestAsset::uncompressed_assetName);
            f("asset_crc", &ManifestAsset::assetCRC);
            f("asset_size", &ManifestAsset::assetSize);
        }
    };

    std::vector<ManifestAsset> assetList;

    template <class F> static void Fields(F& f) { f("asset_list", &ManifestInfo::assetList); }
};

} // namespace Tzor::Client::Model

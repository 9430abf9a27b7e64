#pragma once
// The results of earlier baking, by the hash of everything that they depend on. All checkouts and builds of a user
// share one folder, and any number of packers and threads may use it at once. The folder can be deleted at any time.

#include "pack/Step.h"

#include <atomic>
#include <functional>
#include <optional>

namespace Pack {

class BakeCache
{
public:
    explicit BakeCache(std::filesystem::path folder);

    static std::filesystem::path UsersFolder(); // the folder vortiglade/pack in the user's XDG cache

    // Returns what the step makes of the job. Runs it only if the result isn't in the cache.
    std::vector<Baked> Bake(const Step& step, Job& job);

    // Returns the result of the work. Runs it only if the result isn't in the cache. The key is the Digest of
    // everything that the result depends on.
    std::vector<Baked> Remember(const std::string& key, const std::function<std::vector<Baked>()>& work);

    int BakedCount() const { return bakedCount; } // how many results weren't in the cache

    // Deletes results that no packer has used for a month.
    void Trim() const;

private:
    std::optional<std::vector<Baked>> Find(const std::string& key) const;
    void Store(const std::string& key, const std::vector<Baked>& assets) const;

    std::filesystem::path folder;
    std::atomic<int> bakedCount = 0;
};

} // namespace Pack

/*
 * Keeps baked assets in one folder, as files named by hashes. Bake needs two lookups, because the
 * files that a step reads are known only after it has run: the job's key finds their names, and
 * their present contents complete the key of the results. Remember needs one, as its caller's key
 * already covers everything. Both hold a KeyLock from the lookup until the result is stored. Find
 * treats an unreadable entry as absent and renews the time by which Trim judges age.
 */
#include "pack/output/BakeCache.h"

#include "engine/File.h"
#include "pack/output/Digest.h"
#include "json/Json.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <chrono>

namespace Pack {

namespace {

namespace fs = std::filesystem;

constexpr std::chrono::days Lifetime(30);

// An entry of the cache is a line of JSON with a list of StoredAssets, and then the bytes of all the assets.
struct StoredAsset
{
    std::string id;
    // The bytes have no separators: with sizes 3 and 5, the second asset takes bytes 3 to 7 after
    // the head's line.
    size_t size = 0;
    bool isSprite = false;
    std::string atlas;
    float pixelsPerUnit = 1;
    std::vector<float> border;
    float bleed = 0;

    template <class F> static void Fields(F& f)
    {
        f("id", &StoredAsset::id);
        f("size", &StoredAsset::size);
        f("isSprite", &StoredAsset::isSprite);
        f("atlas", &StoredAsset::atlas);
        f("pixelsPerUnit", &StoredAsset::pixelsPerUnit);
        f("border", &StoredAsset::border);
        f("bleed", &StoredAsset::bleed);
    }
};

// Makes a second packer wait for the first one's result instead of baking the same file.
class KeyLock
{
public:
    // flock belongs to the opened file, and each KeyLock opens its own, so threads of one process
    // exclude each other too. O_CLOEXEC keeps a started program from inheriting the descriptor and
    // with it the lock. If the file can't be opened, the work goes on unlocked, at worst done
    // twice.
    explicit KeyLock(const fs::path& file) : descriptor(open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600))
    {
        if (descriptor >= 0)
            flock(descriptor, LOCK_EX);
    }
    ~KeyLock()
    {
        // Closing the descriptor releases the lock.
        if (descriptor >= 0)
            close(descriptor);
    }
    KeyLock(const KeyLock&) = delete;
    KeyLock& operator=(const KeyLock&) = delete;

private:
    int descriptor;
};

// The key of a job's results also covers the other files that it reads. None if one of those is gone.
std::optional<std::string> ResultKey(const std::string& jobKey, const std::vector<Baked>& filesRead, Job job)
{
    Digest digest;
    digest.Add(jobKey);
    try {
        // Contents are read anew, so a changed file leads to another key. The order of the files
        // matters, and it is the same on storing and on finding because the list is stored in
        // order.
        for (const Baked& file : filesRead)
            digest.Add(file.id).Add(job.Read(file.id));
    } catch (const Mistake&) {
        return std::nullopt;
    }
    return digest.Finish();
}

} // namespace

BakeCache::BakeCache(fs::path folder) : folder(std::move(folder))
{
    // Without the folder, lookups find nothing and the work is done each time.
    std::error_code ignored;
    fs::create_directories(this->folder, ignored);
}

fs::path BakeCache::UsersFolder()
{
    const char* cache = std::getenv("XDG_CACHE_HOME");
    const char* home = std::getenv("HOME");
    // An empty XDG_CACHE_HOME counts as unset. With HOME=/home/me the result is
    // /home/me/.cache/vortiglade/pack.
    const fs::path base = cache && *cache ? fs::path(cache)
                          : home          ? fs::path(home) / ".cache"
                                          : fs::temp_directory_path();
    return base / "vortiglade" / "pack";
}

std::vector<Baked> BakeCache::Bake(const Step& step, Job& job)
{
    // Without a list of its code, a step's key couldn't reflect changes to that code, so its
    // results are neither cached nor counted.
    if (step.code.empty()) {
        step.bake(job);
        return job.TakeResults();
    }

    Digest digest;
    digest.Add(step.ending).Add(job.Id()).Add(job.Bytes());
    for (const std::string_view code : step.code)
        digest.AddCode(code);
    const std::string jobKey = digest.Finish();

    // The job's own key leads to the names of the other files that it read the last time.
    const KeyLock lock(folder / (jobKey + ".lock"));
    // A packer that waited for the lock finds the fresh results here. If a file has changed since,
    // the second Find misses, while the results for its earlier content stay under their own key.
    if (const auto filesRead = Find(jobKey))
        if (const auto key = ResultKey(jobKey, *filesRead, job))
            if (auto results = Find(*key))
                return std::move(*results);

    ++bakedCount;
    step.bake(job);
    std::vector<Baked> results = job.TakeResults();
    std::vector<Baked> filesRead;
    // A file is stored as an asset with an id and no bytes, so the list has the same format as
    // results.
    for (const std::string& file : job.FilesRead())
        filesRead.push_back({file});
    // If a file has vanished since it was read, nothing is stored and the next run bakes again.
    if (const auto key = ResultKey(jobKey, filesRead, job)) {
        Store(*key, results);
        Store(jobKey, filesRead);
    }
    return results;
}

std::vector<Baked> BakeCache::Remember(const std::string& key, const std::function<std::vector<Baked>()>& work)
{
    const KeyLock lock(folder / (key + ".lock"));
    // If the work throws, nothing is stored and the lock's destructor lets the next one try.
    if (auto known = Find(key))
        return std::move(*known);
    ++bakedCount;
    std::vector<Baked> results = work();
    Store(key, results);
    return results;
}

std::optional<std::vector<Baked>> BakeCache::Find(const std::string& key) const
{
    const std::optional<std::string> entry = Engine::ReadFile(folder / key);
    // JSON escapes line breaks within strings, so the first one in the entry ends the head.
    const size_t headSize = entry ? entry->find('\n') : std::string::npos;
    if (headSize == std::string::npos)
        return std::nullopt;

    std::vector<StoredAsset> head;
    try {
        head = Json::Parse<std::vector<StoredAsset>>(std::string_view(*entry).substr(0, headSize));
    } catch (const Json::Error&) {
        return std::nullopt;
    }

    std::vector<Baked> assets;
    std::string_view rest = std::string_view(*entry).substr(headSize + 1);
    for (const StoredAsset& stored : head) {
        // Guards the cuts below against an entry that was cut short. The border is copied into an
        // array of fixed size, which a longer list would overrun.
        if (stored.size > rest.size() || stored.border.size() != 4)
            return std::nullopt;
        assets.push_back({stored.id,
                          std::string(rest.substr(0, stored.size)),
                          stored.isSprite,
                          {stored.atlas, stored.pixelsPerUnit, {}, stored.bleed}});
        std::ranges::copy(stored.border, assets.back().sprite.border.begin());
        rest.remove_prefix(stored.size);
    }
    // Makes Trim count from the last use instead of from the baking. Failure is harmless, as the
    // assets are already in memory.
    std::error_code ignored;
    fs::last_write_time(folder / key, fs::file_time_type::clock::now(), ignored);
    return assets;
}

void BakeCache::Store(const std::string& key, const std::vector<Baked>& assets) const
{
    std::vector<StoredAsset> head;
    // The sizes must be in the same order as the bytes appended below, since Find locates an asset
    // by the sizes before it.
    for (const auto& [id, bytes, isSprite, sprite] : assets)
        head.push_back({id, bytes.size(), isSprite, sprite.atlas, sprite.pixelsPerUnit,
                        std::vector(sprite.border.begin(), sprite.border.end()), sprite.bleed});
    std::string entry = Json::WriteText(head) + '\n';
    for (const Baked& asset : assets)
        entry += asset.bytes;
    Engine::ReplaceFile(folder / key, entry);
}

void BakeCache::Trim() const
{
    const auto oldest = fs::file_time_type::clock::now() - Lifetime;
    std::error_code error;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, error))
        if (entry.last_write_time(error) < oldest && !error)
            fs::remove(entry.path(), error);
}

} // namespace Pack

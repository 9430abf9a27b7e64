/*
 * Holds keyed values as one JSON object in memory and writes them back as a whole. The constructor
 * loads them from the storage, the setters and deletions note in `changed` whether anything
 * differs, and Flush, which the destructor calls too, writes if so. Getters answer from memory and
 * give the fallback if the key is missing or holds another kind of value. Instances nest: each
 * remembers the one before it, so they must be destroyed in reverse order.
 */
#include "engine/Preferences.h"

#include "engine/Log.h"

#include <boost/json.hpp>

#include <cassert>
#include <cerrno>
#include <cmath>
#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <iterator>
#include <unistd.h>

namespace Engine {

namespace {

Preferences* instance = nullptr;

bool WriteAll(int file, std::string_view bytes)
{
    // write may take just a part of the bytes or be interrupted by a signal; both go round again.
    // Without the fsync, the rename in Write could reach the disk before the bytes do.
    while (!bytes.empty()) {
        const ssize_t written = write(file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR)
            continue;
        if (written <= 0)
            return false;
        bytes.remove_prefix(written);
    }
    return fsync(file) == 0;
}

} // namespace

std::optional<std::string> PreferencesFile::Read()
{
    std::error_code error;
    // Stays true unless the file is missing or has been read. Write then refuses, so bytes that
    // couldn't be read aren't replaced.
    isUnreadable = std::filesystem::status(path, error).type() != std::filesystem::file_type::not_found;
    if (!isUnreadable)
        return std::nullopt;
    try {
        if (std::ifstream file(path, std::ios::binary); file) {
            std::string bytes(std::istreambuf_iterator<char>(file), {});
            isUnreadable = false;
            return bytes;
        }
    } catch (const std::exception&) {
        // What reading a folder or a broken disk throws says no more than the line below.
    }
    LogError("{} can't be read now; it stays as it is, and nothing is kept in it", path.string());
    return std::nullopt;
}

bool PreferencesFile::Write(std::string_view bytes)
{
    if (isUnreadable)
        return false;
    std::error_code error;
    std::filesystem::create_directories(path.parent_path(), error);

    // In the same folder, since a rename can replace the old file in one step just within one file
    // system.
    const std::string temporary = path.string() + ".new";
    unlink(temporary.c_str()); // may be left of an earlier run, with other rights
    const int file = open(temporary.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    bool written = file >= 0 && WriteAll(file, bytes);
    if (file >= 0)
        written = close(file) == 0 && written;
    if (written && rename(temporary.c_str(), path.c_str()) == 0)
        return true;

    // Logged before the unlink, which may change errno.
    LogError("can't write {}: {}", path.string(), std::strerror(errno));
    unlink(temporary.c_str());
    return false;
}

Preferences::Preferences(std::unique_ptr<PreferencesStorage> storage)
    : storage(std::move(storage)), previous(std::exchange(instance, this))
{
    // The parameter of the same name is empty by now, hence `this->`. Without a storage the values
    // live in memory alone.
    const std::optional<std::string> bytes = this->storage ? this->storage->Read() : std::nullopt;
    if (!bytes)
        return;
    // A text that isn't UTF-8 mustn't cost all the others.
    const boost::json::parse_options options{.allow_invalid_utf8 = true};
    boost::json::error_code error;
    const boost::json::value stored = boost::json::parse(*bytes, error, {}, options);
    if (const auto* object = stored.if_object(); object && !error)
        values = *object;
    else
        LogError("the stored preferences are damaged; starting with none");
}

Preferences::~Preferences()
{
    Flush();
    instance = previous;
}

Preferences& Preferences::Instance()
{
    assert(instance);
    return *instance;
}

void Preferences::Set(std::string_view key, boost::json::value value)
{
    // Adds a missing key as null, which differs from what the typed setters pass and so counts as
    // a change.
    boost::json::value& stored = values[key];
    changed = changed || stored != value;
    stored = std::move(value);
}

void Preferences::SetInt(std::string_view key, int value)
{
    Set(key, value);
}

void Preferences::SetFloat(std::string_view key, float value)
{
    Set(key, std::isfinite(value) ? double(value) : 0.0); // JSON has no other numbers
}

void Preferences::SetString(std::string_view key, std::string_view value)
{
    Set(key, boost::json::string(value));
}

int Preferences::GetInt(std::string_view key, int otherwise) const
{
    const auto* value = values.if_contains(key);
    // Kinds aren't converted: after SetFloat with 3, this gives `otherwise`.
    return value && value->is_int64() ? int(value->get_int64()) : otherwise;
}

float Preferences::GetFloat(std::string_view key, float otherwise) const
{
    const auto* value = values.if_contains(key);
    return value && value->is_double() ? float(value->get_double()) : otherwise;
}

std::string Preferences::GetString(std::string_view key, std::string_view otherwise) const
{
    const auto* value = values.if_contains(key);
    return std::string(value && value->is_string() ? std::string_view(value->get_string()) : otherwise);
}

bool Preferences::HasKey(std::string_view key) const
{
    return values.contains(key);
}

void Preferences::DeleteKey(std::string_view key)
{
    // The erase stands first because `||` would skip it once `changed` is true.
    changed = values.erase(key) > 0 || changed;
}

void Preferences::DeleteAll()
{
    changed = changed || !values.empty();
    values.clear();
}

bool Preferences::Flush()
{
    if (!changed || !storage)
        return true;
    // After a failed write this stays true, so that the next Flush tries again.
    changed = !storage->Write(boost::json::serialize(values));
    return !changed;
}

} // namespace Engine

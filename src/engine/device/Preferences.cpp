#include "engine/device/Preferences.h"

#include "engine/File.h"
#include "engine/Log.h"

#include <boost/json.hpp>

#include <cassert>
#include <chrono>
#include <cmath>

namespace Engine {

namespace {

Preferences* instance = nullptr;

bool IsUnreadable(const std::filesystem::path& file)
{
    std::error_code error;
    return !ReadFile(file) && std::filesystem::status(file, error).type() != std::filesystem::file_type::not_found;
}

void SetAside(const std::filesystem::path& file)
{
    std::error_code error;
    const std::string name = file.string() + ".damaged";
    std::filesystem::rename(file, name, error);
    if (!error)
        LogError("{} is damaged; it is called {} now", file.string(), name);
}

} // namespace

std::optional<std::string> PreferencesFile::Read()
{
    const std::optional<std::string> bytes = ReadFile(path);
    if (bytes && isIntact(*bytes))
        return bytes;

    const std::optional<std::string> copied = ReadFile(Copy());
    const bool isCopyIntact = copied && isIntact(*copied);
    const bool isFileUnreadable = IsUnreadable(path);
    isUnreadable = !isCopyIntact && (isFileUnreadable || IsUnreadable(Copy()));
    if (isUnreadable) {
        LogError("{} can't be read now; it stays as it is, and nothing is kept in it", path.string());
        return std::nullopt;
    }
    if (bytes || isFileUnreadable) // not a file that somebody has just written for the first time
        SetAside(path);
    if (isCopyIntact) {
        ReplaceFile(path, *copied);
        return copied;
    }
    if (copied)
        SetAside(Copy());
    return std::nullopt;
}

bool PreferencesFile::Write(std::string_view bytes)
{
    constexpr bool WAITS_FOR_DISK = false; // for the copy: the file itself is already on the disk
    return !isUnreadable && ReplaceFile(path, bytes) && ReplaceFile(Copy(), bytes, WAITS_FOR_DISK);
}

Preferences::Preferences(std::unique_ptr<PreferencesStorage> storage)
    : storage(std::move(storage)), previous(std::exchange(instance, this))
{
    const std::optional<std::string> bytes = this->storage ? this->storage->Read() : std::nullopt;
    if (!bytes)
        return;
    // One text that isn't UTF-8 mustn't make all others unreadable.
    const boost::json::parse_options options{.allow_invalid_utf8 = true};
    boost::system::error_code error;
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
    Set(key, std::isfinite(value) ? double(value) : 0.0); // JSON has no infinity and no NaN
}

void Preferences::SetString(std::string_view key, std::string_view value)
{
    Set(key, boost::json::string(value));
}

int Preferences::GetInt(std::string_view key, int otherwise) const
{
    const auto* value = values.if_contains(key);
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
    changed = values.erase(key) > 0 || changed;
}

void Preferences::DeleteAll()
{
    changed = changed || !values.empty();
    values.clear();
}

void Preferences::FinishWriting()
{
    if (writing.valid() && !writing.get())
        changed = true;
}

void Preferences::FlushInBackground()
{
    if (writing.valid() && writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
        return;
    FinishWriting();
    if (std::exchange(changed, false) && storage)
        writing = std::async(std::launch::async,
                             [this, bytes = boost::json::serialize(values)] { return storage->Write(bytes); });
}

bool Preferences::Flush()
{
    FinishWriting();
    if (!changed || !storage)
        return true;
    changed = !storage->Write(boost::json::serialize(values));
    return !changed;
}

} // namespace Engine

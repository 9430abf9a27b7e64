#pragma once
// Small values that this device remembers between runs, by key: ints, floats and texts. Start-up makes the one object
// of this class, which is then Preferences::Instance() as long as it lives. Main thread only.
//
// After a change nothing more needs to be called: the owner calls FlushInBackground every few seconds. Flush waits for
// the disk, so call it only if a value must be stored before the program goes on, such as a new account or a purchase.
// Both write all changes or, when they fail, none, and try again at the next call. A key that holds another type than
// the one asked for counts as absent.

#include <boost/json/object.hpp>

#include <filesystem>
#include <functional>
#include <future>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

// Keeps the bytes of the preferences. An encrypting storage passes them on to another storage. Write is called on any
// thread, but never by two at once.
class PreferencesStorage
{
public:
    virtual ~PreferencesStorage() = default;
    virtual std::optional<std::string> Read() = 0;  // std::nullopt if nothing is stored or it can't be read
    virtual bool Write(std::string_view bytes) = 0; // replaces all at once, or changes nothing
};

// A file that only its owner can read, with a copy in the same folder. A damaged file is renamed to NAME.damaged, and
// the copy takes its place. If the file exists but neither it nor its copy can be read, as on a phone that is still
// locked, this object never replaces it, since its content would be lost.
class PreferencesFile : public PreferencesStorage
{
public:
    using Check = std::function<bool(std::string_view bytes)>; // whether the bytes are undamaged

    PreferencesFile(std::filesystem::path path, Check isIntact) : path(std::move(path)), isIntact(std::move(isIntact))
    {
    }
    std::optional<std::string> Read() override;
    bool Write(std::string_view bytes) override;

private:
    std::filesystem::path Copy() const { return path.string() + ".copy"; }

    const std::filesystem::path path;
    const Check isIntact;
    bool isUnreadable = false;
};

class Preferences
{
public:
    // Without a storage, the values are lost when the object is destroyed.
    explicit Preferences(std::unique_ptr<PreferencesStorage> storage = nullptr);
    ~Preferences(); // flushes
    Preferences(const Preferences&) = delete;
    Preferences& operator=(const Preferences&) = delete;
    static Preferences& Instance();

    void SetInt(std::string_view key, int value);
    void SetFloat(std::string_view key, float value);
    void SetString(std::string_view key, std::string_view value);
    int GetInt(std::string_view key, int otherwise = 0) const;
    float GetFloat(std::string_view key, float otherwise = 0) const;
    std::string GetString(std::string_view key, std::string_view otherwise = {}) const;

    bool HasKey(std::string_view key) const;
    void DeleteKey(std::string_view key);
    void DeleteAll();
    bool Flush();
    void FlushInBackground(); // does nothing while the last such call is still writing

private:
    void Set(std::string_view key, boost::json::value value);
    void FinishWriting();

    std::unique_ptr<PreferencesStorage> storage;
    boost::json::object values;
    bool changed = false;
    std::future<bool> writing; // a write on another thread, which returns whether it succeeded
    Preferences* previous;
};

} // namespace Engine

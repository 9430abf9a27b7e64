#pragma once
// The mistakes that one run of the packer has found. Any thread may add some.

#include "pack/Step.h"
#include "pack/language/Yaml.h"

#include <map>
#include <mutex>
#include <set>
#include <string>
#include <tuple>
#include <vector>

namespace Pack {

class Report
{
public:
    explicit Report(std::filesystem::path contentFolder) : contentFolder(std::move(contentFolder)) {}

    // Runs the work. If it throws, returns false and notes the error for this file and line. A Mistake has a line of
    // its own, and may name another file.
    template <class Work> bool Try(const std::string& file, int line, const Work& work)
    {
        try {
            work();
            return true;
        } catch (const Mistake& mistake) {
            Add(mistake.file.empty() ? file : mistake.file, mistake.line, mistake.what());
        } catch (const std::exception& error) {
            Add(file, line, error.what());
        }
        return false;
    }

    template <class Work> bool Try(const Node& place, const Work& work)
    {
        return Try(place.file ? *place.file : "", place.line, work);
    }

    void Add(const std::string& file, int line, const std::string& text);

    // The mistakes as "FILE:LINE: what is wrong", sorted by file and line. A mistake in a shared piece is listed once,
    // for the first template that uses it, with the number of the others.
    std::vector<std::string> Lines() const;

private:
    std::string Fault(const std::string& file, int line, const std::string& text) const;

    const std::filesystem::path contentFolder;
    mutable std::mutex mutex;
    std::map<std::tuple<std::string, int, std::string>, std::set<std::string>> mistakes; // by file, line, fault
};

} // namespace Pack

#pragma once
// A YAML document as a tree of values, each of which knows where it was written.

#include "json/Fields.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Pack {

struct Node
{
    enum Kind
    {
        NONE, // ~, or nothing at all
        SCALAR,
        LIST,
        MAP,
    };

    Kind kind = NONE;
    std::string key;         // under which it stands in its map
    std::string text;        // of a scalar
    bool isQuoted = false;   // then it is a text, whatever it looks like
    std::vector<Node> items; // of a list or map, in their order
    std::shared_ptr<const std::string> file;
    int line = 0;

    const Node* Find(std::string_view name) const;
    std::vector<std::string_view> Keys() const;
    void Erase(std::string_view name);

    // Puts the value under its key. A map is merged into the one that is there; none removes what is there.
    void Merge(const Node& value);

    // New values that count as written in this one's place.
    Node Scalar(std::string value) const;
    Node Quoted(std::string value) const;
    Node Empty(Kind newKind) const;
    Node WithKey(std::string name) const;

    std::vector<Node> AsList() const; // a single value is a list of one
    std::optional<double> AsNumber() const;
    bool IsTrue() const; // all but none, false, 0 and what is empty

    // These throw Mistake if it is something else.
    const std::string& Text() const;
    double Number() const;
    const std::vector<Node>& Entries() const; // of a map

    [[noreturn]] void Fail(const std::string& what) const;
    [[noreturn]] void FailUnknown(std::string_view what, std::string_view name,
                                  const std::vector<std::string_view>& known) const;
};

// Throws Mistake, also for a key that stands twice in a map.
Node ParseYaml(std::string_view text, const std::string& file);

Node FromJson(const Json::Value& json, const Node& place);
Json::Value ToJson(const Node& node); // what looks like a number or a flag becomes one, unless it is quoted

} // namespace Pack

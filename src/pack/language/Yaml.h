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
        NONE, // written as ~, or left empty
        SCALAR,
        LIST,
        MAP,
    };

    Kind kind = NONE;
    std::string key;         // the key of the value in its map
    std::string text;        // the text of a scalar
    bool isQuoted = false;   // whether the scalar was quoted, and so is a text even if it looks like a number
    std::vector<Node> items; // the values of a list or a map, in their order
    std::shared_ptr<const std::string> file;
    int line = 0;
    std::shared_ptr<const std::string> keyFile; // where the key was written, if the value came from a parameter
    int keyLine = 0;

    const Node* Find(std::string_view name) const;
    std::vector<std::string_view> Keys() const;
    void Erase(std::string_view name);

    // Sets the member with the value's key. If the member and the value are both maps, they are merged. An empty value
    // removes the member.
    void Merge(const Node& value);

    // These make new values with the file and line of this one.
    Node Scalar(std::string value) const;
    Node Quoted(std::string value) const;
    Node Empty(Kind newKind) const;
    Node WithKey(std::string name) const;
    Node AtKey() const; // with the file and line of its key

    std::vector<Node> AsList() const; // a single value is a list of one
    std::optional<double> AsNumber() const;
    bool IsTrue() const; // false for an empty value, false, 0, and an empty text, list or map

    // These throw Mistake if the value is of another kind.
    const std::string& Text() const;
    double Number() const;
    const std::vector<Node>& Entries() const; // the entries of a map

    [[noreturn]] void Fail(const std::string& what) const;
    [[noreturn]] void FailUnknown(std::string_view what, std::string_view name,
                                  const std::vector<std::string_view>& known) const;
};

// Throws Mistake if the text isn't valid, or if a map has a key twice.
Node ParseYaml(std::string_view text, const std::string& file);

Node FromJson(const Json::Value& json, const Node& place);
Json::Value ToJson(const Node& node); // unquoted texts that look like a number or a flag become one

} // namespace Pack

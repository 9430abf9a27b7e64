/*
 * Searches the tree of a template's objects. The searches share VisitBelow, which visits a parent
 * before its children and leaves out the object it starts from. Find ranks what Matching returns.
 */
#include "pack/language/Draft.h"

#include "assets/AssetId.h"

namespace Pack {

namespace {

template <class Visitor> void VisitBelow(const Draft& draft, const Visitor& visit)
{
    for (const auto& child : draft.children) {
        visit(*child);
        VisitBelow(*child, visit);
    }
}

} // namespace

std::string Draft::Path() const
{
    // The root's own name is left out: its path is "/", and its child Panel has "/Panel".
    return !parent ? "/" : parent->parent ? parent->Path() + '/' + name : '/' + name;
}

std::vector<Draft*> Draft::Matching(std::string_view pathEnd) const
{
    const bool isName = pathEnd.find('/') == pathEnd.npos;
    std::vector<Draft*> found;
    VisitBelow(*this, [&](Draft& other) {
        if (isName ? Engine::EndsWithSegments(other.name, pathEnd) : Engine::EndsWithSegments(other.Path(), pathEnd))
            found.push_back(&other);
    });
    return found;
}

Draft* Draft::Find(const Node& pathEnd) const
{
    // Smaller is better: false sorts before true, so the same file comes first, and the number of
    // slashes is the depth. "/Panel/Close" from the name's own file (false, 2) beats "/Close" from
    // another (true, 1).
    const auto distance = [&](const Draft* other) {
        return std::pair(*other->fields.file != *pathEnd.file, std::ranges::count(other->Path(), '/'));
    };
    std::vector<Draft*> found = Matching(pathEnd.Text());
    std::ranges::stable_sort(found, {}, distance);
    if (found.size() > 1 && distance(found[0]) == distance(found[1]))
        pathEnd.Fail(fmt::format("\"{}\" could be {} or {}; write more of its path", pathEnd.text, found[0]->Path(),
                                 found[1]->Path()));
    return found.empty() ? nullptr : found.front();
}

std::vector<std::string_view> Draft::NamesBelow() const
{
    // The views point into the objects' names, so they last only as long as those.
    std::vector<std::string_view> names;
    VisitBelow(*this, [&](const Draft& other) { names.push_back(other.name); });
    return names;
}

bool Draft::HoldsInnerTemplate() const
{
    return innerTemplate.kind != Node::NONE || std::ranges::any_of(children, &Draft::HoldsInnerTemplate);
}

} // namespace Pack

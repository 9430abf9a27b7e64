/*
 * Follows a dotted path through the member lists of types, one name at a time. Each step yields a
 * wrapper that pairs an address with its type, and the templates in the header compare that type
 * before they cast the address.
 */
#include "extras/foundation/Reflection.h"

#include "engine/scene/ComponentClass.h"

#include <boost/algorithm/string/predicate.hpp>

namespace Tzor::Trevane {

static const Json::Field* FindMember(const Json::MemberList& members, std::string_view name)
{
    // The exact name goes first, so that members which differ only in letter case can each be
    // reached.
    if (const Json::Field* exact = members.FindField(name))
        return exact;
    const auto similar = std::ranges::find_if(
        members.fields, [&](const Json::Field& field) { return boost::iequals(field.name, name); });
    return similar == members.fields.end() ? nullptr : &*similar;
}

ReflectionWrapper::ReflectionWrapper(Engine::Component& component)
{
    const Engine::ComponentClass* known = Engine::ComponentClass::Of(component);
    if (!known)
        throw std::invalid_argument(component.ClassName() + " isn't registered");
    // Address and type come from the same registered class, because a void pointer can only be
    // read as the type it was made for.
    object = known->address(component);
    type = known->type;
}

std::unique_ptr<Engine::Component> ReflectionWrapper::ConstructInstance(std::string_view className)
{
    const Engine::ComponentClass* known = Engine::ComponentClass::Find(className);
    return known ? known->create() : nullptr;
}

const Json::MemberList& ReflectionWrapper::Members() const
{
    static const Json::MemberList none;
    // A null object counts as having no members, so a path that leads through it ends in "not
    // found" instead of a read through null.
    return object && type->members ? type->Members() : none;
}

ReflectionWrapper ReflectionWrapper::Find(std::string_view path) const
{
    // For "deck.cost" the dot is at 4, so the name is "deck" and the recursion below gets "cost".
    // Without a dot, find returns npos and substr takes the whole path.
    const std::string_view name = path.substr(0, path.find('.'));
    const Json::Field* field = FindMember(Members(), name);
    if (!field)
        throw std::invalid_argument("Property not found: " + std::string(name));
    const ReflectionWrapper member(field->In(object), *field->type);
    if (name == path)
        return member;
    // A holder is opened only if the path goes on. At the end of the path the caller gets the
    // holder itself, and must ask for the holder's type.
    const Json::HolderAccess* holder = member.type->holder;
    const ReflectionWrapper inner =
        holder ? ReflectionWrapper(holder->get(member.object), *member.type->element) : member;
    return inner.Find(path.substr(name.size() + 1));
}

} // namespace Tzor::Trevane

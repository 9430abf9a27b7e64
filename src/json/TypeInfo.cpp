#include "json/TypeInfo.h"

#include <algorithm>

namespace Json {

const Field* MemberList::FindField(std::string_view name) const
{
    auto found = std::ranges::find(fields, name, &Field::name);
    return found == fields.end() ? nullptr : &*found;
}

const Method* MemberList::FindMethod(std::string_view name) const
{
    auto found = std::ranges::find(methods, name, &Method::name);
    return found == methods.end() ? nullptr : &*found;
}

std::vector<EnumName> MakeEnumNames(std::string_view names, const std::vector<long long>& values)
{
    std::vector<EnumName> result;
    for (long long value : values) {
        names.remove_prefix(std::min(names.find_first_not_of(", \n\t"), names.size()));
        size_t end = std::min(names.find_first_of(", \n\t"), names.size());
        result.push_back({names.substr(0, end), value});
        names.remove_prefix(end);
    }
    return result;
}

} // namespace Json

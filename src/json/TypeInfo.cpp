/*
 * Looks up fields and methods by name, and pairs a list of enumerator names with their values.
 */
#include "json/TypeInfo.h"

#include "json/Find.h"

#include <algorithm>

namespace Json {

const Field* MemberList::FindField(std::string_view name) const
{
    return Json::FindRow(fields, name, &Field::name);
}

const Method* MemberList::FindMethod(std::string_view name) const
{
    return Json::FindRow(methods, name, &Method::name);
}

std::vector<EnumName> MakeEnumNames(std::string_view names, const std::vector<long long>& values)
{
    std::vector<EnumName> result;
    for (long long value : values) {
        // min turns npos into the remaining length, so once the names run out, further values get
        // empty names. The results are views into the caller's text, which must outlive them.
        names.remove_prefix(std::min(names.find_first_not_of(", \n\t"), names.size()));
        size_t end = std::min(names.find_first_of(", \n\t"), names.size());
        result.push_back({names.substr(0, end), value});
        names.remove_prefix(end);
    }
    return result;
}

} // namespace Json

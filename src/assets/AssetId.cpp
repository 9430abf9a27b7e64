/*
 * Takes asset ids apart as plain text, without touching a bundle or the disk; the string_view
 * results point into the caller's text, which must outlive them.
 */
#include "assets/AssetId.h"

namespace Engine {

std::string NormalId(std::string_view id)
{
    std::string lower(id);
    for (char& letter : lower)
        if (letter >= 'A' && letter <= 'Z')
            letter += 'a' - 'A';
    return lower;
}

std::string BundleOfId(std::string_view id)
{
    const std::string lower = NormalId(id);
    const size_t mark = lower.find("_bundle");
    if (mark == lower.npos)
        return {};
    // For "UI_Bundle/Krel/MainUI.prefab" the mark is 2 and no slash comes before it, so npos + 1
    // wraps to 0 and the result is "ui_bundle".
    const size_t first = lower.rfind('/', mark) + 1;
    return lower.substr(first, lower.find('/', mark) - first);
}

std::string_view WithoutEndings(std::string_view path)
{
    // An ending begins with a letter after its dot. Names such as "4.2_Checkout" have dots too.
    for (size_t i = path.rfind('/') + 1; i + 1 < path.size(); ++i)
        if (path[i] == '.' && std::isalpha(static_cast<unsigned char>(path[i + 1])))
            return path.substr(0, i);
    return path;
}

std::string_view NameOfId(std::string_view id)
{
    return WithoutEndings(id.substr(id.rfind('/') + 1));
}

bool EndsWithSegments(std::string_view path, std::string_view end)
{
    const size_t star = end.find('*');
    if (star == end.npos)
        return path.ends_with(end) && (path.size() == end.size() || path[path.size() - end.size() - 1] == '/');

    if (!path.ends_with(end.substr(star + 1)))
        return false;
    path.remove_suffix(end.size() - star - 1);
    // With "ui/icon_12.png" and "icon_*.png", ".png" is already cut; "2" and "1" go next, until
    // "ui/icon_" ends with the segment "icon_". A slash stops the cutting.
    for (; !EndsWithSegments(path, end.substr(0, star)); path.remove_suffix(1))
        if (path.empty() || path.ends_with('/'))
            return false;
    return true;
}

} // namespace Engine

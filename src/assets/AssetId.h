#pragma once
// An id is a path with the asset's ending: "UI_Bundle/Krel/MainUI.prefab". Letter case doesn't count. An id that names
// no bundle is that of a built-in resource.

#include <string>
#include <string_view>

namespace Engine {

// In a bundle, an entry's name is this prefix followed by the asset's id.
inline constexpr std::string_view BUNDLE_ENTRY_PREFIX = "assets/bundles/";

std::string NormalId(std::string_view id);   // in lower case
std::string BundleOfId(std::string_view id); // the first segment with "_bundle", in lower case; or empty

std::string_view WithoutEndings(std::string_view path); // "a.b/c.low.glb" gives "a.b/c"
std::string_view NameOfId(std::string_view id);         // the last segment without endings

// Whether a path ends with the segments of `end`, each as a whole. `end` may have one *, for any letters but a slash.
bool EndsWithSegments(std::string_view path, std::string_view end);

} // namespace Engine

/*
 * Walks a clip's colour tracks to any depth and replaces the names of colours with the theme's
 * values.
 */
#include "pack/language/Clips.h"

#include "assets/AssetId.h"

namespace Pack {

namespace {

// An ease may follow the colour: "amber 50% out".
void ResolveColorKeys(Node& keys, const Theme& theme)
{
    for (Node& key : keys.items)
        ResolveColorKeys(key, theme);
    // The whole text is tried first, then the part before the last space. For "amber 50% out" that
    // part is "amber 50%", and " out" stays behind the colour. If neither is a colour, the text is
    // left as written.
    for (const size_t end : {keys.text.size(), keys.text.rfind(' ')})
        if (const auto color = theme.FindColor(std::string_view(keys.text).substr(0, end))) {
            keys.text.replace(0, end, *color);
            return;
        }
}

} // namespace

Node CompleteClip(Node clip, const std::string& name, const Theme& theme)
{
    for (Node& track : clip.items)
        if (Engine::NormalId(track.key).ends_with("color"))
            ResolveColorKeys(track, theme);
    if (!clip.Find("name"))
        clip.Merge(clip.Quoted(name).WithKey("name"));
    return clip;
}

} // namespace Pack

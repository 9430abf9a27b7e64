#pragma once
// How an editor of timelines draws each class of track. Classes are named in full, as in the code.

#include "engine/scene/Codecs.h"
#include "engine/scene/Component.h"
#include "graphics/images/Texture.h"

class FXConfig final : public Engine::Component
{
public:
    struct TrackConfig
    {
        std::string track_Id;
        Engine::Color track_header_color;
        Engine::Color track_body_color;
        Engine::AssetRef<Engine::Texture> track_header_texture;
        Engine::AssetRef<Engine::Texture> track_body_texture;

        template <class F> static void Fields(F& f)
        {
            f("track_Id", &TrackConfig::track_Id);
            f("track_header_color", &TrackConfig::track_header_color);
            f("track_body_color", &TrackConfig::track_body_color);
            f("track_header_texture", &TrackConfig::track_header_texture);
            f("track_body_texture", &TrackConfig::track_body_texture);
        }
    };

    std::vector<TrackConfig> trackInfo;

    void BuildTrackList(); // adds an entry for every class that has none
    bool DoesTrackExist(std::string_view trackClass) const { return Find(trackClass); }

    // Null if there is no entry for the class, or no such texture in it.
    Engine::Texture* GetHeaderTexture(std::string_view trackClass) const;
    Engine::Texture* GetBodyTexture(std::string_view trackClass) const;

    template <class F> static void Fields(F& f) { f("trackInfo", &FXConfig::trackInfo); }

private:
    void OnCreate() override { BuildTrackList(); }
    const TrackConfig* Find(std::string_view trackClass) const;
};

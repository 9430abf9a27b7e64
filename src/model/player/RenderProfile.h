/*
 * Holds one set of graphics switches and detail levels, which Fields ties to their JSON keys, and
 * builds a ready set for software rendering. The member defaults describe a device with nearly
 * everything on, and both ways of making a profile lean on them: a key that the JSON leaves out
 * keeps its default, and SoftwareRenderProfile names only what differs. Changing a default
 * therefore changes both.
 */
#pragma once
// The graphics quality that the server chooses for a device.

#include "json/Fields.h"

#include <string>

namespace Tzor::Client::Model {

struct RenderProfile
{
    std::string id;
    bool characterFresnel = true;
    bool characterSpecular = true;
    bool characterOutline = true;
    bool characterNormalmap = true;
    bool characterReflections = true;
    bool enviroReflections = true;
    bool enviroFresnel = true;
    bool enviroSpecular = true;
    bool enviroNormalmap = true;
    bool enviroFog = true;
    bool enviroVertexAnimation = true;
    std::string enviroDetail = "High";
    bool postfxBloom = true;
    bool postfxVignette = true;
    bool postfxDistortion = true;
    // This and the next two start off, unlike the other effects, so a profile has to ask for them.
    bool postfxShadows = false;
    bool postfxPlanarReflections = false;
    bool postfxFsaa = false;
    std::string fxTrails = "High";
    bool fxFlare = true;
    std::string fxParticles = "High";
    std::string systemQuality = "Fantastic";
    std::string screenWidth = "0"; // the greatest width in pixels, in spite of its JSON key; 0: the screen's own
    // A number kept as text, like screenWidth, so it must be parsed before any arithmetic.
    std::string generalFpsTarget = "0";
    bool generalLowest = false;

    template <class F> static void Fields(F& f)
    {
        f("_id", &RenderProfile::id);
        f("character_fresnel", &RenderProfile::characterFresnel);
        f("character_specular", &RenderProfile::characterSpecular);
        f("character_outline", &RenderProfile::characterOutline);
        f("character_normalmap", &RenderProfile::characterNormalmap);
        f("character_reflections", &RenderProfile::characterReflections);
        f("enviro_reflections", &RenderProfile::enviroReflections);
        f("enviro_fresnel", &RenderProfile::enviroFresnel);
        f("enviro_specular", &RenderProfile::enviroSpecular);
        f("enviro_normalmap", &RenderProfile::enviroNormalmap);
        f("enviro_fog", &RenderProfile::enviroFog);
        f("enviro_vertex_animation", &RenderProfile::enviroVertexAnimation);
        f("enviro_detail", &RenderProfile::enviroDetail);
        f("postfx_bloom", &RenderProfile::postfxBloom);
        f("postfx_vignette", &RenderProfile::postfxVignette);
        f("postfx_distortion", &RenderProfile::postfxDistortion);
        f("postfx_shadows", &RenderProfile::postfxShadows);
        f("postfx_planar_reflections", &RenderProfile::postfxPlanarReflections);
        f("postfx_fsaa", &RenderProfile::postfxFsaa);
        f("fx_trails", &RenderProfile::fxTrails);
        f("fx_flare", &RenderProfile::fxFlare);
        f("fx_particles", &RenderProfile::fxParticles);
        f("system_quality", &RenderProfile::systemQuality);
        // The key says height but the value is a width: "540" here limits the width to 540 pixels.
        // Keep the key as it is, since the JSON uses it.
        f("screen_height", &RenderProfile::screenWidth);
        f("general_fps_target", &RenderProfile::generalFpsTarget);
        f("general_lowest", &RenderProfile::generalLowest);
    }
};

// What the local server gives a device without a graphics chip: coarse meshes, discs for shadows and no post effects,
// but all of the light and the outlines.
inline RenderProfile SoftwareRenderProfile()
{
    // Designated initializers must follow the order in which the members are declared, so moving a
    // member above means moving it here too. They also need RenderProfile to stay an aggregate,
    // without constructors of its own. Members not named keep their defaults: enviroDetail stays
    // "High" and postfxShadows stays false.
    return {.id = "Medium_Software",
            .characterNormalmap = false,
            .characterReflections = false,
            .enviroNormalmap = false,
            .postfxBloom = false,
            .postfxVignette = false,
            .postfxDistortion = false,
            .fxParticles = "Medium",
            .systemQuality = "Fast",
            .screenWidth = "540",
            .generalFpsTarget = "30"};
}

} // namespace Tzor::Client::Model

// The glade's light on creatures and scenery: warm from the upper left, violet in the shade, darker in creases, a thin
// rim on the right, and an outline in a deep shade of the surface. A shader may define CHARACTER, SWAY, TRANSPARENT and
// GLASS; its passes are BODY, OUTLINE, DEPTH and those of shadow.glsl.
//
// Each vertex gets a lit and a shaded colour. Each pixel chooses between the two and adds rim and highlight by its own
// normal, so that light and shade have crisp edges, which look round even on coarse meshes.

@include common.glsl
@include scroll.glsl
@include team.glsl
@include scene.glsl

@on DIFFUSE_ON SPECULAR_ON FRESNEL_ON EMISSIVE_ON TINT_ON
@keywords SELF_SHADOW TEXTURED NORMALMAP_ON REFLECTION_ON LIGHTWRAP_ON UI_LIGHT

@value vec4 _Color 1 1 1 1
@value vec4 _Tint 1 1 1 1
@value float _MasterAlpha 1
@value float _NL 1 // the strength of the first light
@value float _NL2 1 // the strength of the second light
@value float _DiffuseIntensity 1
@value float _NormalMapIntensity 1
@value vec4 _SpecularColor 1 1 1 1
@value float _SpecularIntensity 1
@value float _GlossModulation 0 // is added to the surface's gloss
@value vec4 _FresnelColor 1 1 1 1
@value float _FresnelPower 2
@value float _FresnelIntensity 0
@value vec4 _ReflectionColor 1 1 1 1
@value float _ReflectionHDR 1
@value float _ReflectionGloss 0.25
@value vec4 _EmissionColor 1 1 1 1
@value float _EmissionIntensity 0
@value float _OutlineWidth 1

@global float _CharacterOutlineThickness 0.025
@global vec4 _CharacterOutlineColor 0.4 0.4 0.4 1
@global vec4 _CheapFresnelColor #AEF4FF
@global float _CheapFresnelIntensity 1
@global float _CheapFresnelPower 2
@global float _LightProbesMultiplier 1
@global float _LMLightMultiply 2.5
@global float _LMAmbientLevel 0.25
@global vec4 _UIVertexLight 0 0 0 0
@global vec4 _ShadowParameters 0.6 0 0 0 // x: how dark shadows are; y: how far they lie above their plane
@global vec4 _ShadowLightDirection -0.45 0.85 -0.35 0
@global vec4 _ShadowLightDiffuseColor 0.2 0.4 0.67 1
@global vec4 _ShadowLightSpecularColor 1 1 1 1
uniform mat4 _WorldToShadowPlaneMatrix;
uniform sampler2D _NormalMap, _Lightmap;
uniform vec4 _Lightmap_ST, _ObjectPos;
uniform samplerCube _ReflectionMap;

#if defined(UI_LIGHT)
#define TO_LIGHT _UILightDirection
#define SUNSHINE _UILightDiffuseColor
#define HIGHLIGHT _UILightSpecularColor
#elif defined(CHARACTER)
#define TO_LIGHT _CharacterLight1Direction
#define SUNSHINE _CharacterLight1DiffuseColor
#define HIGHLIGHT _CharacterLight1SpecularColor
#else
#define TO_LIGHT _EnvironmentLightDirection
#define SUNSHINE _EnvironmentLightDiffuseColor
#define HIGHLIGHT _EnvironmentLightSpecularColor
#endif
uniform vec3 TO_LIGHT, SUNSHINE, HIGHLIGHT;
uniform vec3 _CharacterLight2Direction, _CharacterLight2DiffuseColor, _CharacterLight2SpecularColor;

// Each feature needs a keyword of the material, and the device's graphics profile may switch it off.
#if defined(SPECULAR_ON) && defined(LOD_REGULAR) && !defined(CHR_SPECULAR_OFF) && !defined(ENV_SPECULAR_OFF)
#define SPECULAR
#endif
#if defined(NORMALMAP_ON) && defined(LOD_REGULAR) && !defined(CHR_NORMALMAP_OFF) && !defined(ENV_NORMALMAP_OFF)
#define NORMALMAP
#endif
#if defined(REFLECTION_ON) && defined(LOD_REGULAR) && !defined(CHR_REFLECTION_OFF) && !defined(ENV_REFLECTION_OFF)
#define REFLECTION
#endif
#if defined(EMISSIVE_ON) && !defined(CHR_EMISSIVE_OFF) && !defined(ENV_EMISSIVE_OFF)
#define EMISSIVE
#endif
#if defined(TEXTURED) || defined(NORMALMAP) || defined(LIGHTMAP_ON)
#define HAS_UV
#endif

#if defined(BODY)
VARYING vec4 litColor;   // a: the opacity
VARYING vec4 shadeColor; // a: how much the figure itself shades this point
VARYING vec3 bentNormal; // not normalized
VARYING vec2 accents;    // the strengths of rim and highlight
#ifdef SELF_SHADOW // only for pictures that the packer renders
uniform sampler2D _SelfShadowMap;
uniform mat4 _WorldToSelfShadow;
uniform float _SelfShadowLift;
VARYING vec3 placeInShadowMap;
#endif
#ifdef HAS_UV
VARYING vec4 uvs;
#endif
#ifdef NORMALMAP
VARYING vec3 placeInWorld;
#endif

// Without a light in the scene, one shines over the camera's left shoulder.
vec3 TowardsLight() { return TO_LIGHT != vec3(0.0) ? TO_LIGHT : vec3(-0.458, 0.733, 0.504) * mat3(_View); }
#elif !defined(DEPTH)
flat VARYING vec4 plainColor;
#endif

#ifdef VERTEX

invariant gl_Position; // the passes DEPTH and BODY must give exactly the same depth

vec3 Place()
{
    vec3 place = (_ObjectToWorld * vec4(position, 1.0)).xyz;
#if defined(SWAY) && !defined(ENV_VERTEX_ANIMATION_OFF)
    // The wind bends what is high above the object's foot, and whatever is at _ObjectPos pushes it aside.
    float height = max(place.y - _ObjectToWorld[3].y, 0.0);
    float phase = NOW * 1.4 + place.x * 0.45 + place.z * 0.3;
    vec2 away = place.xz - _ObjectPos.xz;
    vec2 push = _ObjectPos.xyz == vec3(0.0) ? vec2(0.0) : away * max(1.5 - length(away), 0.0) * 10.0;
    place.xz += (vec2(sin(phase), 0.6 * cos(phase * 0.8)) + push) * min(height, 3.0) * 0.025;
#endif
    return place;
}

// A bone that is scaled to nothing leaves a normal of length 0, which `normalize` can't take.
vec3 WorldNormal()
{
    vec3 turned = mat3(_ObjectToWorld) * normal;
    return turned * inversesqrt(max(dot(turned, turned), 1e-12));
}

vec3 Albedo() { return color.rgb * mix(vec3(1.0), TeamColor(), surface.x) * _Color.rgb; }

vec4 Tint()
{
#ifdef TINT_ON
    return vec4(_Tint.rgb, _Tint.a * _Color.a * _MasterAlpha);
#else
    return vec4(1.0, 1.0, 1.0, _Color.a * _MasterAlpha);
#endif
}

#if defined(BODY)

void main()
{
    vec3 place = Place(), n = WorldNormal(), toCamera = normalize(_CameraPosition - place);
    gl_Position = _ViewProjection * vec4(place, 1.0);

    bool hasLight = TO_LIGHT != vec3(0.0);
    vec3 sunshine = hasLight ? max(SUNSHINE, 0.0) : vec3(1.03, 1.0, 0.93);
    float facing = dot(n, TowardsLight()), edge = 1.0 - max(dot(n, toCamera), 0.0);

    vec3 albedo = Albedo();
    vec3 shade = (albedo * mix(albedo, vec3(1.0), 0.62) * vec3(0.74, 0.7, 0.9) + vec3(0.03, 0.02, 0.07)) * (0.95 + 0.15 * n.y);
#ifdef CHARACTER
    shade *= hasLight ? _LightProbesMultiplier : 1.0;
    shade += albedo * max(_CharacterLight2DiffuseColor, 0.0) * max(dot(n, _CharacterLight2Direction), 0.0) * _NL2;
#endif
#ifdef DIFFUSE_ON
    vec3 lit = mix(shade, albedo * sunshine * (0.9 + 0.18 * facing), _NL * min(dot(sunshine, sunshine), 1.0));
#else
    vec3 lit = shade;
#endif
    vec3 crease = mix(mix(albedo, vec3(0.5, 0.36, 0.66), 0.6) * 0.8, vec3(1.0), smoothstep(0.1, 0.95, color.a));

#ifdef UI_LIGHT
    Grade grade = Grade(vec3(1.0), _UIVertexLight.rgb * (albedo * 0.6 + 0.2));
#else
    Grade grade = SceneGrade(place, albedo);
#endif
    // What glows keeps its own colour in any light.
    float glow = surface.y;
    vec4 tint = Tint();
    vec3 scale = crease * grade.scale * _DiffuseIntensity * (1.0 - glow) * tint.rgb;
    vec3 offset = mix(grade.offset, albedo * (1.12 - 0.12 * edge), glow) * tint.rgb;

    float gloss = max(surface.z + _GlossModulation, 0.0);
#ifdef FRESNEL_ON
#if defined(CHR_FRESNEL_OFF) || defined(ENV_FRESNEL_OFF)
    offset += _FresnelColor.rgb * _FresnelIntensity * edge * edge;
#else
    offset += _FresnelColor.rgb * _FresnelIntensity * pow(max(edge, 0.0001), _FresnelPower);
#endif
#endif
#ifdef EMISSIVE
    offset += _EmissionColor.rgb * _EmissionIntensity;
#endif
#ifdef REFLECTION
    vec3 mirrored = textureLod(_ReflectionMap, reflect(-toCamera, n), 0.0).rgb;
    offset += mirrored * _ReflectionColor.rgb * _ReflectionHDR * _ReflectionGloss * (0.25 + 0.75 * edge * edge);
#endif
#if defined(SPECULAR) && defined(CHARACTER)
    float backlight = smoothstep(0.85, 1.0, dot(n, normalize(_CharacterLight2Direction + toCamera)));
    offset += max(_CharacterLight2SpecularColor * _CharacterLight2DiffuseColor, 0.0) * backlight * gloss * _NL2;
#endif

    float opacity = tint.a;
#ifdef GLASS
    opacity *= 0.3 + 0.7 * edge * edge;
#endif
    litColor = vec4(lit * scale + offset, opacity);
    shadeColor = vec4(shade * scale + offset, 0.0);
#if defined(CHARACTER) && !defined(SELF_SHADOW)
    shadeColor.a = 0.7 * (1.0 - color.a);
#endif
    bentNormal = n;
    accents = vec2(color.a * _CheapFresnelIntensity, gloss * _SpecularIntensity) * (0.5 * grade.scale.g * (1.0 - glow));
#ifndef CHARACTER
    accents.x *= 0.4; // at full strength, the rim of posts and planks would be a dotted white line
#endif
#ifdef SELF_SHADOW
    placeInShadowMap = (_WorldToSelfShadow * vec4(place + n * _SelfShadowLift, 1.0)).xyz * 0.5 + 0.5;
#endif
#ifdef HAS_UV
    uvs = vec4(MainUv(uv), uv2 * _Lightmap_ST.xy + _Lightmap_ST.zw);
#endif
#ifdef NORMALMAP
    placeInWorld = place;
#endif
}

#elif defined(OUTLINE)

// The outline is the back of the model, widened on the screen. From afar it is very thin; from near it grows with the
// model. In a coarse picture it stays wide enough to have no gaps.
void main()
{
    vec3 place = Place();
    vec4 seen = _View * vec4(place, 1.0);
    vec4 clip = _Projection * seen;
    vec2 outwards = (mat3(_View) * WorldNormal()).xy;
#ifdef CHARACTER
    const float Width = 1.0;
#else
    const float Width = 0.5;
#endif
    float reach = clip.w / _Projection[1][1]; // from the middle of the picture to its upper edge
    float width = _CharacterOutlineThickness * Width * max(0.115 * reach, 0.5);
    width = _OutlineWidth * max(width, 1.4 * _PixelSize * reach);

    // The outline is set back, so that it shows around the parts of a model and not within their creases. Where the
    // surface wants no outline, it shrinks behind the model.
    seen.xy += outwards / max(length(outwards), 0.3) * width * (surface.w < 0.1 ? -0.5 : surface.w);
    gl_Position = _Projection * seen;
    vec4 behind = _Projection * vec4(seen.xy, seen.z - width * 3.0, 1.0);
    gl_Position.z = behind.z / behind.w * gl_Position.w;

    vec3 albedo = Albedo();
    float opacity = Tint().a * _CharacterOutlineColor.a;
    plainColor = Premultiplied(vec4(albedo * albedo * 0.55 * _CharacterOutlineColor.rgb + vec3(0.06, 0.04, 0.1), opacity));
#ifndef CHARACTER
    plainColor.rgb *= SceneGrade(place, albedo).scale;
#endif
}

#elif !defined(DEPTH)

#if defined(SHADOW_EDGE)
const float Widening = 1.0;
#elif defined(SHADOW_MIDDLE)
const float Widening = 0.0;
#else
const float Widening = -1.0;
#endif

// The model, pressed flat onto the shadow plane along the shadow's light. The higher a part is, the softer its edge.
void main()
{
    vec4 plane = transpose(_WorldToShadowPlaneMatrix)[1];
    plane = plane.xyz == vec3(0.0) ? vec4(0.0, 1.0, 0.0, 0.0) : plane / length(plane.xyz);
    vec3 place = Place();
    float height = dot(plane, vec4(place, 1.0)) - 0.02 - _ShadowParameters.y;
    vec3 along = _ShadowLightDirection.xyz / max(dot(_ShadowLightDirection.xyz, plane.xyz), 0.2);
    place -= along * max(height, 0.0);
    place -= plane.xyz * (dot(plane, vec4(place, 1.0)) - 0.02 - _ShadowParameters.y);
    vec3 outwards = WorldNormal();
    outwards -= plane.xyz * dot(outwards, plane.xyz);
    place += outwards / max(length(outwards), 0.3) * Widening * min(0.02 + 0.02 * max(height, 0.0), 0.05);
    gl_Position = _ViewProjection * vec4(place, 1.0);
    // The shadow's colour is the product of its light's two colours.
    vec3 shade = max(_ShadowLightDiffuseColor.rgb, 0.0) * max(_ShadowLightSpecularColor.rgb, 0.0);
    plainColor = Premultiplied(vec4(shade, 0.39 * _ShadowParameters.x * Tint().a));
}

#else

void main() { gl_Position = _ViewProjection * vec4(Place(), 1.0); }

#endif

#elif defined(BODY)

void main()
{
    vec3 n = normalize(bentNormal), toLight = TowardsLight();
    vec3 toCamera = vec3(0.0, 0.0, 1.0) * mat3(_View); // exact enough for all pixels, since cameras have narrow lenses
    float facing = dot(n, toLight);
#ifdef LIGHTWRAP_ON
    facing = facing * 0.4 + 0.18;
#endif
#ifdef NORMALMAP
    // Finds the texture's axes in the world by comparing place and texture coordinates with those of nearby pixels.
    vec3 dx = dFdx(placeInWorld), dy = dFdy(placeInWorld);
    vec2 ux = dFdx(uvs.xy), uy = dFdy(uvs.xy);
    vec2 bump = (texture(_NormalMap, uvs.xy).xy * 2.0 - 1.0) * _NormalMapIntensity;
    vec3 tilt = ((dx * uy.y - dy * ux.y) * bump.x + (dy * ux.x - dx * uy.x) * bump.y) * sign(ux.x * uy.y - ux.y * uy.x);
    facing += dot(tilt, toLight) * length(bump) / max(length(tilt), 1e-12);
#endif
    float inLight = smoothstep(0.0, 0.3, facing - shadeColor.a);
#ifdef SELF_SHADOW
    float unshaded = 0.0;
    for (float i = 0.0; i < 16.0; ++i) {
        vec2 aside = vec2(cos(i * 2.4), sin(i * 2.4)) * sqrt((i + 0.5) / 16.0) * 0.009;
        vec2 nearest = texture(_SelfShadowMap, placeInShadowMap.xy + aside).xy;
        unshaded += smoothstep(-0.012, -0.004, nearest.x + nearest.y / 255.0 - placeInShadowMap.z) / 16.0;
    }
    inLight *= unshaded;
#endif
    vec4 result = vec4(mix(shadeColor.rgb, litColor.rgb, inLight), 1.0);
#ifdef TEXTURED
    result *= texture(_MainTex, uvs.xy);
#endif
#ifdef LIGHTMAP_ON
    result.rgb *= min(texture(_Lightmap, uvs.zw).rgb * _LMLightMultiply + _LMAmbientLevel, 2.0);
#endif
#ifdef LOD_REGULAR
    // The rim is thin, and only on the right.
    float rimStart = 1.0 - 1.0 / max(_CheapFresnelPower, 1.0);
    float rim = smoothstep(rimStart, rimStart + 0.35, 1.0 - dot(n, toCamera)) *
                smoothstep(-0.1, 0.7, dot(n, vec3(0.85, 0.35, 0.0) * mat3(_View)));
    result.rgb += _CheapFresnelColor.rgb * rim * accents.x * result.a;
#endif
#ifdef SPECULAR
    vec3 highlight = TO_LIGHT != vec3(0.0) ? max(HIGHLIGHT, 0.0) : vec3(1.0);
    float shine = smoothstep(0.955, 0.985, dot(n, normalize(toLight + toCamera)));
    result.rgb += highlight * _SpecularColor.rgb * shine * accents.y * inLight * result.a;
#endif
#if defined(CHARACTER) && !defined(LOD_OUTLINE)
    // Where outlines cost too much, the outermost two pixels of the figure itself are darkened instead.
    float turn = dot(n, toCamera);
    float ink = 1.0 - smoothstep(0.4, 1.0, abs(turn) / clamp(3.5 * fwidth(turn), 0.001, 0.45));
    result.rgb = mix(result.rgb, result.rgb * result.rgb * 0.25 + vec3(0.06, 0.04, 0.1), ink);
#endif
#ifdef TRANSPARENT
    fragment = result * Saturate(litColor.a);
#else
    fragment = vec4(result.rgb, 1.0);
#endif
}

#elif defined(DEPTH)

void main() { fragment = vec4(0.0); }

#else

void main() { fragment = plainColor; }

#endif

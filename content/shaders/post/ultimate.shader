// The passes of PostEffectsController, in the order of their numbers.
@name Tzor/Tzor_PostEffectsUltimate
@pass BLUR cull=off depth=off
@pass BRIGHT cull=off depth=off
@pass VIGNETTE cull=off depth=off
@pass BLOOM cull=off depth=off
@pass DISTORTED_BLOOM cull=off depth=off
@pass DISTORTED_BRIGHT cull=off depth=off
@pass PLAIN cull=off depth=off
@keywords WIDE_COLORS_ON

@value vec4 _BloomParameters 0.3 1 0.25 0.75 // spread, strength of the tint, threshold, intensity
@value vec4 _BloomColor 1 1 1 1
@value vec4 _DistortionParameters 1 0 0 0 // by how many pixels the strongest colour shifts the picture
@value vec4 _VignetteParameters 0.32 0.56 0.2 0 // where it begins, darkness, contrast, how far that reaches inwards
@value vec4 _VignetteCoeffs 0.5 0.5 0.5 0
@value vec4 _VignetteCenter 0.5 0.5 0 0
@global vec4 _ScissorRect 0 0 1 1
uniform sampler2D _Bloom, _Distortion;

// The full-size passes leave out the area that the HUD covers.
#if !defined(BLUR) && !defined(BRIGHT) && !defined(DISTORTED_BRIGHT)
#define AREA _ScissorRect
#endif
@include blit.glsl

#ifdef FRAGMENT

vec3 FourCorners(vec2 middle, float texels)
{
    vec2 reach = texels / vec2(textureSize(_MainTex, 0)), across = vec2(reach.x, -reach.y);
    return (texture(_MainTex, middle + reach) + texture(_MainTex, middle - reach) + texture(_MainTex, middle + across) +
            texture(_MainTex, middle - across)).rgb * 0.25;
}

vec3 Vignetted(vec3 rgb)
{
    const vec3 Dusk = vec3(0.02, 0.16, 0.3); // edges darken towards teal, not grey
    float away = distance(mainUv, _VignetteCenter.xy) * 1.414;
    float edge = smoothstep(min(_VignetteParameters.x, 0.99), 1.1, away);
    float contrast = _VignetteParameters.z * Saturate(edge + _VignetteParameters.w * away);
    rgb += (rgb - _VignetteCoeffs.rgb) * contrast;
    return rgb * mix(vec3(1.0), Dusk, Saturate(edge * _VignetteParameters.y));
}

void main()
{
    vec2 source = mainUv;
#if defined(DISTORTED_BLOOM) || defined(DISTORTED_BRIGHT)
    source += (texture(_Distortion, mainUv).xy * 2.0 - 1.0) * _DistortionParameters.x / vec2(textureSize(_MainTex, 0));
#endif

#if defined(BLUR)
    vec3 result = FourCorners(source, 0.7 + _BloomParameters.x);
#elif defined(BRIGHT) || defined(DISTORTED_BRIGHT)
    // Squared, so that lanterns and spells bloom and the lawn doesn't.
    vec3 result = max(FourCorners(source, 1.0) - _BloomParameters.z, 0.0);
    result *= max(result.r, max(result.g, result.b)) * 1.3;
#else
    vec3 result = texture(_MainTex, source).rgb;
#if defined(BLOOM) || defined(DISTORTED_BLOOM)
    vec3 bloom = texture(_Bloom, mainUv).rgb * mix(vec3(1.0), _BloomColor.rgb, _BloomParameters.y) * _BloomParameters.w;
    result += bloom * (1.0 - 0.6 * result);
#endif
#ifndef PLAIN
    result = Vignetted(result);
#endif
#ifdef WIDE_COLORS_ON
    // Converts to the primaries of a wide-gamut display, on which the same numbers would look too strong.
    result = result * mat3(0.822, 0.178, 0.0, 0.033, 0.967, 0.0, 0.017, 0.072, 0.911);
#endif
#endif
    fragment = vec4(result, 1.0);
}

#endif

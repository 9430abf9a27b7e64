// For GroundDisc: a soft shadow and, with RING, a ring in the team's colour.
@name Tzor/Character/Disc
@queue 2450
@pass DISC blend=alpha cull=off depth=read
@keywords RING SHADOWS_ON LOD_SHADOWS
@include common.glsl
@include team.glsl

@value vec4 _Tint 1 1 1 1
@value float _MasterAlpha 1
@global vec4 _DropShadowParameters 0.79 0.61 3 0 // its direction along x and z, and its length in tenths of the radius
@global vec4 _DropShadowColor #10303AB0

VARYING vec2 place; // in radii from the middle
flat VARYING vec3 ringColor;

#ifdef VERTEX
void main()
{
    gl_Position = _ViewProjection * (_ObjectToWorld * vec4(position, 1.0));
    place = (uv - 0.5) * 3.2;
    ringColor = TeamColor();
}
#else
void main()
{
    vec2 inShadow = place - _DropShadowParameters.xy * min(_DropShadowParameters.z * 0.1, 0.4);
    float shadow = (1.0 - smoothstep(0.1, 1.44, dot(inShadow, inShadow))) * _DropShadowColor.a;
#if defined(SHADOWS_ON) && defined(LOD_SHADOWS)
    shadow *= 0.4;
#endif
    vec4 result = vec4(_DropShadowColor.rgb, 1.0) * shadow;
#ifdef RING
    float radius = length(place), pixel = fwidth(radius);
    float cover = Saturate((1.08 - radius) / pixel) * mix(0.28, 1.0, Saturate((radius - 0.92) / pixel + 0.5));
    result = mix(result, vec4(ringColor, 1.0), cover);
#endif
    fragment = result * _Tint.a * _MasterAlpha;
}
#endif

// Particles, trails, flares and decals: the texture times the vertices' colours.
// TEAM_COLOR multiplies by the team's colour, too. LIT shades each quad as if it
// were a ball.

@queue 3000
@keywords TEAM_COLOR HUE_SHIFT
@include common.glsl
@include scroll.glsl
@include team.glsl
@value vec4 _Color 1 1 1 1
@value vec4 _Tint 1 1 1 1
@value float _Intensity 1
@global vec4 _ParticleTint 1 1 1 1
@value float _Hue 0 // with HUE_SHIFT; a HueShiftProcessor computes the _HueShift rows from these three values
@value float _Saturation 1
@value float _Value 1
@value vec3 _HueShiftRed 1 0 0
@value vec3 _HueShiftGreen 0 1 0
@value vec3 _HueShiftBlue 0 0 1
uniform mat4 _Camera2World;
uniform vec3 _ParticleLightDirection, _ParticleLightDiffuseColor, _ParticleLightSpecularColor;

VARYING vec2 mainUv;
VARYING vec4 tint;

#ifdef VERTEX
void main()
{
    gl_Position = _ViewProjection * (_ObjectToWorld * vec4(position, 1.0));
    mainUv = MainUv(uv);
    tint = Premultiplied(color * _Color * _Tint * _ParticleTint);
    tint.rgb *= _Intensity;
    tint.a *= 1.0 - surface.y; // what glows adds its light and covers nothing
#ifdef TEAM_COLOR
    tint.rgb *= TeamColor();
#endif
#ifdef LIT
    mat3 toWorld = _Camera2World[3].w == 0.0 ? transpose(mat3(_View)) : mat3(_Camera2World);
    float facing = dot(toWorld * normalize(vec3(uv * 2.0 - 1.0, 0.6)), _ParticleLightDirection);
    vec3 sunshine = max(_ParticleLightDiffuseColor + _ParticleLightSpecularColor * 0.25 * facing * facing, 0.0);
    if (_ParticleLightDirection != vec3(0.0))
        tint.rgb *= mix(vec3(0.66, 0.62, 0.84), sunshine, Saturate(facing * 0.8 + 0.5));
#endif
}
#else
void main()
{
    vec4 result = texture(_MainTex, mainUv) * tint;
#ifdef HUE_SHIFT
    result.rgb = max(result.rgb * mat3(_HueShiftRed, _HueShiftGreen, _HueShiftBlue), 0.0);
#endif
    fragment = result;
}
#endif

// The ground: its painted texture or its vertices' colours, and the grid on which cards are placed. Light is computed
// for each vertex, so the mesh needs about one a tile. The ground is drawn after everything that stands on it, which
// saves the hidden pixels.
@name Tzor/Environment/Environment Playfield
@queue 2100
@pass BODY
@keywords TEXTURED SHOW_GRID LIGHTMAP_ON
@include common.glsl
@include scroll.glsl
@include scene.glsl

@value vec4 _Color 1 1 1 1
@global float _GridIntensity 0
@global vec2 _GridOffset 16 9 // half the tiles along x and z; the grid lies around the origin
@global float _LMLightMultiply 2.5
@global float _LMAmbientLevel 0.25
uniform sampler2D _GridTex, _Lightmap;
uniform vec4 _Lightmap_ST;
uniform vec3 _EnvironmentLightDirection;

VARYING vec4 scale, offset; // their w components hold the texture's coordinates
#ifdef SHOW_GRID
VARYING vec2 tile;
#endif
#ifdef LIGHTMAP_ON
VARYING vec2 lightmapUv;
#endif

#ifdef VERTEX
void main()
{
    vec3 place = (_ObjectToWorld * vec4(position, 1.0)).xyz;
    gl_Position = _ViewProjection * vec4(place, 1.0);

    vec3 toLight = _EnvironmentLightDirection != vec3(0.0) ? _EnvironmentLightDirection : vec3(0.0, 1.0, 0.0);
    float inLight = smoothstep(0.0, 0.6, dot(normalize(mat3(_ObjectToWorld) * normal), toLight)) * color.a;
    vec3 albedo = color.rgb * _Color.rgb;
#ifdef TEXTURED
    Grade grade = SceneGrade(place, albedo * 0.45);
#else
    Grade grade = SceneGrade(place, albedo);
#endif
    vec2 mainUv = MainUv(uv);
    scale = vec4(albedo * mix(vec3(0.52, 0.64, 0.8), vec3(1.0), inLight) * grade.scale, mainUv.x);
    offset = vec4(grade.offset, mainUv.y);
#ifdef SHOW_GRID
    tile = place.xz + _GridOffset;
#endif
#ifdef LIGHTMAP_ON
    lightmapUv = uv2 * _Lightmap_ST.xy + _Lightmap_ST.zw;
#endif
}
#else
void main()
{
    vec3 result = scale.rgb;
#ifdef TEXTURED
    result *= texture(_MainTex, vec2(scale.w, offset.w)).rgb;
#endif
#ifdef LIGHTMAP_ON
    result *= min(texture(_Lightmap, lightmapUv).rgb * _LMLightMultiply + _LMAmbientLevel, 2.0);
#endif
    result += offset.rgb;
#ifdef SHOW_GRID
    // Lines between the tiles, in the colour of the grid's texture, which spans the whole field.
    vec2 toLine = abs(fract(tile + 0.5) - 0.5) / fwidth(tile);
    vec2 inside = step(abs(tile - _GridOffset), _GridOffset + 0.05);
    float line = Saturate(1.1 - min(toLine.x, toLine.y)) * inside.x * inside.y;
    result += texture(_GridTex, tile / (2.0 * _GridOffset)).rgb * vec3(0.8, 0.76, 0.6) * line * _GridIntensity;
#endif
    fragment = vec4(result, 1.0);
}
#endif

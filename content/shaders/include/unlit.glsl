// Draws the texture times the vertices' colours, changed by the scene's light, dusk and fog. The SKY has a light of its
// own instead.

@keywords TEXTURED
@include common.glsl
@include scroll.glsl
@include scene.glsl

@value vec4 _Color 1 1 1 1
@global vec4 _SkyboxVertexLight 0 0 0 0

VARYING vec4 scale, offset; // their w components hold the texture's coordinates

#ifdef VERTEX
void main()
{
    vec4 place = _ObjectToWorld * vec4(position, 1.0);
    gl_Position = _ViewProjection * place;
    vec3 albedo = color.rgb * _Color.rgb;
#ifdef SKY
    Grade grade = Grade(vec3(1.0), _SkyboxVertexLight.rgb);
#else
    Grade grade = SceneGrade(place.xyz, albedo);
#endif
    vec2 mainUv = MainUv(uv);
    scale = vec4(albedo * grade.scale, mainUv.x);
    offset = vec4(grade.offset, mainUv.y);
}
#else
void main()
{
    vec4 result = vec4(scale.rgb, 1.0);
#ifdef TEXTURED
    result *= texture(_MainTex, vec2(scale.w, offset.w));
#endif
#ifdef CUT_OUT
    fragment = vec4(result.rgb + offset.rgb * result.a, result.a);
#else
    fragment = vec4(result.rgb + offset.rgb, 1.0);
#endif
}
#endif

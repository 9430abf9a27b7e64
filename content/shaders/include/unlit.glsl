// The texture times the vertices' colours, in the scene's dusk and fog or, for the SKY, in the sky's own light.

@keywords TEXTURED
@include common.glsl
@include scroll.glsl
@include scene.glsl

@value vec4 _Color 1 1 1 1
@global vec4 _SkyboxVertexLight 0 0 0 0

VARYING vec4 scale, offset; // the texture's coordinates travel in their last parts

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
    vec3 result = scale.rgb;
#ifdef TEXTURED
    result *= texture(_MainTex, vec2(scale.w, offset.w)).rgb;
#endif
    fragment = vec4(result + offset.rgb, 1.0);
}
#endif

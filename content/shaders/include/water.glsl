// Water that flows along the world's x, or as _Flow says. Its colour is that of its
// vertices and its texture; ripples run over it, and it mirrors the sky.

@keywords TEXTURED ENV_REFLECTION_OFF ENV_SPECULAR_OFF ENV_VERTEX_ANIMATION_OFF
@include common.glsl
@include scroll.glsl
@include scene.glsl

@value vec4 _Color 1 1 1 1
@value vec4 _RippleColor #B0F4F070
@value vec2 _Flow 0.6 0 // units a second along x and z
@value float _ReflectionGloss 0.08
uniform samplerCube _ReflectionMap;

VARYING vec4 scale, uvs; // scale.a: opacity; uvs: texture coordinates, then the position along and across the stream
VARYING vec3 offset;

#ifdef VERTEX
void main()
{
    vec3 place = (_ObjectToWorld * vec4(position, 1.0)).xyz;
    vec2 along = _Flow == vec2(0.0) ? vec2(1.0, 0.0) : normalize(_Flow);
    vec2 inStream = vec2(dot(place.xz - _Flow * NOW, along), dot(place.xz, vec2(-along.y, along.x)));
#ifndef ENV_VERTEX_ANIMATION_OFF
    place.y += 0.025 * sin(inStream.x * 1.7 + inStream.y * 2.3);
#endif
    gl_Position = _ViewProjection * vec4(place, 1.0);

    vec4 albedo = color * _Color;
    Grade grade = SceneGrade(place, albedo.rgb);
    scale = vec4(albedo.rgb * grade.scale, albedo.a);
    offset = grade.offset;
#ifndef ENV_REFLECTION_OFF
    vec3 wave = normalize(vec3(0.15 * cos(inStream.x * 1.7), 1.0, 0.15 * cos(inStream.y * 2.3)));
    offset += textureLod(_ReflectionMap, reflect(place - _CameraPosition, wave), 0.0).rgb * _ReflectionGloss * grade.scale;
#endif
    uvs = vec4(MainUv(uv), inStream);
}
#else
void main()
{
    vec4 result = vec4(scale.rgb, 1.0);
#ifdef TEXTURED
    result *= texture(_MainTex, uvs.xy);
#endif
#ifndef ENV_SPECULAR_OFF
    // Short strokes in rows, each row shifted against the last.
    float across = uvs.w * 2.6 + 0.22 * sin(uvs.z * 2.4);
    float row = floor(across);
    float stroke = smoothstep(0.55, 0.9, sin(uvs.z * (1.5 + 0.4 * sin(row * 5.0)) + row * 2.4));
    float ripple = stroke * (1.0 - smoothstep(0.04, 0.13, abs(fract(across) - 0.5))) * _RippleColor.a;
    result.rgb = mix(result.rgb, _RippleColor.rgb * min(Luminance(result.rgb) * 2.2, 1.0) * result.a, ripple);
#endif
    result.rgb += offset * result.a;
#ifdef TRANSPARENT
    fragment = result * scale.a;
#else
    fragment = vec4(result.rgb, 1.0);
#endif
}
#endif

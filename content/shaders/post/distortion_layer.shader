// Stands in for all shaders on the distortion layers. A texture there is a normal map, whose
// tilt says which way the picture behind it is pushed; its alpha says how much.
@name Tzor/Internal/Tzor_DistortionLayer
@queue 3000
@pass PUSH blend=alpha cull=off depth=off
@include common.glsl
uniform sampler2D _MainTex;
uniform mat4 _ColorNormalRotationMatrix;

VARYING vec3 uvAndAlpha;

#ifdef VERTEX
void main()
{
    gl_Position = _ViewProjection * (_ObjectToWorld * vec4(position, 1.0));
    uvAndAlpha = vec3(uv, color.a);
}
#else
void main()
{
    vec4 texel = texture(_MainTex, uvAndAlpha.xy);
    vec2 push = (_ColorNormalRotationMatrix * vec4(texel.rgb, 0.0)).xy;
    fragment = vec4(push + 0.5 * texel.a, texel.a, texel.a) * uvAndAlpha.z;
}
#endif

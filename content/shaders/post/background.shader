// The picture behind popups. Each pass of BLUR softens it and blends it with the colour of dusk. The lower the alpha of
// _BlurColor, the less of the picture remains.
@name Tzor/Tzor_PostEffectsBg
@pass COPY cull=off depth=off
@pass BLUR cull=off depth=off
@value float _BlurSize 1 // texels
@value vec4 _BlurDirection 1 1 0 0
@value vec4 _BlurColor 1 1 1 1
@include blit.glsl

#ifdef FRAGMENT
void main()
{
    vec3 result = texture(_MainTex, mainUv).rgb;
#ifdef BLUR
    const vec3 Dusk = vec3(0.039, 0.11, 0.149);
    vec2 reach = (0.4 + _BlurSize * 0.55) * _BlurDirection.xy / vec2(textureSize(_MainTex, 0));
    for (int corner = 0; corner < 8; ++corner) {
        float angle = (float(corner) + 0.5) * 0.7854;
        result += texture(_MainTex, mainUv + vec2(cos(angle), sin(angle)) * reach).rgb;
    }
    result = mix(Dusk, result / 9.0 * _BlurColor.rgb, _BlurColor.a * _BlurColor.a);
#endif
    fragment = vec4(result, 1.0);
}
#endif

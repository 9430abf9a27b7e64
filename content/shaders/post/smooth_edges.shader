// Softens the steps of slanted edges in a finished picture, for devices on which several samples of a pixel cost too
// much: wherever the brightness changes, it looks along the edge. The source is as large as the target.
@name Engine/Smooth Edges
@pass SMOOTH cull=off depth=off
@include blit.glsl

#ifdef FRAGMENT
float BrightnessAt(ivec2 place) { return Luminance(texelFetch(_MainTex, place, 0).rgb); }

void main()
{
    ivec2 place = ivec2(gl_FragCoord.xy);
    float left = BrightnessAt(place + ivec2(-1, 0)), right = BrightnessAt(place + ivec2(1, 0));
    float above = BrightnessAt(place + ivec2(0, 1)), below = BrightnessAt(place + ivec2(0, -1));
    vec2 along = vec2(below - above, right - left), size = vec2(textureSize(_MainTex, 0));
    float contrast = max(abs(along.x), abs(along.y));
    vec2 reach = along / max(contrast, 0.001) * 0.75;
    vec4 soft = texture(_MainTex, (gl_FragCoord.xy + reach) / size) + texture(_MainTex, (gl_FragCoord.xy - reach) / size);
    fragment = mix(texelFetch(_MainTex, place, 0), soft * 0.5, smoothstep(0.05, 0.15, contrast));
}
#endif

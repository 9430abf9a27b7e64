// Softens the steps of slanted edges and thin lines in a finished picture, for devices on which several samples of a
// pixel cost too much. The source is as large as the target.
@name Engine/Smooth Edges
@pass SMOOTH cull=off depth=off
@include blit.glsl

#ifdef FRAGMENT
vec4 At(ivec2 place) { return texelFetch(_MainTex, place, 0); }

void main()
{
    ivec2 place = ivec2(gl_FragCoord.xy);
    vec4 middle = At(place);
    vec4 left = At(place + ivec2(-1, 0)), right = At(place + ivec2(1, 0));
    vec4 above = At(place + ivec2(0, 1)), below = At(place + ivec2(0, -1));

    // An edge runs where the brightness changes least. A pixel is mixed with its neighbours along the edge, not across
    // it.
    vec4 around = vec4(Luminance(left.rgb), Luminance(right.rgb), Luminance(above.rgb), Luminance(below.rgb));
    vec4 change = abs(around - Luminance(middle.rgb));
    vec2 across = max(change.xz, change.yw);
    vec4 along = ((left + right) * across.y + (above + below) * across.x) / max(2.0 * (across.x + across.y), 0.001);
    fragment = mix(middle, along, 0.5 * smoothstep(0.05, 0.15, max(across.x, across.y)));
}
#endif

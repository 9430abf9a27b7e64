// What a canvas draws: the texture times the vertices' colours. In the
// attribute `surface`, x is how grey a vertex is, and y how much it glows.

@queue 3000
@include common.glsl
@value vec4 _Color 1 1 1 1
@global vec4 _UIVertexLight 0 0 0 0
uniform sampler2D _MainTex;

VARYING vec2 mainUv;
VARYING vec4 tint;
flat VARYING float grey;
#ifdef SHIMMER
VARYING float sweep;
@global float _ShimmerBias 0.099
@global float _ShimmerPower 2
@global float _ShimmerSpeed 2.3
@global float _ShimmerPosOffset 0.25
@global float _ShimmerPosMultiply 2.795
@global float _ShimmerPosition 0
#endif

#ifdef VERTEX
void main()
{
    gl_Position = _ViewProjection * (_ObjectToWorld * vec4(position, 1.0));
    mainUv = uv;
    tint = color * _Color * vec4(max(1.0 + 2.0 * _UIVertexLight.rgb, 0.0), 1.0);
#ifndef OPAQUE
    tint = Premultiplied(tint);
#endif
    tint.a *= 1.0 - surface.y; // what glows adds its light and covers nothing
#ifdef DESATURATE
    grey = 1.0;
#else
    grey = surface.x;
#endif
#ifdef SHIMMER
    // A slanted band crosses the screen as _ShimmerPosition runs from 0 to -1.
    vec2 onScreen = gl_Position.xy / gl_Position.w * 0.5 + 0.5;
    sweep = onScreen.x + (1.0 - onScreen.y) * 0.9 + _ShimmerPosOffset + _ShimmerPosition * _ShimmerPosMultiply;
#endif
}
#else
void main()
{
    // The bias prefers the sharper mipmap.
    vec4 result = texture(_MainTex, mainUv, -0.4) * tint;
    result.rgb = mix(result.rgb, Luminance(result.rgb) * vec3(0.86, 0.9, 0.95), grey);
#ifdef OPAQUE
    result.a = 1.0;
#endif
#ifdef SHIMMER
    float width = _ShimmerBias * (1.0 + 0.2 * _ShimmerSpeed); // a quicker band is wider, as if blurred by its motion
    result.rgb += pow(Saturate(1.0 - abs(sweep) / max(width, 0.001)), max(_ShimmerPower, 0.01)) * 0.6 * result.a;
#endif
    fragment = result;
}
#endif

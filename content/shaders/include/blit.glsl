// For Graphics::Blit: covers the target, or the part of it that the shader defines as AREA.

@include common.glsl
uniform sampler2D _MainTex;
VARYING vec2 mainUv;

#ifdef VERTEX
void main()
{
#ifdef AREA
    mainUv = AREA.xy + uv * AREA.zw;
#else
    mainUv = uv;
#endif
    gl_Position = vec4(mainUv * 2.0 - 1.0, 0.0, 1.0);
}
#endif

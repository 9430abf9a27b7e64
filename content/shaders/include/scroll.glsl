// The main texture, which may be repeated, moved and scrolled.

@keywords EDITOR RUNTIME
@value vec4 _MainTex_ST 1 1 0 0 // scale and offset
@value float _MainTexUVSpeedX 0
@value float _MainTexUVSpeedY 0
uniform sampler2D _MainTex;

// Nothing moves by itself while content is being edited.
#if defined(EDITOR) && !defined(RUNTIME)
#define NOW 0.0
#else
#define NOW _Time
#endif

vec2 MainUv(vec2 ofVertex)
{
    return ofVertex * _MainTex_ST.xy + _MainTex_ST.zw + fract(vec2(_MainTexUVSpeedX, _MainTexUVSpeedY) * NOW);
}

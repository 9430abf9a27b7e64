@name Tzor/Environment/UnlitMobile
@pass BODY
@include unlit.glsl

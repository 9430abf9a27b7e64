@name Tzor/Environment/Skybox
@queue 2200
@pass SKY cull=off depth=read
@include unlit.glsl

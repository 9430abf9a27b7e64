// Pictures of plants, cut out by their alpha, in the scene's dusk and fog.
@name Tzor/Environment/Environment Foliage
@queue 2500
@pass BODY blend=alpha depth=read cull=off
#define CUT_OUT
@include unlit.glsl

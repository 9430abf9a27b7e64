// Plants in the wind.
@name Tzor/Environment/Environment Sway
@pass BODY
@pass OUTLINE queue=2050 cull=front needs=LOD_OUTLINE needs=OUTLINED
@include shadow.glsl
@on OUTLINED
@keywords LIGHTMAP_ON ENV_VERTEX_ANIMATION_OFF
#define SWAY
@include environment.glsl

@name Tzor/Environment/Environment Ultimate
@pass BODY
@pass OUTLINE queue=2050 cull=front needs=LOD_OUTLINE needs=OUTLINED
@include shadow.glsl
@on OUTLINED
@keywords LIGHTMAP_ON
@include environment.glsl

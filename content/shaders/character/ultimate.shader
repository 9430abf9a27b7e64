@name Tzor/Character/Character Ultimate
@pass BODY
@pass OUTLINE queue=2050 cull=front needs=LOD_OUTLINE
@include shadow.glsl
@include character.glsl

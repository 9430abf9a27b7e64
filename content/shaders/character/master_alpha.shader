// Fades a whole model by _MasterAlpha. Only the nearest surface shows, not those inside the model.
@name Tzor/Character/Character Ultimate Transparent MasterAlpha
@queue 3000
@pass DEPTH depth=only
@pass BODY blend=alpha depth=read
@pass OUTLINE blend=alpha cull=front needs=LOD_OUTLINE
@include shadow.glsl
#define TRANSPARENT
@include character.glsl

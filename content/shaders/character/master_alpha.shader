// Fades as a whole by _MasterAlpha: only its nearest surface shows.
@name Tzor/Character/Character Ultimate Transparent MasterAlpha
@queue 3000
@pass DEPTH depth=only
@pass BODY blend=alpha depth=read
@pass OUTLINE blend=alpha cull=front needs=LOD_OUTLINE
@include shadow.glsl
#define TRANSPARENT
@include character.glsl

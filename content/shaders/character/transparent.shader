// Seen through, with its inner parts: wings, ghosts, spray.
@name Tzor/Character/Character Ultimate Transparent
@queue 3000
@pass BODY blend=alpha depth=read
#define TRANSPARENT
@include character.glsl

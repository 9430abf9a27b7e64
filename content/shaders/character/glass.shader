// For ice, bubbles and shields: clear in the middle, denser towards the edge.
@name Tzor/Character/Character Glass
@queue 3000
@pass DEPTH depth=only
@pass BODY blend=alpha depth=read
@on REFLECTION_ON
#define TRANSPARENT
#define GLASS
@include character.glsl

// For see-through parts, such as wings, ghosts and spray. Surfaces inside them show too.
@name Tzor/Character/Character Ultimate Transparent
@queue 3000
@pass BODY blend=alpha depth=read
#define TRANSPARENT
@include character.glsl

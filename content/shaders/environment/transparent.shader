@name Tzor/Environment/Environment Ultimate Transparent
@queue 3000
@pass BODY blend=alpha depth=read
@keywords LIGHTMAP_ON
#define TRANSPARENT
@include environment.glsl

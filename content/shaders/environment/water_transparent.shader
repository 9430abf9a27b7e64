@name Tzor/Environment/Environment Water Transparent
@queue 2900
@pass BODY blend=alpha depth=read
#define TRANSPARENT
@include water.glsl

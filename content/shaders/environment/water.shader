@name Tzor/Environment/Environment Water
@queue 2090
@pass BODY
@include water.glsl

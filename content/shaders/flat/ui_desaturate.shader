@name Tzor/UI/Desaturate
@pass DESATURATE blend=alpha cull=off depth=off
@include ui.glsl

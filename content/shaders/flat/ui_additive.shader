@name Tzor/UI/Additive
@pass REGULAR blend=add cull=off depth=off
@include ui.glsl

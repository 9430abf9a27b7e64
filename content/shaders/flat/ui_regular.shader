@name Tzor/UI/Regular
@pass REGULAR blend=alpha cull=off depth=off
@include ui.glsl

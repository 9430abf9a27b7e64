@name Tzor/UI/Shimmer
@pass SHIMMER blend=alpha cull=off depth=off
@include ui.glsl

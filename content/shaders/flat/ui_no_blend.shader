@name Tzor/UI/NoBlend
@pass OPAQUE cull=off depth=off
@include ui.glsl

@name Tzor/Particles/Additive
@pass PLAIN blend=add depth=read cull=off
@include particles.glsl

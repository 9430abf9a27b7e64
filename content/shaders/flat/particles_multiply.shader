@name Tzor/Particles/Multiply
@pass PLAIN blend=multiply depth=read cull=off
@include particles.glsl

@name Tzor/Particles/Alpha Blended
@pass PLAIN blend=alpha depth=read cull=off
@include particles.glsl

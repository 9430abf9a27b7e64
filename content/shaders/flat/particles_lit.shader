@name Tzor/Particles/Lit
@pass LIT blend=alpha depth=read cull=off
@include particles.glsl

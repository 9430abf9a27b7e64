@name Tzor/Particles/Alpha Blended Overlay
@pass PLAIN blend=alpha depth=off cull=off
@include particles.glsl

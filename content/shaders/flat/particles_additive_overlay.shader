@name Tzor/Particles/Additive Overlay
@pass PLAIN blend=add depth=off cull=off
@include particles.glsl

// The fastest shader for scenery, in one pass: for the forest around the arena.
@name Tzor/Environment/Environment No Lightmap
@pass BODY
@include environment.glsl

// Shadows are drawn after the ground, and before all that is transparent. Three layers, each a little narrower than the
// one below it, give a shadow its soft edge.
@pass SHADOW_EDGE queue=2400 blend=multiply depth=read layer=1 needs=SHADOWS_ON needs=LOD_SHADOWS needs=CASTS_SHADOWS
@pass SHADOW_MIDDLE queue=2401 blend=multiply depth=read layer=2 needs=SHADOWS_ON needs=LOD_SHADOWS needs=CASTS_SHADOWS
@pass SHADOW_CORE queue=2402 blend=multiply depth=read layer=3 needs=SHADOWS_ON needs=LOD_SHADOWS needs=CASTS_SHADOWS

// After the ground, and before all that is transparent.
@pass SHADOW queue=2400 blend=multiply depth=read once needs=SHADOWS_ON needs=LOD_SHADOWS needs=CASTS_SHADOWS

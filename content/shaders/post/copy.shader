@name Engine/Copy
@pass COPY cull=off depth=off
@include blit.glsl

#ifdef FRAGMENT
void main() { fragment = texture(_MainTex, mainUv); }
#endif

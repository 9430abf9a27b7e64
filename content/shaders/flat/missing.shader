// Stands in for a shader that doesn't exist.
@name Engine/Missing
@pass PINK cull=off
@include common.glsl

#ifdef VERTEX
void main() { gl_Position = _ViewProjection * (_ObjectToWorld * vec4(position, 1.0)); }
#else
void main() { fragment = vec4(1.0, 0.0, 1.0, 1.0); }
#endif

// How far each point is from the camera, in red and green. Pictures of models take their shadows from it (SELF_SHADOW
// in lit.glsl).
@name Tzor/Character/Shadow Map
@pass BODY
@include common.glsl

#ifdef VERTEX
void main() { gl_Position = _ViewProjection * _ObjectToWorld * vec4(position, 1.0); }
#else
void main()
{
    float depth = gl_FragCoord.z * 255.0;
    fragment = vec4(floor(depth) / 255.0, fract(depth), 0.0, 1.0);
}
#endif

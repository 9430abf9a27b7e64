// What every shader has: the vertex, the camera, and the colour that it puts out.

uniform mat4 _ObjectToWorld, _View, _Projection, _ViewProjection;
uniform vec3 _CameraPosition;
uniform float _PixelSize; // a pixel's height in clip space, in which the picture is 2 high
uniform float _Time; // seconds of game time; starts again after an hour

#ifdef VERTEX
#define VARYING out
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in vec3 normal;
layout(location = 4) in vec2 uv2;
layout(location = 5) in vec4 surface;
#else
#define VARYING in
out vec4 fragment; // the colour, premultiplied by its alpha
#endif

vec4 Premultiplied(vec4 straight) { return vec4(straight.rgb * straight.a, straight.a); }
float Luminance(vec3 rgb) { return dot(rgb, vec3(0.299, 0.587, 0.114)); }
float Saturate(float value) { return clamp(value, 0.0, 1.0); }

// What the scene does to a colour at some position: dusk, point lights, the effects' light, fog.

@keywords LOD_REGULAR ENV_FOG_OFF
@global vec4 _DuskArea 1000 2000 1000 2000 // distances from (0, 0) where dusk begins and is full, along x and along z
@global vec4 _GlobalVertexLight 0 0 0 0
@global vec4 _FogColor 0 0 0 0
@global vec4 _FogParameters 0 0 0 0 // distances from the camera where fog begins and is full; the height where it ends
uniform mat4 _PointLightPositions0, _PointLightColors0, _PointLightPositions1, _PointLightColors1; // a row per light
uniform vec4 _PointLightIntensities0, _PointLightMultipliers0, _PointLightIntensities1, _PointLightMultipliers1;

// A light reaches 4 * multiplier units, and `inverseMultipliers` holds 1 / multiplier.
vec3 FourPointLights(vec3 place, mat4 positions, mat4 colors, vec4 intensities, vec4 inverseMultipliers)
{
    vec4 x = positions[0] - place.x, y = positions[1] - place.y, z = positions[2] - place.z;
    vec4 nearness = max(1.0 - sqrt(x * x + y * y + z * z) * inverseMultipliers * 0.25, 0.0);
    return (nearness * nearness * intensities * colors).rgb;
}

// A colour becomes colour * scale + offset.
struct Grade
{
    vec3 scale;
    vec3 offset;
};

Grade SceneGrade(vec3 place, vec3 albedo)
{
    float dusk = 0.9 * max(smoothstep(_DuskArea.x, _DuskArea.y, abs(place.x)),
                           smoothstep(_DuskArea.z, _DuskArea.w, abs(place.z)));
    Grade grade = Grade(mix(vec3(1.0), vec3(0.22, 0.38, 0.62), dusk), vec3(0.02, 0.04, 0.1) * dusk);

    vec3 light = _GlobalVertexLight.rgb;
#ifdef LOD_REGULAR
    light += FourPointLights(place, _PointLightPositions0, _PointLightColors0, _PointLightIntensities0, _PointLightMultipliers0);
    light += FourPointLights(place, _PointLightPositions1, _PointLightColors1, _PointLightIntensities1, _PointLightMultipliers1);
#endif
    // Light that is added shows even on dark things; light that is taken away only darkens.
    grade.scale *= max(1.0 + min(light, 0.0) * 2.0, 0.0);
    grade.offset += max(light, 0.0) * (albedo * 0.6 + 0.2);

#if !defined(ENV_FOG_OFF) && !defined(CHARACTER)
    float fog = Saturate((distance(place, _CameraPosition) - _FogParameters.x) / max(_FogParameters.y - _FogParameters.x, 0.001));
    fog *= _FogColor.a * step(0.001, _FogParameters.y) * (1.0 - Saturate(place.y / max(_FogParameters.z, 0.001)));
    grade.scale *= 1.0 - fog;
    grade.offset = mix(grade.offset, _FogColor.rgb, fog);
#endif
    return grade;
}

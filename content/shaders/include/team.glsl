// The colour of the renderer's team: 0 is the friend, 1 the foe.

@value float _TeamIndex 0
@global vec3 _FriendColor #38C4F4
@global vec3 _FoeColor #FF5C6C
uniform mat4 _TeamHueShiftRedVectors, _TeamHueShiftGreenVectors, _TeamHueShiftBlueVectors; // a row for each team

vec3 TeamColor()
{
    float foe = step(0.5, _TeamIndex);
    vec4 team = vec4(mix(_FriendColor, _FoeColor, foe), 0.0);
    vec2 row = vec2(1.0 - foe, foe);
    vec3 shifted = vec3(dot((_TeamHueShiftRedVectors * team).xy, row), dot((_TeamHueShiftGreenVectors * team).xy, row),
                        dot((_TeamHueShiftBlueVectors * team).xy, row));
    return _TeamHueShiftRedVectors[1].xy == vec2(0.0) && _TeamHueShiftRedVectors[0].xy == vec2(0.0) ? team.rgb : shifted;
}

// Poses figures from the texture that holds their clips: four texels a bone, two bytes a number.
#vertex
in vec4 bones;
in vec4 weights;
uniform sampler2D _AnimationTex;
uniform vec4 _MainBindPos;              // of the turret, where there is one
uniform vec4 _MainBindRot;
PER_INSTANCE vec4 _InstanceParam0;      // column and row of the two poses
PER_INSTANCE vec4 _InstanceParam1;      // how far from the first to the second, how grey
PER_INSTANCE vec4 _InstanceParam2;      // the turret's angle, and how far it was thrown

vec3 turned(vec3 point, vec4 by)
{
    return point + 2.0 * cross(by.xyz, cross(by.xyz, point) + by.w * point);
}

vec2 numbers(vec4 texel) { return (texel.xz * 65280.0 + texel.yw * 255.0) / 32767.5 - 1.0; }

struct Bone
{
    vec4 turn;
    vec3 place;
    float isTurret;
};

Bone boneAt(vec2 pose, int bone)
{
    ivec2 at = ivec2(int(pose.x) + bone * 4, int(pose.y));
    vec4 last = texelFetch(_AnimationTex, at + ivec2(3, 0), 0);
    return Bone(
        vec4(numbers(texelFetch(_AnimationTex, at, 0)), numbers(texelFetch(_AnimationTex, at + ivec2(1, 0), 0))),
        vec3(numbers(texelFetch(_AnimationTex, at + ivec2(2, 0), 0)), numbers(last).x) * 32.0,
        last.z);
}

#ifdef _DoRotateBones
vec4 aim() { return vec4(turned(vec3(0.0, 0.0, 1.0), _MainBindRot) * sin(_InstanceParam2.x * 0.5), cos(_InstanceParam2.x * 0.5)); }

vec3 aimed(vec3 point) { return turned(point - _MainBindPos.xyz, aim()) + _MainBindPos.xyz + _InstanceParam2.yzw; }
#endif

// Moves the vertex and its normal as its bones are now.
void pose(inout vec3 point, inout vec3 facing)
{
    vec3 posed = vec3(0.0), posedFacing = vec3(0.0);
    float turret = 0.0;
    for (int i = 0; i < 4; i++)
    {
        // the largest come first
        if (weights[i] == 0.0) break;
        // bone 0 of the texture is the one that never moves
        Bone from = boneAt(_InstanceParam0.xy, int(bones[i]) + 1), to = boneAt(_InstanceParam0.zw, int(bones[i]) + 1);
        // a turn can be written in two ways: the near one is meant
        vec4 turn = normalize(mix(from.turn, dot(from.turn, to.turn) < 0.0 ? -to.turn : to.turn, _InstanceParam1.x));
        posed += weights[i] * (turned(point, turn) + mix(from.place, to.place, _InstanceParam1.x));
        posedFacing += weights[i] * turned(facing, turn);
        turret += weights[i] * from.isTurret;
    }
#ifdef _DoRotateBones
    if (turret > 0.5)
    {
        posed = aimed(posed);
        posedFacing = turned(posedFacing, aim());
    }
#endif
    point = posed;
    facing = posedFacing;
}

{
    "name": "Units/FigureShadow",
    "include": ["./pose.glsl", "./flatshadow.glsl"],
    "keywords": ["_DoRotateBones"],
    "blend": "Zero SourceColor",
    "depthTest": "less"
}

#vertex
void main()
{
    // nobody sees in a shadow how one pose becomes the other, or the bones that weigh less
    Bone bone = boneAt(_InstanceParam1.x < 0.5 ? _InstanceParam0.xy : _InstanceParam0.zw, int(bones[0]) + 1);
    vec3 point = turned(position, normalize(bone.turn)) + bone.place;
#ifdef _DoRotateBones
    if (bone.isTurret > 0.5) point = aimed(point);
#endif
    castShadow(toWorld(point));
}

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
    vec3 point = position, facing = normal;
    pose(point, facing);
    castShadow(toWorld(point));
}

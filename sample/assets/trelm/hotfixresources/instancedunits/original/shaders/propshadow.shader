{
    "name": "Units/PropShadow",
    "include": ["./flatshadow.glsl"],
    "blend": "Zero SourceColor",
    "depthTest": "less"
}

#vertex
void main() { castShadow(toWorld(localPosition)); }

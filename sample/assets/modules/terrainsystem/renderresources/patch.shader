{
    // flat things on the ground, as fields: no shadow, and nothing is hidden by them
    "name": "Map/Patch",
    "include": ["./map.glsl"],
    "queue": 1915,
    "depthTest": "always",
    "depthWrite": false
}

VARYING vec3 tint;

#vertex
void main()
{
    gl_Position = bent(toWorld(position));
    tint = color.rgb;
}

#fragment
void main() { result = vec4(withLight(tint, vec3(0.0, 1.0, 0.0)), 1.0); }

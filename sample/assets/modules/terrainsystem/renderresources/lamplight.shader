{
    // what a lamp throws on the snow: flat steps, laid over each other
    "name": "Map/Lamplight",
    "include": ["./map.glsl"],
    "queue": 1932,
    "blend": "alpha",
    "depthTest": "always",
    "depthWrite": false,
    "cull": "off"
}

VARYING vec4 tint;

#vertex
void main()
{
    gl_Position = bent(toWorld(position));
    tint = color;
}

#fragment
void main() { result = tint; }

{
    // the heights in view, as shares of the way from the ocean up to the land
    "name": "Map/Land Height",
    "include": ["./map.glsl", "./ground.glsl"],
    "depthTest": "always",
    "depthWrite": false,
    "cull": "off",
    "properties": { "_MainTex": "black", "_Height": 1 }
}

VARYING vec2 at;

#vertex
void main()
{
    at = toWorld(position).xz;
    gl_Position = onTarget(vec4(_BoundsMin.xz, _BoundsSizeInv.xz), at);
}

#fragment
uniform float _Height;

void main()
{
    result = vec4(_Height * heightOf(shoreOf(mixedAt(_MainTex, within(_WorldBounds, at)).a)));
}

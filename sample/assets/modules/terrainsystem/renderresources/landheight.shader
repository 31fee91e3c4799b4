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
    // a gentle toe under the water, so that a small tide moves the shore
    float shore = shoreOf(textureLod(_MainTex, within(_WorldBounds, at), 0.0).a);
    result = vec4(_Height * clamp(shore < 0.0 ? 0.1 * (shore + 1.6) / 1.6 : 0.1 + 0.9 * shore / 3.8, 0.0, 1.0));
}

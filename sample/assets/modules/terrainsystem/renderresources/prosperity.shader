{
    // how well off the villages are, over the map's picture: a colour for each level
    "name": "Map/Prosperity",
    "include": ["./map.glsl"],
    "queue": 2512,
    "blend": "alpha",
    "depthTest": "always",
    "depthWrite": false,
    // red: the level, as a share of the highest; alpha: whether there is a village
    "properties": { "_MainTex": "black", "_LevelCount": 6 }
}

VARYING vec2 at;

#vertex
void main()
{
    vec3 place = toWorld(position);
    at = place.xz;
    gl_Position = bent(place);
}

#fragment
uniform sampler2D _MainTex;
uniform vec4 _ViewBounds, _LevelColor[16];
uniform int _LevelCount;

void main()
{
    vec4 here = texture(_MainTex, within(_ViewBounds, at));
    int last = clamp(_LevelCount, 1, 16) - 1;
    result = _LevelColor[int(here.r * float(last) + 0.5)];
    result.a *= here.a;
}

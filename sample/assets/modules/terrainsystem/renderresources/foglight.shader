{
    // a light in the cloud over what is unknown: somebody has seen something there
    "name": "Map/Fog Light",
    "include": ["./map.glsl"],
    "queue": 2601,
    "blend": "alpha",
    "depthTest": "always",
    "depthWrite": false,
    // _MainTex: 1 where the land is known, and needs no light
    "properties": { "_MainTex": "black", "_NoiseTex": "grey", "_GridTex": "white", "_NoiseTex_ST": [0.0085, 0.0085, 0, 0], "_CloudSpeed": 0.003, "_NoiseWeight": 1.1, "_CloudHeight": 10, "_HighlightColor": [1, 1, 1, 1] }
}

VARYING vec2 at;
VARYING vec2 part;

#vertex
void main()
{
    vec3 place = toWorld(position);
    at = place.xz;
    part = uv0.xy * 2.0 - 1.0;
    gl_Position = bent(place);
}

#fragment
uniform sampler2D _MainTex, _NoiseTex;
uniform vec4 _ViewBounds, _NoiseTex_ST, _HighlightColor;
uniform float _CloudSpeed;

void main()
{
    // the billows catch it, and drift through it
    float puff = texture(_NoiseTex, at * _NoiseTex_ST.xy * 2.7 + time.x * _CloudSpeed).b;
    float glow = smoothstep(1.0, 0.15, length(part)) * (0.45 + 0.55 * puff) * (0.85 + 0.15 * sin(time.x * 2.1));
    result = vec4(_HighlightColor.rgb, _HighlightColor.a * glow * (1.0 - texture(_MainTex, within(_ViewBounds, at)).r) * 0.8);
}

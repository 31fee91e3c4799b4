{
    // cloud over what is unknown
    "name": "Map/Fog",
    "include": ["./map.glsl"],
    "queue": 2600,
    "blend": "alpha",
    "depthTest": "always",
    "depthWrite": false,
    // _MainTex: 1 where the land is known, soft at the edge
    "properties": { "_MainTex": "white", "_MainTex_ST": [1, 1, 0, 0], "_NoiseTex": "grey", "_NoiseTex_ST": [0.0085, 0.0085, 0, 0], "_CloudSpeed": 0.003, "_NoiseWeight": 1.1, "_CloudHeight": 10 }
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
uniform sampler2D _MainTex, _NoiseTex;
uniform vec4 _ViewBounds, _MainTex_ST, _NoiseTex_ST;
uniform float _CloudHeight, _CloudSpeed, _NoiseWeight;

const vec3 unknown = COLOR(0x33463F), body = COLOR(0x465B53), crest = COLOR(0xA0AF9C), shadow = COLOR(0x12211F);

float known(vec2 p) { return texture(_MainTex, within(_ViewBounds, p) * _MainTex_ST.xy + _MainTex_ST.zw).r; }

void main()
{
    // where the view meets the top of the clouds
    vec2 top = mix(at, cameraPosition.xz, _CloudHeight / cameraPosition.y);
    // billows (g) and their sunny sides (b), at two sizes that drift apart
    vec2 p = top * _NoiseTex_ST.xy + _NoiseTex_ST.zw;
    vec2 large = texture(_NoiseTex, p + time.x * vec2(_CloudSpeed, 0.0)).gb;
    vec2 small = texture(_NoiseTex, p * 2.7 + 0.37 - time.x * vec2(_CloudSpeed)).gb;
    vec2 puff = mix(small, large, smoothstep(40.0, 240.0, cameraPosition.y) * 0.7 + 0.2);
    float clear = known(top);
    float cover = 1.0 - clear + (puff.x - 0.5) * _NoiseWeight;
    // towards the middle of known land no billow is high enough
    float cloud = smoothstep(0.46, 0.53, cover) * smoothstep(1.0, 0.9, clear);
    // towards the unknown they sink into one calm dark
    float rim = smoothstep(0.0, 0.3, clear * (0.4 + 1.2 * puff.x));
    float lit = puff.x * 0.45 + puff.y * 0.6;
    vec3 seen = mix(unknown, mix(body, crest, smoothstep(0.3, 0.95, lit)), 0.06 + 0.94 * rim);
    float shade = 0.42 * smoothstep(0.35, 0.62, 1.0 - known(at + sunDirection.xz * _CloudHeight * 0.8));
    float alpha = cloud + shade * (1.0 - cloud);
    result = vec4(mix(shadow, seen, cloud / max(alpha, 0.001)), alpha);
}

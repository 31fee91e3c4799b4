{
    "name": "Map/Ocean",
    "include": ["./map.glsl", "./ground.glsl"],
    // first of all: the land is laid over it
    "queue": 1900,
    "depthTest": "always",
    "depthWrite": false,
    "keywords": ["LOD_HIGH", "LOD_MID", "LOD_LOW"],
    // r of the noise makes waves uneven
    "properties": { "_MainTex": "grey", "_NoiseTex": "grey" }
}

VARYING vec2 at;

#vertex
void main()
{
    at = toWorld(position).xz;
    // the plane is handed over deep below the land: there it would not reach the edge of the view, nor its foam the shore
    gl_Position = bent(vec3(at.x, 0.0, at.y));
}

#fragment
uniform sampler2D _NoiseTex;

void main()
{
    float away = -shoreOf(mixedAt(_MainTex, within(_WorldBounds, at)).a);
    vec3 seen = seaColor(away);
#ifndef LOD_LOW
    // surf where the water is shallowest, and a wave that runs up to it; from high up both would be too loud
    float calm = mix(1.0, 0.3, smoothstep(90.0, 200.0, cameraPosition.y));
    float uneven = texture(_NoiseTex, at * 0.02 + time.x * 0.004).r;
    float depth = heightOf(-away) / _BoundsSizeInv.y;
    seen = mix(seen, foam, 0.8 * calm * smoothstep(0.35, 0.75, depth / max(_OceanHeight - _BoundsMin.y, 0.05) - uneven * 0.3));
    float run = fract(time.x * 0.12);
    float wave = abs(away + uneven * 1.6 - mix(3.0, 1.0, run));
    seen = mix(seen, foam, 0.35 * calm * smoothstep(0.5, 0.1, wave) * sin(run * 3.14));
#ifndef LOD_MID
    // the same triangles as on land, glinting in turn
    seen *= 1.0 + 0.035 * sin(time.x * 0.8 + facetAt(at, 1.0).grain * 6.28);
#endif
#endif
    result = vec4(atThisHour(seen), 1.0);
}

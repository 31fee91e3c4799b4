{
    // the global map's whole ground in one picture: land, sea, and shores as on a sea chart
    "name": "Map/Continent",
    "include": ["./map.glsl", "./ground.glsl"],
    "queue": 1900,
    "depthTest": "always",
    "depthWrite": false,
    // its material names the bounds and the nodes of the map, which is none that the client has loaded
    "properties": { "_MainTex": "grey" }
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
vec4 mapAt(vec2 place, float blur) { return textureLod(_MainTex, within(_WorldBounds, place), blur); }

void main()
{
    vec4 here = mapAt(at, 0.0);
    bool trees = here.b > 0.72;
    Facet facet = facetAt(at, trees ? 2.0 : 1.0);
    vec4 map = mapAt(facet.middle, 1.0);
    vec3 albedo = groundColor(map.b + facet.grain * 0.06) * (1.0 + facet.grain * (trees ? 0.26 : 0.07));
    vec2 slope = (map.rg - 128.0 / 255.0) * 4.0;
    float shore = shoreOf(here.a), soft = length(fwidth(at)) / _HexToWorld.x * 2.8;
    albedo = mix(albedo, sand, smoothstep(1.6, 1.0, shore + facet.grain * 0.5));
    vec3 land = withLight(albedo, normalize(vec3(-slope.x, 1.0, -slope.y)));

    // distances are stored in steps, which long lines would show
    vec2 step = 1.2 / (_WorldBounds.zw * vec2(textureSize(_MainTex, 0)));
    float away = -shoreOf((mapAt(at + step, 0.0).a + mapAt(at - step, 0.0).a + mapAt(at + step * vec2(1.0, -1.0), 0.0).a + mapAt(at - step * vec2(1.0, -1.0), 0.0).a) * 0.25);
    vec3 sea = mix(shallow, shelf, smoothstep(0.0, 4.0, away));
    sea = mix(sea, open, smoothstep(3.0, 12.0, away));
    sea = mix(sea, deep, smoothstep(12.0, 34.0, away));
    sea *= 1.0 + 0.03 * sin(time.x * 0.8 + facet.grain * 6.28);
    // lines of depth: the shore's echo, three times, fainter each time
    vec3 echo = abs(away - vec3(3.4, 7.6, 13.0)) / (0.26 + soft * 0.7);
    sea = mix(sea, foam, dot(smoothstep(vec3(1.0), vec3(0.3), echo), vec3(0.28, 0.17, 0.08)));
    sea = mix(sea, foam, 0.7 * smoothstep(0.5 + soft, 0.2, away));
    result = vec4(mix(sea, land, smoothstep(-soft * 0.5, soft * 0.5, shore)), 1.0);
}

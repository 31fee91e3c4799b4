{
    // ground of a snowy map, ice included; beyond the map's edge the land sinks into the dark
    "name": "Map/Snow",
    "include": ["./map.glsl", "./ground.glsl"],
    "queue": 1910,
    "blend": "alpha",
    "depthTest": "always",
    "depthWrite": false,
    // the whole map as a picture
    "keywords": ["THUMBNAIL"],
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
uniform float _Alpha;

const vec3 bare = COLOR(0x6C7680), scree = COLOR(0x8F9AA3), shade = COLOR(0xB0BAC1), white = COLOR(0xC3CCD1), drift = COLOR(0xCFD7DA), trodden = COLOR(0xA8A092);
const vec3 ice = COLOR(0x8FB7C4), deepIce = COLOR(0x5F8FA3), night = COLOR(0x1C2831);

vec4 mapAt(vec2 place, float blur) { return textureLod(_MainTex, within(_WorldBounds, place), blur); }

void main()
{
    Facet facet = facetAt(at, 1.0);
    vec4 map = mapAt(facet.middle, 1.0), here = mapAt(at, 0.0);
    float kind = map.b + facet.grain * 0.08;
    vec3 albedo = mix(bare, scree, smoothstep(0.02, 0.16, kind));
    albedo = mix(albedo, shade, smoothstep(0.16, 0.34, kind));
    albedo = mix(albedo, white, smoothstep(0.34, 0.5, kind));
    albedo = mix(albedo, drift, smoothstep(0.5, 0.68, kind));
    albedo *= 1.0 + facet.grain * 0.035;
    // paths keep their line, whatever the triangles
    albedo = mix(albedo, trodden, smoothstep(0.74, 0.86, here.b) * 0.85);
    vec2 slope = (map.rg - 128.0 / 255.0) * 4.0;
    vec3 seen = withLight(albedo, normalize(vec3(-slope.x, 1.0, -slope.y)));

    float bank = shoreOf(here.a), soft = length(fwidth(at)) * 0.7;
    vec3 frozen = mix(ice, deepIce, smoothstep(-1.0, -9.0, bank)) * (1.0 + facet.grain * 0.16);
    frozen = mix(frozen, drift, 0.75 * smoothstep(-1.1, -0.4, bank));
    seen = mix(frozen, seen, smoothstep(-soft, soft, bank));

    // outwards the triangles go out one after another
    vec2 edge = (abs(within(_WorldBounds, facet.middle) - 0.5) - 0.5) / _WorldBounds.zw;
    float beyond = max(edge.x, edge.y) + facet.grain * 7.0;
    result = vec4(mix(seen, night, smoothstep(-7.0, 3.0, beyond)), 1.0);
#ifdef THUMBNAIL
    result.a = _Alpha;
#endif
}

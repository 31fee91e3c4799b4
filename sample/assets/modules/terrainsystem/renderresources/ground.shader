{
    "name": "Map/Ground",
    "include": ["./map.glsl", "./ground.glsl"],
    // after the ocean: the shore blends into the water instead of being cut out
    "queue": 1910,
    "blend": "alpha",
    "depthTest": "always",
    "depthWrite": false,
    // the whole map as a picture, with its sea and its borders
    "keywords": ["THUMBNAIL"],
    "properties": { "_MainTex": "grey" }
}

VARYING vec2 at;

#vertex
uniform vec4 _WorldOffset; // where the ground scrolls under what stands still

void main()
{
    vec3 place = toWorld(position);
    at = place.xz + _WorldOffset.xz;
    gl_Position = bent(place);
}

#fragment
#ifdef THUMBNAIL
uniform sampler2D _BorderTex, _BorderAlphaTex;
uniform vec4 _ViewBounds, _AreaBorderBounds;
uniform float _Alpha;
#define MAP _ViewBounds
#else
uniform sampler2D _HeightTex;
#define MAP _WorldBounds
#endif

vec4 mapAt(vec2 ground, float blur) { return textureLod(_MainTex, within(MAP, ground), blur); }

void main()
{
    float fineness = 1.0, speckle = 0.07, blur = 1.0;
#ifdef THUMBNAIL
    vec4 here = mapAt(at, 0.0);
    // woods: small triangles that stand for trees; mountains: large, calm ones
    if (here.b > 0.72) fineness = 2.0, speckle = 0.3;
    if (here.b < 0.25) blur = 2.0;
#endif
    Facet facet = facetAt(at, fineness);
    vec4 map = mapAt(facet.middle, blur);
    vec3 albedo = groundColor(map.b + facet.grain * 0.06) * (1.0 + facet.grain * speckle);
    vec2 slope = (map.rg - 128.0 / 255.0) * 4.0;
    vec3 normal = normalize(vec3(-slope.x, 1.0, -slope.y));

#ifdef THUMBNAIL
    float shore = shoreOf(here.a);
    albedo = mix(albedo, sand, smoothstep(2.2, 1.2, shore + facet.grain * 0.8));
    vec3 seen = mix(seaColor(-shore), withLight(albedo, normal), smoothstep(-0.5, 0.3, shore));
    vec2 uv = within(_AreaBorderBounds, at);
    vec4 border = texture(_BorderTex, uv);
    result = vec4(mix(seen, border.rgb, border.a * texture(_BorderAlphaTex, uv).r), _Alpha);
#else
    float height = mixedAt(_HeightTex, (at - _BoundsMin.xz) * _BoundsSizeInv.xz).r / _BoundsSizeInv.y + _BoundsMin.y;
    albedo = mix(albedo, sand, smoothstep(-0.5, -1.1, height + facet.grain * 0.4));
    albedo = mix(albedo, wetSand * _WetColor.rgb, smoothstep(_WetHeight + 0.2, _WetHeight, height));
    vec3 seen = withLight(albedo, normal);
    float woods = smoothstep(0.74, 0.8, map.b) * smoothstep(60.0, 110.0, cameraPosition.y);
    if (woods > 0.0) seen = mix(seen, underCrowns(at, seen), woods);
    result = vec4(seen, smoothstep(0.0, max(fwidth(height), 0.01), height - _OceanHeight));
#endif
}

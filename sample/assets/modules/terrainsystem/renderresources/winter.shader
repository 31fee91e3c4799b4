{
    // all that stands on snowy ground: what faces the sky is white, earth and rock turn pale
    "name": "Map/Winter Decoration",
    "include": ["./map.glsl"],
    "queue": 2000,
    "properties": { "_TintColor": [0.85, 0.82, 0.75, 1], "_AlphaScale": 1, "_SnowColor": [0.80, 0.84, 0.86, 1] },
    "passes": [
        // flat on the ground, all at one depth: where two shadows meet, only one darkens
        { "name": "shadow", "blend": "alpha", "depthTest": "less", "cull": "off" },
        { "name": "body" }
    ]
}

VARYING vec4 tint;
VARYING vec3 facing;
VARYING vec2 free;

#vertex shadow
PER_INSTANCE vec4 _AlphaScale;

void main()
{
    vec3 place = toWorld(localPosition);
    place.xz -= sunDirection.xz / sunDirection.y * place.y;
    vec4 clip = bent(vec3(place.x, 0.0, place.z));
    gl_Position = clip.w > 0.1 ? vec4(clip.xy / clip.w, 0.999998, 1.0) : vec4(2.0, 2.0, 2.0, 1.0);
    tint = vec4(0.07, 0.14, 0.15, 0.36 * _AlphaScale.x);
    facing = vec3(0.0);
    free = vec2(0.0);
}

#vertex body
PER_INSTANCE vec4 _TintColor;
PER_INSTANCE vec4 _AlphaScale;

void main()
{
    vec3 place = toWorld(localPosition);
    gl_Position = bent(place);
    // what is marked by alpha 0 wears the owner's colour
    tint = vec4(mix(_TintColor.rgb, color.rgb, color.a), _AlphaScale.x);
    facing = toWorldNormal(localNormal);
    // the rim of the valley stands in the dark, as its ground does
    vec2 edge = (abs(within(_WorldBounds, place.xz) - 0.5) - 0.5) / _WorldBounds.zw;
    free = vec2(1.0 - color.a, smoothstep(-9.0, 6.0, max(edge.x, edge.y)));
}

#fragment shadow
void main() { result = tint; }

#fragment body
uniform vec4 _SnowColor;

float quarter(vec2 p) { p = mod(floor(p), 2.0); return abs(p.x - p.y) * 2.0 + p.y; }

void main()
{
    // a fading thing loses more and more of its pixels, in even order: nothing must be sorted
    if (tint.a < (quarter(gl_FragCoord.xy) * 4.0 + quarter(gl_FragCoord.xy * 0.5) + 0.5) / 16.0) discard;
    vec3 up = normalize(facing);
    // lamps shine by themselves; they and owners' colours stay free of snow and cold
    float lamp = (1.0 - free.x) * step(0.95, tint.r) * step(tint.b, 0.5), clean = max(free.x, lamp);
    // earth and rock turn pale and blue; wood keeps its warmth, pines their green
    float warm = tint.r - tint.b, frost = 0.85 * (1.0 - clean) * smoothstep(0.24, 0.17, warm) * smoothstep(0.0, 0.05, warm);
    vec3 paint = mix(tint.rgb, dot(tint.rgb, vec3(0.3, 0.59, 0.11)) * vec3(0.94, 1.0, 1.08), frost);
    paint = mix(paint, _SnowColor.rgb, smoothstep(0.70, 0.82, up.y) * (1.0 - clean) * 0.95);
    result = vec4(mix(mix(withLight(paint, up), tint.rgb, lamp), vec3(0.110, 0.157, 0.192), free.y), 1.0);
}

{
    // all that stands on the ground, with its shadow
    "name": "Map/Decoration",
    "include": ["./map.glsl"],
    "queue": 2000,
    // from a height of _Vanish on it has sunk into the ground; 0 for never
    "properties": { "_TintColor": [0.85, 0.82, 0.75, 1], "_AlphaScale": 1, "_Vanish": 0, "_DamageDarkenLevel": 0 },
    "passes": [
        // flat on the ground, all at one depth: where two shadows meet, only one darkens
        { "name": "shadow", "blend": "alpha", "depthTest": "less", "cull": "off" },
        { "name": "body" }
    ]
}

VARYING vec4 tint;
VARYING vec3 facing;

#vertex
uniform float _Vanish;

vec3 standing() { return _Vanish > 0.0 ? localPosition * clamp((_Vanish - cameraPosition.y) / 150.0, 0.0, 1.0) : localPosition; }

#vertex shadow
PER_INSTANCE vec4 _AlphaScale;

void main()
{
    vec3 place = toWorld(standing());
    place.xz -= sunDirection.xz / sunDirection.y * place.y;
    vec4 clip = bent(vec3(place.x, 0.0, place.z));
    gl_Position = clip.w > 0.1 ? vec4(clip.xy / clip.w, 0.999998, 1.0) : vec4(2.0, 2.0, 2.0, 1.0);
    tint = vec4(0.07, 0.14, 0.15, 0.36 * _AlphaScale.x);
    facing = vec3(0.0);
}

#vertex body
PER_INSTANCE vec4 _TintColor;
PER_INSTANCE vec4 _AlphaScale;
uniform float _DamageDarkenLevel;

void main()
{
    gl_Position = bent(toWorld(standing()));
    // what is marked by alpha 0 wears the owner's colour
    // soot lies on the owner's colour, too
    tint = vec4(mix(_TintColor.rgb, color.rgb, color.a) * (1.0 - 0.7 * _DamageDarkenLevel), _AlphaScale.x);
    facing = toWorldNormal(localNormal);
}

#fragment shadow
void main() { result = tint; }

#fragment body
float quarter(vec2 p) { p = mod(floor(p), 2.0); return abs(p.x - p.y) * 2.0 + p.y; }

void main()
{
    // a fading thing loses more and more of its pixels, in even order: nothing must be sorted
    if (tint.a < (quarter(gl_FragCoord.xy) * 4.0 + quarter(gl_FragCoord.xy * 0.5) + 0.5) / 16.0) discard;
    result = vec4(withLight(tint.rgb, normalize(facing)), 1.0);
}

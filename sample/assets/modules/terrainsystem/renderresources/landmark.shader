{
    // toys on the table: cities and troops of the global map, units of a campaign. They lie over all lines
    "name": "Map/Landmark",
    "include": ["./map.glsl"],
    "queue": 2470,
    // whose it is: two names, for things of the map and of the campaign; 1 chosen, 2 attacked; whether it blinks
    "properties": { "_TintColor": [1, 1, 1, 1], "_TintCol": [1, 1, 1, 1], "_StatusParam": 0, "_IsBlink": 0 }
}

VARYING vec3 tint;
VARYING vec3 facing;

#vertex
uniform vec4 _TintColor, _TintCol;

void main()
{
    gl_Position = bent(toWorld(localPosition));
    tint = mix(_TintColor.rgb * _TintCol.rgb, color.rgb, color.a);
    facing = toWorldNormal(localNormal);
}

#fragment
uniform float _StatusParam, _IsBlink;

void main()
{
    vec3 seen = withLight(tint, normalize(facing));
    float beat = 0.5 + 0.5 * sin(time.x * 6.3);
    seen = mix(seen, vec3(0.949, 0.812, 0.478), 0.35 * step(0.5, _StatusParam) * step(_StatusParam, 1.5));
    seen = mix(seen, vec3(0.761, 0.271, 0.176), 0.55 * beat * step(1.5, _StatusParam));
    result = vec4(mix(seen, vec3(1.0, 0.93, 0.74), 0.5 * beat * _IsBlink), 1.0);
}

{
    // buildings in battles: plain colours, and that of the owner where the model's is clear. They char face by face, and light up while they are chosen or attacked
    "name": "Battle/Building",
    "depthTest": "_ZTest",
    "properties": { "_TintColor": [0.78, 0.75, 0.66, 1], "_StatusParam": 0, "_StatusLevel": 0, "_DestorMin": 0, "_AOSel": 0, "_ZTest": 4 }
}

VARYING vec3 worldNormal;
VARYING vec3 tint;

#vertex
PER_INSTANCE vec4 _TintColor;
// 1 chosen, 2 attacked; 1 while it is being enlarged; how much is destroyed; 1 where trees stand around it
uniform float _StatusParam, _StatusLevel, _DestorMin, _AOSel;

void main()
{
    vec3 paint = mix(_TintColor.rgb, color.rgb, color.a);
    // the corners of a face share normal and colour, and so their turn
    float turn = fract(sin(dot(localNormal, vec3(12.9, 78.2, 37.7)) + dot(color.rgb, vec3(41.3, 9.7, 23.1))) * 437.5);
    paint = mix(paint, vec3(dot(paint, vec3(0.2))) * vec3(0.95, 0.85, 0.75) + 0.04, smoothstep(turn, turn + 0.2, _DestorMin * 1.2));
    if (_StatusParam > 1.5) paint = mix(paint, vec3(0.761, 0.271, 0.176), 0.35);
    else if (_StatusParam > 0.5) paint = mix(paint, vec3(0.949, 0.812, 0.478), 0.35);
    paint = mix(paint, vec3(1.0, 0.973, 0.894), 0.3 * _StatusLevel);
    tint = paint * mix(1.0, 0.6 + 0.4 * clamp(localPosition.y, 0.0, 1.0), min(_AOSel, 1.0));
    worldNormal = toWorldNormal(localNormal);
    gl_Position = viewProjection * vec4(toWorld(localPosition), 1.0);
}

#fragment
void main() { result = vec4(withLight(tint, normalize(worldNormal)), 1.0); }

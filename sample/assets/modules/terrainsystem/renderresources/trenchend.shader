{
    // wire across the end of a trench: six times as long as it is wide
    "name": "Map/Trench End",
    "include": ["./map.glsl"],
    "queue": 2521,
    "blend": "alpha",
    "depthTest": "always",
    "depthWrite": false,
    "cull": "off",
    "properties": { "_Color": [0.925, 0.906, 0.847, 1], "_PlateColor": [0.078, 0.118, 0.106, 0.9] }
}

VARYING vec2 at;

#vertex
void main()
{
    at = position.xz * vec2(6.0, 1.0);
    gl_Position = bent(toWorld(position));
}

#fragment
uniform vec4 _Color, _PlateColor;

void main()
{
    float soft = fwidth(at.y);
    // a plate with round ends, and four crosses on it
    float plate = length(vec2(max(abs(at.x) - 2.5, 0.0), at.y)) - 0.5;
    vec2 p = vec2(abs(fract(at.x / 1.15) - 0.5) * 1.15, abs(at.y));
    float wire = abs(at.x) > 2.3 ? 1.0 : max(abs(p.x - p.y) * 0.7071 - 0.085, max(p.x, p.y) - 0.29);
    result = mix(_PlateColor, _Color, smoothstep(soft, -soft, wire));
    result.a *= smoothstep(0.0, -soft * 1.5, plate);
}

{
    // the sides of a node: the grid, and single nodes that are marked
    "name": "Map/Outline",
    "include": ["./map.glsl"],
    "queue": 1940,
    "blend": "alpha",
    "depthTest": "always",
    "depthWrite": false
}

VARYING vec2 across;
VARYING vec4 tint;

#vertex
uniform vec4 _MiscParam;
PER_INSTANCE vec4 _TransParams;
PER_INSTANCE vec4 _Colors;

void main()
{
    vec2 place = middleOf(_TransParams.xy) + position.xz * _MiscParam.zw;
    across = position.xz * 2.0;
    gl_Position = bent(vec3(place.x, 0.0, place.y));
    // z: how strong, up to 255
    tint = vec4(_Colors.rgb, _Colors.a * _TransParams.z / 255.0);
}

#fragment
void main()
{
    // 1 on the sides, 0 in the middle
    vec2 p = abs(across) / 0.8660254;
    float side = max(p.x, p.x * 0.5 + p.y * 0.8660254);
    float soft = fwidth(side), line = max(0.05, soft);
    float inside = smoothstep(1.0 + soft * 0.5, 1.0 - soft * 0.5, side);
    result = vec4(tint.rgb, tint.a * inside * max(0.18, smoothstep(1.0 - line - soft, 1.0 - line, side)));
}

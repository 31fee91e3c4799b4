{
    // roads, and other lines on the ground
    "name": "Map/Ribbon",
    "include": ["./map.glsl"],
    "queue": 1930,
    "blend": "alpha",
    "depthTest": "_ZTest",
    "depthWrite": false,
    "cull": "off",
    // half the width in units of the ground; how much of it is edge; whether it fades with the map's picture, and has round ends
    "properties": { "_Color": [0.80, 0.72, 0.53, 1], "_EdgeColor": [0.47, 0.46, 0.29, 0.45], "_Width": 0.7, "_Edge": 0.28, "_LineWidthWeight": 1, "_Alpha": 1, "_Fades": 1, "_Dash": 0, "_Round": 1, "_ZTest": 8 }
}

VARYING vec4 uv; // across, along, and the line's length and half width

#vertex
uniform float _Width, _LineWidthWeight, _Round;

void main()
{
    // both sides lie on the middle line and carry its direction, one forwards, one backwards, and its length
    vec3 place = toWorld(position);
    // from high up they would be lost
    float width = _Width * _LineWidthWeight * max(1.0, cameraPosition.y / 120.0);
    // the ends are round: where roads of different widths meet, an edge would stick out
    float end = _Round * (step(normal.z, uv0.y) - step(uv0.y, 0.0));
    place.xz += (vec2(normal.y, -normal.x) + normal.xy * sign(0.5 - uv0.x) * end) * width;
    uv = vec4(uv0.x, uv0.y + end * width, normal.z, width);
    gl_Position = bent(place);
}

#fragment
uniform vec4 _Color, _EdgeColor;
uniform float _Edge, _Alpha, _Fades, _Dash;

void main()
{
    float beyond = max(0.0, max(-uv.y, uv.y - uv.z)) / uv.w, side = length(vec2(uv.x * 2.0 - 1.0, beyond)), soft = fwidth(uv.x) * 2.0;
    result = mix(_Color, _EdgeColor, smoothstep(1.0 - _Edge - soft, 1.0 - _Edge + soft, side));
    result.rgb = atThisHour(result.rgb);
    result.a *= mix(1.0, _Alpha, _Fades) * smoothstep(1.0, 1.0 - 2.0 * soft, side);
    if (_Dash > 0.0) result.a *= smoothstep(0.0, 0.15, abs(fract(uv.y / _Dash) - 0.5) - 0.17);
}

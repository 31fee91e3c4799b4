{
    // a region of a campaign, and the ways between regions: a thin wash of colour, strong at its edge
    "name": "Map/Region",
    "include": ["./map.glsl"],
    "queue": 2456,
    "blend": "alpha",
    "depthTest": "lessEqual",
    "depthWrite": false,
    "cull": "off",
    // the second colour has spread this far from the start, in the region's own units
    "properties": { "_Color1": [0.85, 0.82, 0.75, 1], "_Color2": [0.85, 0.82, 0.75, 1], "_Scale": 0, "_MapScale": 1, "_StartPosX": 0, "_StartPosZ": 0, "_VertexColPow": 3 }
}

VARYING vec2 at;
VARYING vec2 edge;

#vertex
void main()
{
    vec3 place = toWorld(position);
    at = place.xz;
    // r: 1 on the edge, 0 in the middle; a: 0 outside
    edge = color.ra;
    gl_Position = bent(place);
}

#fragment
uniform vec4 _Color1, _Color2;
uniform float _Scale, _MapScale, _StartPosX, _StartPosZ, _VertexColPow;

void main()
{
    float ahead = length(at + vec2(_StartPosX, _StartPosZ)) - _Scale * _MapScale, soft = fwidth(edge.x) + 0.001;
    vec4 paint = mix(_Color2, _Color1, step(0.0, ahead));
    // a line, a band that fades inwards, a wash
    float line = smoothstep(0.93 - soft, 0.93 + soft, edge.x);
    float alpha = max(line * 0.95, 0.20 + 0.34 * pow(max(edge.x, 0.0), _VertexColPow));
    // the front of what spreads is bright
    float front = _Scale > 0.0 ? smoothstep(7.0, 0.0, abs(ahead)) : 0.0;
    result = vec4(mix(paint.rgb, vec3(1.0, 0.93, 0.74), front * 0.7), paint.a * max(alpha, front * 0.8) * smoothstep(0.5 - soft, 0.5 + soft, edge.y) * smoothstep(1.0 + soft, 1.0 - soft, edge.x));
}

{
    // how far guns reach: a thin veil with a clear edge, the same width on the screen from any height
    "name": "Battle/Range",
    "queue": 1935,
    "blend": "alpha",
    "depthTest": "always",
    "depthWrite": false,
    "cull": "back",
    "properties": { "_TintColor": [0.42, 0.41, 0.35, 0.27] }
}

VARYING vec2 at;
VARYING vec4 tint;

#vertex
PER_INSTANCE vec4 _TintColor;

void main()
{
    at = position.xz * 2.0;
    tint = _TintColor;
    vec3 place = toWorld(position);
    gl_Position = viewProjection * vec4(place.x, 0.0, place.z, 1.0);
}

#fragment
void main()
{
    float away = length(at), pixel = fwidth(away);
    float edge = smoothstep(1.0 - 5.0 * pixel, 1.0 - 4.0 * pixel, away);
    float dash = step(0.35, fract(atan(at.y, at.x) * 60.0 / 6.2831853));
    // the veil lies thicker towards the edge
    float strength = tint.a * (0.25 * away * away + 2.6 * edge * dash);
    result = vec4(min(tint.rgb * 2.2, vec3(1.0)), strength * (1.0 - smoothstep(1.0 - pixel, 1.0, away)));
}

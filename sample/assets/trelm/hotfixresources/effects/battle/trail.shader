{
    // what a projectile draws behind itself; blends as the particles do
    "name": "Battle/Trail",
    "queue": 3000,
    "blend": "One OneMinusSourceAlpha",
    "depthWrite": false,
    "cull": "off"
}

VARYING vec4 tint;
VARYING vec2 uv;

#vertex
void main()
{
    // both edges lie on the path and carry its direction times half the width, one forwards, one backwards
    vec3 place = toWorld(position);
    vec3 side = normalize(cross(normal, cameraPosition.xyz - place)) * length(normal);
    uv = uv0.xy;
    tint = color;
    gl_Position = viewProjection * vec4(place + side, 1.0);
}

#fragment
void main()
{
    // soft at its edges, and fading towards its end
    result = tint * smoothstep(1.0, 0.7, abs(uv.y * 2.0 - 1.0)) * clamp(uv.x, 0.0, 1.0);
}

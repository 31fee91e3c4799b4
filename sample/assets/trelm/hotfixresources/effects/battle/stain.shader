{
    // craters and burnt ground: particles that lie on the ground, below all that stands there
    "name": "Battle/Stain",
    "include": ["./dry.glsl"],
    "queue": 1922,
    "blend": "One OneMinusSourceAlpha",
    "depthTest": "always",
    "depthWrite": false,
    "cull": "off",
    "properties": { "_MainTex": "white" }
}

VARYING vec2 uv, at;
VARYING vec4 tint;

#vertex
void main()
{
    // the sunny side is painted: it looks to the same side however the camera turns
    uv = uv1.xy + vec2(uv0.y, 1.0 - uv0.x) * uv1.zw;
    tint = color;
    vec3 place = toWorld(position);
    at = place.xz;
    gl_Position = viewProjection * vec4(place.x, 0.0, place.z, 1.0);
}

#fragment
uniform sampler2D _MainTex;

void main() { result = texture(_MainTex, uv) * tint * dryAt(at); }

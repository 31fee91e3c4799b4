{
    // the border target over the view: on the ground, and faint over what stands there
    "name": "Map/Border Overlay",
    "include": ["./map.glsl"],
    "queue": 2455,
    "blend": "alpha",
    "depthWrite": false,
    "properties": { "_MainTex": "black", "_AlphaTex": "white", "_FadeOut": 1 },
    "passes": [
        { "name": "ground", "depthTest": "lessEqual" },
        { "name": "over", "depthTest": "greater" }
    ]
}

VARYING vec2 uv;

#vertex
uniform vec4 _ViewBounds;

void main()
{
    vec3 place = toWorld(position);
    uv = within(_ViewBounds, place.xz);
    // the plane is handed over below the ground; the border belongs on it
    gl_Position = bent(vec3(place.x, 0.0, place.z));
    // behind every thing and before the bare ground, which writes no depth
    gl_Position.z = 0.99999 * gl_Position.w;
}

#fragment
uniform sampler2D _MainTex, _AlphaTex;
uniform float _FadeOut;

vec4 border()
{
    vec4 seen = texture(_MainTex, uv);
    return vec4(seen.rgb, seen.a * texture(_AlphaTex, uv).r * _FadeOut);
}

#fragment ground
void main() { result = border(); }

#fragment over
void main() { result = border() * vec4(1.0, 1.0, 1.0, 0.45); }

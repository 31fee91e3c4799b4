{
    "name": "Particles/Additive",
    "queue": 3000,
    "blend": "add",
    "depthWrite": false,
    "cull": "off",
    "properties": { "_MainTex": "white", "_TintColor": [1, 1, 1, 1] }
}

VARYING vec2 uv;
VARYING vec4 tint;

#vertex
uniform vec4 _MainTex_ST;
PER_INSTANCE vec4 _TintColor;

void main()
{
    uv = uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    tint = color * _TintColor;
    gl_Position = toClip(position);
}

#fragment
uniform sampler2D _MainTex;

void main() { result = texture(_MainTex, uv) * tint; }

{
    "name": "Unlit/Transparent Colored",
    "queue": 3000,
    "blend": "alpha",
    "depthTest": "_ZTest",
    "depthWrite": false,
    "cull": "off",
    "properties": { "_MainTex": "white", "_Color": [1, 1, 1, 1], "_ZTest": 4 }
}

VARYING vec2 uv;
VARYING vec4 tint;

#vertex
uniform vec4 _MainTex_ST;
PER_INSTANCE vec4 _Color;

void main()
{
    uv = uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    tint = color * _Color;
    gl_Position = toClip(localPosition);
}

#fragment
uniform sampler2D _MainTex;

void main() { result = texture(_MainTex, uv) * tint; }

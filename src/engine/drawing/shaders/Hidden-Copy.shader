{
    "name": "Hidden/Copy",
    "depthTest": "off",
    "depthWrite": false,
    "cull": "off",
    "properties": { "_MainTex": "white" }
}

VARYING vec2 uv;

#vertex
uniform vec4 _MainTex_ST;

void main()
{
    uv = uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = toClip(position);
}

#fragment
uniform sampler2D _MainTex;

void main() { result = texture(_MainTex, uv); }

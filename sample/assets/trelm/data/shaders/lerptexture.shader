{
    // a picture with so much of another over it
    "name": "Trelm/LerpTexture",
    "depthTest": "off",
    "depthWrite": false,
    "cull": "off",
    "properties": { "_MainTex": "white", "_Texture2": "white", "_LerpNum": 0 }
}

VARYING vec2 uv;

#vertex
void main()
{
    uv = uv0.xy;
    gl_Position = toClip(position);
}

#fragment
uniform sampler2D _MainTex, _Texture2;
uniform float _LerpNum;

void main() { result = mix(texture(_MainTex, uv), texture(_Texture2, uv), clamp(_LerpNum, 0.0, 1.0)); }

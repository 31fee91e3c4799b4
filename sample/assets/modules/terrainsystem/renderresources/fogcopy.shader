{
    // hands the mask of the fog on: softened, or faded in
    "name": "Map/Fog Copy",
    "include": ["./map.glsl"],
    "depthTest": "always",
    "depthWrite": false,
    "cull": "off",
    "properties": { "_Alpha": 1 },
    "passes": [{ "name": "soft" }, { "name": "fade", "blend": "alpha" }]
}

VARYING vec2 uv;

#vertex
uniform vec4 _Range;

void main()
{
    uv = _Range.xy + (position.xz + 0.5) / _Range.zw;
    gl_Position = vec4(position.xz * 2.0, 0.0, 1.0);
}

#fragment
uniform sampler2D _SrcTex;

#fragment soft
void main()
{
    vec2 texel = 1.0 / vec2(textureSize(_SrcTex, 0));
    float sum = texture(_SrcTex, uv).r;
    for (int i = 0; i < 16; i++)
    {
        float turn = float(i) * 2.3999632;
        sum += texture(_SrcTex, uv + vec2(cos(turn), sin(turn)) * texel * 6.0 * sqrt((float(i) + 0.5) / 16.0)).r;
    }
    result = vec4(sum / 17.0);
}

#fragment fade
uniform float _Alpha;
void main() { result = vec4(vec3(texture(_SrcTex, uv).r), _Alpha); }

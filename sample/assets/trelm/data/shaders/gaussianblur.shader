{
    // nine samples along each axis; "_BlurSize" is how many pixels of the picture lie between two
    "name": "Trelm/UI/Gaussian Blur",
    "depthTest": "off",
    "depthWrite": false,
    "cull": "off",
    "properties": { "_MainTex": "white", "_BlurSize": 1 },
    "passes": [{ "name": "across" }, { "name": "down" }]
}

VARYING vec2 uv;

#vertex
void main()
{
    uv = uv0.xy;
    gl_Position = toClip(position);
}

#fragment
uniform sampler2D _MainTex;
uniform float _BlurSize;

const float weights[5] = float[](0.227, 0.1946, 0.1216, 0.0541, 0.0162);

vec4 blurred(vec2 axis)
{
    vec2 stride = axis * _BlurSize / vec2(textureSize(_MainTex, 0));
    vec4 sum = texture(_MainTex, uv) * weights[0];
    for (int i = 1; i < 5; i++) sum += (texture(_MainTex, uv + stride * float(i)) + texture(_MainTex, uv - stride * float(i))) * weights[i];
    return sum;
}

#fragment across
void main() { result = blurred(vec2(1.0, 0.0)); }

#fragment down
void main() { result = blurred(vec2(0.0, 1.0)); }

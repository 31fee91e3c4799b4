{
    // a front that is dug in: a toothed ditch with its bank of earth, over everything
    "name": "Map/Trench Line",
    "include": ["./map.glsl"],
    "queue": 2520,
    "blend": "alpha",
    "depthTest": "always",
    "depthWrite": false,
    "cull": "off",
    // half the width as a share of the camera's height; units from tooth to tooth
    "properties": { "_Width": 0.0135, "_UVSlices": 8, "_Alpha": 1, "_DitchColor": [0.17, 0.14, 0.11, 1], "_BankColor": [0.76, 0.66, 0.47, 1] }
}

VARYING vec2 along;
VARYING float lean;

#vertex
uniform float _Width, _UVSlices;

void main()
{
    float wide = _Width * cameraPosition.y;
    vec3 place = toWorld(position);
    place.xz += vec2(normal.y, -normal.x) * wide;
    along = vec2(uv0.x * 2.0 - 1.0, uv0.y / _UVSlices);
    lean = wide / _UVSlices;
    gl_Position = bent(place);
}

#fragment
uniform vec4 _DitchColor, _BankColor;
uniform float _Alpha;

void main()
{
    // to one side, across, to the other side, and back
    float wave = (abs(fract(along.y) - 0.5) * 2.0 - 0.5) * 5.0;
    float middle = clamp(wave, -1.0, 1.0) * 0.42;
    float steep = abs(wave) < 1.0 ? 4.2 * lean : 0.0;
    float off = (along.x - middle) / sqrt(1.0 + steep * steep), soft = fwidth(along.x);
    float ditch = smoothstep(0.17 + soft, 0.17 - soft, abs(off));
    float bank = smoothstep(0.40 + soft, 0.40 - soft, abs(off));
    result = vec4(mix(_BankColor.rgb, _DitchColor.rgb, ditch), bank * _Alpha);
}

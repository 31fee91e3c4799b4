{
    // a cloth in the colour of its owner, with the sign of the guild in its middle
    "name": "Battle/Flag",
    "properties": { "_LogoTex": "white", "_TintCol": [0.78, 0.75, 0.66, 1] }
}

VARYING vec3 worldNormal;
VARYING vec2 uv;

#vertex
// of the model's cloth: its middle, and the height that the sign fills
const vec2 middle = vec2(0.8, 3.0);
const float size = 0.9;

void main()
{
    uv = (localPosition.xy - middle) / size + 0.5;
    worldNormal = toWorldNormal(localNormal);
    gl_Position = toClip(localPosition);
}

#fragment
uniform sampler2D _LogoTex;
uniform vec4 _TintCol;

void main()
{
    vec2 place = clamp(uv, 0.0, 1.0);
    vec4 logo = texture(_LogoTex, place) * float(place == uv);
    result = vec4(withLight(mix(_TintCol.rgb, logo.rgb, logo.a), normalize(worldNormal)), 1.0);
}

{
    // a drawn figure: at 1 "_CC" hides it, and on the way to 0 its shape comes first, then its colours
    "name": "Stage/Drawn",
    "queue": 3000,
    "blend": "alpha",
    "depthWrite": false,
    "cull": "off",
    "properties": { "_MainTex": "white", "_Color": [1, 1, 1, 1], "_CC": 0, "_ColorIntensive": 1, "_Alphaintensive": 1 }
}

VARYING vec2 uv;

#vertex
void main()
{
    // the pieces are flat: the picture lies on their x and y
    uv = vec2(0.5 - localPosition.x, 0.5 + localPosition.y);
    gl_Position = toClip(localPosition);
}

#fragment
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform float _CC, _ColorIntensive, _Alphaintensive;

void main()
{
    result = texture(_MainTex, uv) * _Color;
    result.rgb = mix(result.rgb * _ColorIntensive, vec3(0.95, 0.81, 0.48), clamp(_CC * 2.0, 0.0, 1.0));
    result.a *= _Alphaintensive * clamp(2.0 - _CC * 2.0, 0.0, 1.0);
}

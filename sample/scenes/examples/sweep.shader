{
    // Draws a sprite in colour up to _Range, and in grey beyond. The other properties tell the position of the sprite in its atlas.
    "name": "Examples/Sweep",
    "queue": 3000, "blend": "alpha", "depthTest": "off", "depthWrite": false, "cull": "off",
    "properties": { "_MainTex": "white", "_Color": [1, 1, 1, 1], "_Range": 1, "_WidthRate": 1, "_HeightRate": 1, "_XOffset": 0, "_YOffset": 1 }
}

VARYING vec2 uv;
VARYING vec4 tint;

#vertex
uniform vec4 _Color;

void main()
{
    uv = uv0.xy;
    tint = color * _Color;
    gl_Position = toClip(position);
}

#fragment
uniform sampler2D _MainTex;
uniform float _Range, _WidthRate, _HeightRate, _XOffset, _YOffset;

void main()
{
    vec2 own = vec2((uv.x - _XOffset) / _WidthRate, (uv.y - 1.0 + _YOffset) / _HeightRate);
    vec4 picture = texture(_MainTex, uv) * tint;
    float grey = dot(picture.rgb, vec3(0.3, 0.5, 0.2)) * 0.6;
    result = vec4(mix(picture.rgb, vec3(grey), step(_Range * 1.4, own.x + own.y * 0.4)), picture.a);
}

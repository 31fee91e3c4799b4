{
    // the land of a village that joins a territory, or leaves it: a wash in its colour that runs over the nodes
    "name": "Map/Border Union",
    "include": ["./map.glsl"],
    "depthTest": "always",
    "depthWrite": false,
    "cull": "off",
    "keywords": ["ALPHA"],
    "properties": { "_HighLightMultiplier": 1, "_HighLightFade": 0.4 }
}

VARYING vec2 ground;

#vertex
uniform vec4 _ViewBounds;
PER_INSTANCE vec4 _TransParams;

void main()
{
    ground = middleOf(_TransParams.xy) + position.xz;
    gl_Position = onTarget(_ViewBounds, ground);
}

#fragment
uniform sampler2D _GradientTex;
uniform vec4 _GradientTexBounds, _TargetOuterColor;
uniform float _Threshold, _HighLightMultiplier, _HighLightFade;

void main()
{
    float left = _Threshold - texture(_GradientTex, within(_GradientTexBounds, ground)).r;
    if (left < 0.0) discard;
    // brightest at its front
    float strength = _HighLightFade * mix(1.0, 0.55, smoothstep(0.0, 0.25, left));
#ifdef ALPHA
    result = vec4(strength);
#else
    result = vec4(_TargetOuterColor.rgb * _HighLightMultiplier, strength);
#endif
}

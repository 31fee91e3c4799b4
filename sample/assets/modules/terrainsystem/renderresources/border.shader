{
    // a territory's border, into the target that lies over the view
    "name": "Map/Border",
    "include": ["./map.glsl"],
    "depthTest": "always",
    "depthWrite": false,
    "cull": "off",
    // how strong instead of which colour, for the target of its own; only where a joining village has joined already
    "keywords": ["ALPHA", "JOINING"],
    // widths in texels of a target of 2048, before they are scaled
    "properties": {
        "_LineWidth": 0.24, "_BorderWidth": 0.95, "_LineWidthScale": 40, "_RenderTexelScale": 0.25,
        "_BandStrength": 0.34, "_TargetOuterColor": [1, 1, 1, 1], "_TargetInnerColor": [1, 1, 1, 1]
    },
    // nothing is blended: where a ribbon folds over itself it must not get denser
    "passes": [{ "name": "wide" }, { "name": "narrow" }, { "name": "line" }]
}

VARYING float across;
VARYING vec2 ground;

#vertex
uniform vec4 _ViewBounds, _RenderTexel;
uniform float _LineWidth, _BorderWidth, _LineWidthScale, _RenderTexelScale;

void draw(float width)
{
    // all of it lies inside the territory (uv.x = 1), so that two neighbours show both their colours
    ground = toWorld(position).xz;
    across = uv0.x < 0.5 ? 0.0 : width * _LineWidthScale * _RenderTexelScale;
    vec2 side = normalize(vec2(-normal.y, normal.x)) * across;
    vec2 at = within(_ViewBounds, ground) + side * _RenderTexel.x * vec2(1.0, _ViewBounds.w / _ViewBounds.z);
    gl_Position = vec4(at * 2.0 - 1.0, 0.0, 1.0);
}

#vertex wide
void main() { draw(_BorderWidth); }

#vertex narrow
void main() { draw(_BorderWidth * 0.55); }

#vertex line
void main() { draw(_LineWidth); }

#fragment
uniform vec4 _TargetOuterColor, _TargetInnerColor;
uniform float _BandStrength;

#ifdef JOINING
uniform sampler2D _GradientTex;
uniform vec4 _GradientTexBounds;
uniform float _Threshold;
#endif

void give(vec4 color, float alpha)
{
#ifdef JOINING
    vec2 uv = within(_GradientTexBounds, ground);
    if (uv == clamp(uv, 0.0, 1.0) && texture(_GradientTex, uv).r > _Threshold) discard;
#endif
    // while it blinks all four channels are scaled: it fades, and keeps its hue
    alpha *= color.a;
#ifdef ALPHA
    result = vec4(alpha);
#else
    result = vec4(color.rgb / max(color.a, 0.01), alpha);
#endif
}

#fragment wide
void main() { give(_TargetInnerColor, _BandStrength * 0.45); }

#fragment narrow
void main() { give(_TargetInnerColor, _BandStrength); }

#fragment line
uniform float _LineWidth, _LineWidthScale, _RenderTexelScale;

void main()
{
    // soft into the band; a gap of a texel parts it from the neighbour's line
    float inner = _LineWidth * _LineWidthScale * _RenderTexelScale - across;
    float alpha = mix(_BandStrength, 1.0, clamp(inner / fwidth(across), 0.0, 1.0));
    give(_TargetOuterColor, alpha * clamp(across * 1.4 - 0.4, 0.0, 1.0));
}

{
    // what joins two cities: a way, a way that is pointed out, a route that draws itself
    "name": "Map/City Line",
    "include": ["./map.glsl"],
    "queue": 2460,
    "blend": "alpha",
    "depthWrite": false,
    "cull": "off",
    // half the width as a share of the camera's height; one dash with its gap in units, 0 for none
    "properties": {
        "_Width": 0.0022, "_Dash": 0, "_Gap": 0.4, "_Color": [0.95, 0.90, 0.74, 1], "_EdgeColor": [0.13, 0.18, 0.15, 0.62],
        "_FlowColor": [0.886, 0.663, 0.231, 1], "_ArrowColor": [1, 0.93, 0.74, 1],
        "_Alpha": 1, "_FlowSpeed": 0, "_ScanLocalTime": 1, "_HighlightAlphaSpeed": 0.6, "_HighlightFactor": 1, "_HighlightLocalTime": 10, "_Route": 0
    },
    // behind woods and mountains it goes on, but fainter
    "passes": [{ "name": "ground", "depthTest": "lessEqual" }, { "name": "over", "depthTest": "greater" }]
}

VARYING vec3 along;
VARYING float unit;

#vertex
uniform float _Width, _FlowSpeed, _Route;

void main()
{
    bool chosen = _FlowSpeed != 0.0 || _Route > 0.0;
    float wide = cameraPosition.y * (chosen ? max(_Width, 0.0030) * 1.75 : _Width);
    vec3 place = toWorld(position);
    place.xz += vec2(normal.y, -normal.x) * wide;
    // across, how far from the start, how far in all
    along = vec3(uv0.x * 2.0 - 1.0, uv0.y, normal.z);
    // arrows keep their size on the screen: their distance doubles whenever the height has doubled
    unit = exp2(floor(log2(cameraPosition.y / 300.0) + 0.5)) * 13.0;
    gl_Position = bent(place);
}

#fragment
uniform vec4 _Color, _EdgeColor, _FlowColor, _ArrowColor;
uniform float _Dash, _Gap, _Alpha, _FlowSpeed, _ScanLocalTime, _HighlightAlphaSpeed, _HighlightFactor, _HighlightLocalTime, _Route;

vec4 line()
{
    float side = abs(along.x), soft = fwidth(along.x) + 0.001;
    bool chosen = _FlowSpeed != 0.0 || _Route > 0.0;
    vec4 paint = _Color;
    float rim = 0.6;
    if (chosen)
    {
        rim = 0.66;
        // arrow heads that run towards the end
        float way = _FlowSpeed > 0.0 ? -1.0 : 1.0;
        float p = fract((along.y * way + side * unit * 0.30) / unit - time.x * max(abs(_FlowSpeed), 0.5));
        float blur = fwidth(along.y / unit) + 0.01;
        float arrow = smoothstep(0.0, blur, p) * smoothstep(0.36 + blur, 0.36, p);
        float shown = clamp(_HighlightLocalTime * _HighlightAlphaSpeed * 2.0, 0.0, 1.0);
        paint = mix(_Color, mix(_FlowColor, _ArrowColor, arrow * _HighlightFactor), shown);
    }
    vec4 seen = mix(paint, vec4(_EdgeColor.rgb, _EdgeColor.a * (chosen ? 1.5 : 1.0)), smoothstep(rim - soft, rim + soft, side));
    seen.a *= _Alpha * smoothstep(1.0, 1.0 - 1.5 * soft, side);
    if (_Dash > 0.0 && !chosen)
    {
        float p = abs(fract(along.y / _Dash) - 0.5) * 2.0, blur = fwidth(along.y / _Dash) * 2.0;
        seen.a *= smoothstep(1.0 - _Gap + blur, 1.0 - _Gap - blur, p);
    }
    // a route draws itself, with a light at its head
    float ahead = along.y - _ScanLocalTime * along.z;
    if (_ScanLocalTime < 1.0) seen.a *= smoothstep(0.0, -0.1 * unit, ahead);
    if (_Route > 0.0 && _ScanLocalTime < 1.0) seen.rgb = mix(seen.rgb, _ArrowColor.rgb, smoothstep(-2.0 * unit, 0.0, ahead) * step(side, rim));
    return seen;
}

#fragment ground
void main() { result = line(); }

#fragment over
void main() { result = line() * vec4(1.0, 1.0, 1.0, 0.4); }

{
    // what is uncovered, into the mask of the fog: nodes and blocks of them, or a whole map
    "name": "Map/Fog Shape",
    "include": ["./map.glsl"],
    "blend": "alpha",
    "depthTest": "always",
    "depthWrite": false,
    "cull": "off",
    "passes": [{ "name": "shapes" }, { "name": "all" }]
}

VARYING vec2 across;

#vertex shapes
uniform vec4 _ViewBounds, _FowSize;
PER_INSTANCE vec4 _Trans;

void main()
{
    across = position.xz * 2.0;
    gl_Position = onTarget(_ViewBounds, middleOf(_Trans.xy) + across * (_Trans.w > 0.5 ? _FowSize.zw : _FowSize.xy));
}

#vertex all
uniform vec4 _FowSize;

void main()
{
    across = vec2(0.0);
    gl_Position = vec4(position.xz * _FowSize.xy, 0.0, 1.0);
}

#fragment
void main() { result = vec4(1.0, 1.0, 1.0, smoothstep(1.0, 0.6, length(across))); }

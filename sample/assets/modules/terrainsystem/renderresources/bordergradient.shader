{
    // how late each point of a village's land changes hands, as grey
    "name": "Map/Border Gradient",
    "include": ["./map.glsl"],
    "depthTest": "always",
    "depthWrite": false,
    "cull": "off"
}

VARYING float late;

#vertex
uniform vec4 _Bounds;

void main()
{
    late = position.y;
    gl_Position = onTarget(_Bounds, position.xz);
}

#fragment
void main() { result = vec4(max(late, 0.0)); }

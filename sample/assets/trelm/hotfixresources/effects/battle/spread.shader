{
    // a dark patch that spreads on the ground from its middle: nothing at a mask of -1, all of it at 1. One that sinks fades, and is gone one unit down
    "name": "Battle/Spread",
    "queue": 1922,
    "blend": "alpha",
    "depthTest": "always",
    "depthWrite": false,
    "properties": { "_Color": [0.27, 0.15, 0.1, 0.5], "_MaskValue": 1 }
}

VARYING vec2 place;
VARYING float strength;

#vertex
void main()
{
    place = position.xz * 2.0;
    vec3 at = toWorld(position);
    strength = clamp(1.0 + at.y, 0.0, 1.0);
    gl_Position = viewProjection * vec4(at.x, 0.0, at.z, 1.0);
}

#fragment
uniform vec4 _Color;
uniform float _MaskValue;

void main()
{
    // not quite round
    float angle = atan(place.y, place.x);
    float edge = (0.5 + 0.5 * _MaskValue) * (0.82 + 0.1 * sin(angle * 3.0 + 1.0) + 0.06 * sin(angle * 7.0));
    result = vec4(_Color.rgb, _Color.a * strength * (1.0 - smoothstep(edge - 0.12, edge, length(place))));
}

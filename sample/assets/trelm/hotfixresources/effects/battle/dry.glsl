// Water takes no print. The client tells all shaders how high the ground in view lies; where no map is shown, all of it is dry.
#fragment
uniform sampler2D _HeightTex;
uniform vec4 _WorldBounds, _BoundsMin, _BoundsSizeInv;

// 0 in the water, 1 on land: the shore lies a tenth above the bed
float dryAt(vec2 ground)
{
    return _WorldBounds.z > 0.0 ? smoothstep(0.1, 0.14, texture(_HeightTex, (ground - _BoundsMin.xz) * _BoundsSizeInv.xz).r) : 1.0;
}

// What the shaders of the map share. The client sets these values for all of them: a default under "properties" would hide them.
uniform vec4 _HexOrigin;                    // the ground under node (0, 0) of the map
uniform vec4 _HexToWorld, _HexFromWorld;    // from slanted axes of nodes to the ground, and back
uniform vec4 _WorldBounds;                  // the map's least x and z, 1 / its size
uniform vec4 _BoundsMin, _BoundsSizeInv;    // the same for the ground in view, with its heights in y
uniform vec4 _CurvedParam;
uniform vec4 _WetColor;
uniform float _OceanHeight, _WetHeight;

#define COLOR(c) (vec3(((c) >> 16) & 255, ((c) >> 8) & 255, (c) & 255) / 255.0)

vec2 turned(vec4 rows, vec2 v) { return vec2(dot(rows.xy, v), dot(rows.zw, v)); }

// 0 to 1 in a part of the world that is given by its least x and z and 1 / its size: the place in its texture
vec2 within(vec4 bounds, vec2 ground) { return (ground - bounds.xy) * bounds.zw; }

// whole numbers are the middles of nodes; three neighbours span a triangle
vec2 toNode(vec2 ground) { return turned(_HexFromWorld, ground - _HexOrigin.xy); }
vec2 fromNode(vec2 node) { return turned(_HexToWorld, node) + _HexOrigin.xy; }

// the middle of a node that is given by column and row: every second row is shifted by half a node
vec2 middleOf(vec2 columnRow) { return fromNode(vec2(columnRow.x - floor(columnRow.y * 0.5), columnRow.y)); }

float random(vec2 p) { return fract(sin(dot(p, vec2(12.99, 78.23))) * 4375.85); }

#vertex
// the world bends away from the middle of the view
vec4 bent(vec3 place)
{
    vec4 seen = view * vec4(place, 1.0);
    seen.y -= _CurvedParam.x * seen.y * seen.y;
    return projection * seen;
}

// into a target that covers a part of the world, whatever the camera
vec4 onTarget(vec4 bounds, vec2 ground) { return vec4(within(bounds, ground) * 2.0 - 1.0, 0.0, 1.0); }

#fragment
// what is painted as it looks on level ground at noon, which the sun makes a tenth brighter, at any other hour
vec3 atThisHour(vec3 painted) { return withLight(painted, vec3(0.0, 1.0, 0.0)) / 1.1; }

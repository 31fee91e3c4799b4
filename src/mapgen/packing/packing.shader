{
    "name": "Map/CirclePacking",
    "depthTest": "off", "depthWrite": false, "cull": "off",
    "properties": { "_MainTex": "white", "_Circles": "white", "_Forces": "white", "_Cells": "white", "_Ranks": "white" },
    "passes": [{ "name": "ProcessForce" }, { "name": "ProcessMovement" }, { "name": "Rank" }, { "name": "File" }]
}

uniform sampler2D _Circles;     // Centre (xy), radius (z) and cell (w) of each circle.
uniform sampler2D _Forces;      // Force on each circle (xy). z is 1 when the circle is pushed.
uniform sampler2D _Cells;       // 32 circle ids for each cell. -1 is a free place.
uniform sampler2D _Ranks;       // The place of each circle in the new lists of the cells.
uniform vec4 _CellInfo;         // Number of cells along x and y, and number of circles.
uniform vec4 _MapInfo;          // Lower corner of the rectangle, and size of a cell.
uniform float _Tolerance;

const int Slots = 32;

// Returns the texel in which a texture stores the value with an index.
ivec2 texelOf(sampler2D data, int index) { int width = textureSize(data, 0).x; return ivec2(index % width, index / width); }

// Returns the value with an index.
vec4 valueOf(sampler2D data, int index) { return texelFetch(data, texelOf(data, index), 0); }

#vertex ProcessForce
void main() { gl_Position = vec4(position, 1.0); }

#fragment ProcessForce
// Each circle adds up only the forces on itself, because a fragment shader cannot write to the texels of other circles.
void main()
{
    int self = int(gl_FragCoord.y) * textureSize(_Circles, 0).x + int(gl_FragCoord.x);
    vec4 circle = valueOf(_Circles, self);
    result = vec4(0.0);
    if (self >= int(_CellInfo.z) || circle.w < 0.0) return;
    ivec2 size = ivec2(_CellInfo.xy), home = ivec2(int(circle.w) % size.x, int(circle.w) / size.x);
    for (int y = max(home.y - 1, 0); y <= min(home.y + 1, size.y - 1); y++)
        for (int x = max(home.x - 1, 0); x <= min(home.x + 1, size.x - 1); x++)
            for (int slot = 0; slot < Slots; slot++)
            {
                int id = int(valueOf(_Cells, (y * size.x + x) * Slots + slot).x);
                if (id < 0) break;
                if (id == self) continue;
                vec4 other = valueOf(_Circles, id);
                vec2 fromOther = circle.xy - other.xy;
                float centerDistance = length(fromOther), radiusSum = circle.z + other.z;
                float overlap = radiusSum - centerDistance;
                if (overlap <= _Tolerance) continue;
                vec2 direction = fromOther / centerDistance;
                if (centerDistance <= 0.0)
                {
                    // Circles with the same centre have no direction between them, so push them in opposite directions. The angle depends
                    // on the lower id, so that both circles compute the same one.
                    float angle = float(min(self, id)) * 2.4;
                    direction = vec2(cos(angle), sin(angle)) * (self < id ? 1.0 : -1.0);
                }
                // The overlap is divided between both circles in proportion to their radii.
                result.xy += direction * overlap * (circle.z / radiusSum);
                result.z = 1.0;
            }
}

#vertex ProcessMovement
void main() { gl_Position = vec4(position, 1.0); }

#fragment ProcessMovement
void main()
{
    int self = int(gl_FragCoord.y) * textureSize(_Circles, 0).x + int(gl_FragCoord.x);
    vec4 circle = valueOf(_Circles, self);
    // The forces on two circles add up to their overlap. Twice this distance leaves a gap between them. Move the circle by one cell at
    // most, because the Rank pass looks for circles only in neighbouring cells.
    circle.xy += clamp(valueOf(_Forces, self).xy * 2.0, -_MapInfo.zw, _MapInfo.zw);
    // A circle that has left the rectangle gets no cell again.
    ivec2 cell = ivec2(floor((circle.xy - _MapInfo.xy) / _MapInfo.zw)), size = ivec2(_CellInfo.xy);
    bool isOutside = circle.w < 0.0 || any(lessThan(cell, ivec2(0))) || any(greaterThanEqual(cell, size));
    circle.w = isOutside ? -1.0 : float(cell.y * size.x + cell.x);
    result = circle;
}

#vertex Rank
void main() { gl_Position = vec4(position, 1.0); }

#fragment Rank
// Finds the place of each circle in the new list of its cell: the number of circles with a lower id that are in the same cell now.
// The lists are still those from before the movement, so the neighbouring cells are searched as well.
void main()
{
    int self = int(gl_FragCoord.y) * textureSize(_Circles, 0).x + int(gl_FragCoord.x);
    int cell = int(valueOf(_Circles, self).w), slot = 0;
    result = vec4(-1.0);
    if (cell < 0 || self >= int(_CellInfo.z)) return;
    ivec2 size = ivec2(_CellInfo.xy), home = ivec2(cell % size.x, cell / size.x);
    for (int y = max(home.y - 1, 0); y <= min(home.y + 1, size.y - 1); y++)
        for (int x = max(home.x - 1, 0); x <= min(home.x + 1, size.x - 1); x++)
            for (int i = 0; i < Slots; i++)
            {
                int other = int(valueOf(_Cells, (y * size.x + x) * Slots + i).x);
                if (other < 0) break;
                if (other < self && int(valueOf(_Circles, other).w) == cell) slot++;
            }
    if (slot < Slots) result = vec4(cell * Slots + slot);
}

#vertex File
// Draws each circle as a point onto its place in the lists of the cells.
flat out float id;

void main()
{
    id = float(gl_VertexID);
    int slot = int(valueOf(_Ranks, gl_VertexID).x);
    if (slot < 0)
    {
        // A circle without a place lies outside of the picture, so that it is not drawn.
        gl_Position = vec4(2.0, 2.0, 0.0, 1.0);
        return;
    }
    vec2 texel = (vec2(texelOf(_Cells, slot)) + 0.5) / vec2(textureSize(_Cells, 0));
    gl_Position = vec4(texel * 2.0 - 1.0, 0.0, 1.0);
}

#fragment File
flat in float id;

void main() { result = vec4(id); }

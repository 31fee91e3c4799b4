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

ivec2 place(sampler2D data, int index) { int width = textureSize(data, 0).x; return ivec2(index % width, index / width); }
vec4 at(sampler2D data, int index) { return texelFetch(data, place(data, index), 0); }

#vertex ProcessForce
void main() { gl_Position = vec4(position, 1.0); }

#fragment ProcessForce
// Each circle adds up only the forces on itself, because a fragment shader cannot write to the texels of other circles.
void main()
{
    int self = int(gl_FragCoord.y) * textureSize(_Circles, 0).x + int(gl_FragCoord.x);
    vec4 me = at(_Circles, self);
    result = vec4(0.0);
    if (self >= int(_CellInfo.z) || me.w < 0.0) return;
    ivec2 size = ivec2(_CellInfo.xy), home = ivec2(int(me.w) % size.x, int(me.w) / size.x);
    for (int y = max(home.y - 1, 0); y <= min(home.y + 1, size.y - 1); y++)
        for (int x = max(home.x - 1, 0); x <= min(home.x + 1, size.x - 1); x++)
            for (int slot = 0; slot < Slots; slot++)
            {
                int id = int(at(_Cells, (y * size.x + x) * Slots + slot).x);
                if (id < 0) break;
                if (id == self) continue;
                vec4 other = at(_Circles, id);
                vec2 way = me.xy - other.xy;
                float range = length(way), both = me.z + other.z;
                if (both - range <= _Tolerance) continue;
                float turn = float(min(self, id)) * 2.4;
                // Two circles with the same centre have no direction between them, so push them in opposite directions.
                vec2 direction = range > 0.0 ? way / range : vec2(cos(turn), sin(turn)) * (self < id ? 1.0 : -1.0);
                result.xy += direction * (both - range) * (me.z / both);
                result.z = 1.0;
            }
}

#vertex ProcessMovement
void main() { gl_Position = vec4(position, 1.0); }

#fragment ProcessMovement
void main()
{
    int self = int(gl_FragCoord.y) * textureSize(_Circles, 0).x + int(gl_FragCoord.x);
    vec4 me = at(_Circles, self);
    // Move the circle by one cell at most. The Rank pass looks for circles only in neighbouring cells.
    me.xy += clamp(at(_Forces, self).xy * 2.0, -_MapInfo.zw, _MapInfo.zw);
    ivec2 cell = ivec2(floor((me.xy - _MapInfo.xy) / _MapInfo.zw)), size = ivec2(_CellInfo.xy);
    me.w = me.w < 0.0 || any(lessThan(cell, ivec2(0))) || any(greaterThanEqual(cell, size)) ? -1.0 : float(cell.y * size.x + cell.x);
    result = me;
}

#vertex Rank
void main() { gl_Position = vec4(position, 1.0); }

#fragment Rank
// Finds the place of each circle in the new list of its cell: the number of circles with a lower id that are in the same cell now.
// The lists are still those from before the movement, so the neighbouring cells are searched as well.
void main()
{
    int self = int(gl_FragCoord.y) * textureSize(_Circles, 0).x + int(gl_FragCoord.x);
    int cell = int(at(_Circles, self).w), slot = 0;
    result = vec4(-1.0);
    if (cell < 0 || self >= int(_CellInfo.z)) return;
    ivec2 size = ivec2(_CellInfo.xy), home = ivec2(cell % size.x, cell / size.x);
    for (int y = max(home.y - 1, 0); y <= min(home.y + 1, size.y - 1); y++)
        for (int x = max(home.x - 1, 0); x <= min(home.x + 1, size.x - 1); x++)
            for (int i = 0; i < Slots; i++)
            {
                int other = int(at(_Cells, (y * size.x + x) * Slots + i).x);
                if (other < 0) break;
                if (other < self && int(at(_Circles, other).w) == cell) slot++;
            }
    if (slot < Slots) result = vec4(cell * Slots + slot);
}

#vertex File
// Draws each circle as a point onto its place in the lists of the cells.
flat out float id;

void main()
{
    id = float(gl_VertexID);
    int slot = int(at(_Ranks, gl_VertexID).x);
    if (slot < 0)
    {
        // A circle without a place lies outside of the picture, so that it is not drawn.
        gl_Position = vec4(2.0, 2.0, 0.0, 1.0);
        return;
    }
    vec2 texel = (vec2(place(_Cells, slot)) + 0.5) / vec2(textureSize(_Cells, 0));
    gl_Position = vec4(texel * 2.0 - 1.0, 0.0, 1.0);
}

#fragment File
flat in float id;

void main() { result = vec4(id); }

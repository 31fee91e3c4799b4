// The colours of land and sea, from the texture that each map has: slope (r, g), kind of ground (b), distance from the shore (a).
uniform sampler2D _MainTex;

// as they are painted, before any light
const vec3 snow = COLOR(0xE4DFD0), rock = COLOR(0x8A836F), dry = COLOR(0x928E5C), meadow = COLOR(0x7C9058), lush = COLOR(0x68834D), wood = COLOR(0x496A40), thicket = COLOR(0x3B5839);
const vec3 sand = COLOR(0xC6B487), wetSand = COLOR(0xA2936C);
const vec3 deep = COLOR(0x274F57), open = COLOR(0x336A72), shelf = COLOR(0x4F8F8D), shallow = COLOR(0x7FB3A2), foam = COLOR(0xE6EBD8);

// 0 to 1, from the summits into the woods
vec3 groundColor(float kind)
{
    vec3 c = mix(snow, rock, clamp(kind * 6.0, 0.0, 1.0));
    c = mix(c, dry, clamp(kind * 6.0 - 1.0, 0.0, 1.0));
    c = mix(c, meadow, clamp(kind * 6.0 - 2.0, 0.0, 1.0));
    c = mix(c, lush, clamp(kind * 6.0 - 3.0, 0.0, 1.0));
    c = mix(c, wood, clamp(kind * 6.0 - 4.0, 0.0, 1.0));
    return mix(c, thicket, clamp(kind * 6.0 - 5.0, 0.0, 1.0));
}

vec3 seaColor(float away)
{
    vec3 c = mix(shallow, shelf, smoothstep(0.0, 4.0, away));
    c = mix(c, open, smoothstep(3.0, 14.0, away));
    return mix(c, deep, smoothstep(14.0, 31.0, away));
}

// stored as d / (|d| + 12), fine near the shore; below 0 in the water
float shoreOf(float stored)
{
    float a = stored * 2.0 - 1.0;
    return 12.0 * a / (1.001 - abs(a));
}

// From the bed of the sea up to level land, 0 to 1. A gentle toe under the water lets a small tide move the shore.
float heightOf(float shore) { return clamp(shore < 0.0 ? 0.1 + shore / 16.0 : 0.1 + 0.9 * shore / 3.8, 0.0, 1.0); }

// What lies between four texels. Graphics cards may mix them in steps of their 8 bits, and a shore would show each.
vec4 mixedAt(sampler2D map, vec2 uv)
{
    ivec2 last = textureSize(map, 0) - 1;
    vec2 place = uv * vec2(last + 1) - 0.5, part = fract(place);
    ivec2 low = clamp(ivec2(floor(place)), ivec2(0), last), high = min(low + 1, last);
    vec4 below = mix(texelFetch(map, low, 0), texelFetch(map, ivec2(high.x, low.y), 0), part.x);
    return mix(below, mix(texelFetch(map, ivec2(low.x, high.y), 0), texelFetch(map, high, 0), part.x), part.y);
}

// every three neighbouring nodes span a triangle of one colour: that makes flat ground low-poly
struct Facet { vec2 middle; float grain; };

// the corners stray from their nodes: in rows they would draw lines through the whole country
vec2 strayOf(vec2 corner)
{
    float chance = fract(52.98292 * fract(dot(corner, vec2(0.0671106, 0.0058372))));
    return vec2(chance, fract(chance * 64.0)) * 0.56 - 0.28;
}

Facet facetAt(vec2 ground, float fineness)
{
    vec2 node = toNode(ground) * fineness, cell = floor(node), part = node - cell;
    float upper = step(1.0, part.x + part.y);
    part = mix(part, 1.0 - part.yx, upper);
    vec2 far = strayOf(cell + upper);
    node -= far + (strayOf(cell + vec2(1.0, 0.0)) - far) * part.x + (strayOf(cell + vec2(0.0, 1.0)) - far) * part.y;
    cell = floor(node);
    upper = step(1.0, node.x - cell.x + node.y - cell.y);
    return Facet(fromNode((cell + (1.0 + upper) / 3.0) / fineness), random(cell + upper * 0.5) - 0.5);
}

#fragment
// woods from above: a crown of six sides at each corner of a fine grid. Trees that are on their way are not missed.
vec3 underCrowns(vec2 ground, vec3 bare)
{
    const float fineness = 2.8, side = 1.0471976;
    vec2 cell = floor(toNode(ground) * fineness), off = vec2(0.0);
    float nearest = 1.0, own = 0.0;
    for (int i = 0; i < 4; i++)
    {
        vec2 corner = cell + vec2(i & 1, i >> 1);
        float chance = random(corner), other = random(corner + 0.5);
        vec2 from = (ground - fromNode((corner + vec2(chance, other) * 0.4 - 0.2) / fineness)) / (0.8 + 0.25 * other);
        float away = length(from);
        if (away < nearest) nearest = away, own = chance, off = from;
    }
    float turn = (floor(atan(off.y, off.x) / side + own) + 0.5 - own) * side;
    vec3 crown = own > 0.93 ? COLOR(0xA88645) : mix(COLOR(0x466B40), COLOR(0x718C46), own);
    vec3 seen = withLight(crown, nearest < 0.4 ? vec3(0.0, 1.0, 0.0) : normalize(vec3(cos(turn), 0.9, sin(turn))));
    return nearest < 1.0 ? seen : bare;
}

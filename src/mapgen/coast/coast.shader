{
    "name": "Map/Coastline",
    "depthTest": "off", "depthWrite": false, "cull": "off",
    "properties": { "_MainTex": "white" },
    "passes": [{ "name": "FindCoastline" }, { "name": "MarkShallow" }, { "name": "MarkCoastline" }, { "name": "Test" }]
}

uniform sampler2D _MainTex;             // The packed data of one map node in each texel.
uniform vec4 _DirectionOffset[12];      // Offsets to the six neighbours, first for even rows, then for odd rows.
uniform vec4 _BoundInfo;                // Map coordinates of the sector's first node, and the size of the sector.
uniform float _RandomSeed;

const int Ocean = 1 << 11, NearOcean = 1 << 13, Coast = 1 << 15;

// Returns the packed data of a node as a number from 0 to 65535.
int nodeAt(ivec2 at) { return int(texelFetch(_MainTex, at, 0).x) & 65535; }

// Converts packed data to a signed 16-bit number, as the nodes store it.
vec4 toTexel(int node) { return vec4(float(node >= 32768 ? node - 65536 : node)); }

// Scrambles the bits of a number, so that similar numbers give very different results.
uint scramble(uint x)
{
    x = (x ^ x >> 16) * 0x7feb352du;
    x = (x ^ x >> 15) * 0x846ca68bu;
    return x ^ x >> 16;
}

// Returns a random number that depends only on the position and the seed.
uint randomAt(ivec2 at) { return scramble(uint(at.x) ^ scramble(uint(at.y) ^ uint(_RandomSeed))); }

// True when a neighbour within the sector has this value in the bits of the flag.
bool touches(ivec2 at, int flag, int value)
{
    ivec2 size = ivec2(_BoundInfo.zw);
    int row = (int(_BoundInfo.y) + at.y) & 1;
    for (int i = 0; i < 6; i++)
    {
        ivec2 other = at + ivec2(_DirectionOffset[row * 6 + i].xy);
        if (all(greaterThanEqual(other, ivec2(0))) && all(lessThan(other, size)) && (nodeAt(other) & flag) == value) return true;
    }
    return false;
}

// Lets the coast grow: one in four sea nodes next to it becomes coast as well.
vec4 grown(ivec2 at)
{
    int node = nodeAt(at);
    if ((node & Ocean) != 0 && touches(at, Coast, Coast) && (randomAt(at + ivec2(_BoundInfo.xy)) & 3u) == 0u) node |= Coast;
    return toTexel(node);
}

#vertex
void main() { gl_Position = vec4(position, 1.0); }

#fragment FindCoastline
void main()
{
    ivec2 at = ivec2(gl_FragCoord.xy);
    int node = nodeAt(at);
    bool isOcean = (node & Ocean) != 0;
    node &= ~NearOcean;
    if (touches(at, Ocean, isOcean ? 0 : Ocean)) node |= isOcean ? Coast : NearOcean;
    result = toTexel(node);
}

#fragment MarkShallow
void main() { result = grown(ivec2(gl_FragCoord.xy)); }

#fragment MarkCoastline
void main() { result = grown(ivec2(gl_FragCoord.xy)); }

#fragment Test
void main() { result = vec4(vec3(randomAt(ivec2(gl_FragCoord.xy)) & 255u) / 255.0, 1.0); }

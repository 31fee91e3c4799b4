-- Defines vectors, quaternions and colours, which are small tables with named fields. Scripts may add functions to these classes.
-- The arguments are the Lua registry and its first free index, see LuaSlot.
local registry, slot = ...
local setmetatable, format = setmetatable, string.format

-- Makes a class available to scripts by its name, and stores its constructor and metatable for the host.
local function define(name, new, meta, class)
    class.New = new
    meta.__index = class
    _G[name] = class
    registry[slot] = new
    registry[slot + 1] = meta
    slot = slot + 2
end

do
    local meta = {}
    local function new(x, y) return setmetatable({ x = x or 0, y = y or 0 }, meta) end
    function meta.__add(a, b) return new(a.x + b.x, a.y + b.y) end
    function meta.__sub(a, b) return new(a.x - b.x, a.y - b.y) end
    function meta.__mul(a, factor) return new(a.x * factor, a.y * factor) end
    function meta.__div(a, divisor) return new(a.x / divisor, a.y / divisor) end
    function meta.__unm(a) return new(-a.x, -a.y) end
    function meta.__eq(a, b) return a.x == b.x and a.y == b.y end
    function meta.__tostring(a) return format('(%g, %g)', a.x, a.y) end
    define('Vector2', new, meta, {})
end

do
    local meta = {}
    local function new(x, y, z) return setmetatable({ x = x or 0, y = y or 0, z = z or 0 }, meta) end
    function meta.__add(a, b) return new(a.x + b.x, a.y + b.y, a.z + b.z) end
    function meta.__sub(a, b) return new(a.x - b.x, a.y - b.y, a.z - b.z) end
    function meta.__mul(a, factor) return new(a.x * factor, a.y * factor, a.z * factor) end
    function meta.__div(a, divisor) return new(a.x / divisor, a.y / divisor, a.z / divisor) end
    function meta.__unm(a) return new(-a.x, -a.y, -a.z) end
    function meta.__eq(a, b) return a.x == b.x and a.y == b.y and a.z == b.z end
    function meta.__tostring(a) return format('(%g, %g, %g)', a.x, a.y, a.z) end
    define('Vector3', new, meta, {})
end

-- Vector4 and Quaternion have the same fields. The host tells them apart by their metatables.
for _, name in ipairs { 'Vector4', 'Quaternion' } do
    local meta = {}
    local function new(x, y, z, w) return setmetatable({ x = x or 0, y = y or 0, z = z or 0, w = w or 0 }, meta) end
    function meta.__eq(a, b) return a.x == b.x and a.y == b.y and a.z == b.z and a.w == b.w end
    function meta.__tostring(a) return format('(%g, %g, %g, %g)', a.x, a.y, a.z, a.w) end
    define(name, new, meta, {})
end

do
    local meta = {}
    local function new(r, g, b, a) return setmetatable({ r = r or 0, g = g or 0, b = b or 0, a = a or 1 }, meta) end
    function meta.__eq(a, b) return a.r == b.r and a.g == b.g and a.b == b.b and a.a == b.a end
    function meta.__tostring(c) return format('(%g, %g, %g, %g)', c.r, c.g, c.b, c.a) end
    define('Color', new, meta, {})
end

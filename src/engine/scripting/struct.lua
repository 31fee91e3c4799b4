-- The struct module: pack(format, ...), unpack(format, data, position) and size(format).
-- Formats: < > byte order, !n alignment, b B h H l L i I T whole numbers (i and I with a size), f d reals,
-- s text up to a zero byte, cn n bytes (c0 as many as the number before says), x a zero byte.
local ffi = ...
local bytes = ffi.typeof 'uint8_t[?]'
local number = ffi.new 'union { double d; float f; uint64_t u; int64_t i; uint8_t b[8]; }'
local sizes = { b = 1, B = 1, h = 2, H = 2, i = 4, I = 4, l = 8, L = 8, T = 8, f = 4, d = 8, x = 1, s = 0, c = 1 }
local signed = { b = true, h = true, i = true, l = true }
local sized = { i = true, I = true, c = true, ['!'] = true }
local byte, find, sub, rep, concat = string.byte, string.find, string.sub, string.rep, table.concat
local band, tonumber, tostring, type, error, pcall, spread = bit.band, tonumber, tostring, type, error, pcall, unpack

-- Calls visit(kind, size, padding) for each value in the format; it returns how many bytes the value took.
local function each(format, visit)
    local layout, at, position = { align = 1 }, 0, 1
    while position <= #format do
        local kind, width = sub(format, position, position), nil
        position = position + 1
        if sized[kind] then
            local _, last = find(format, '^%d+', position)
            if last then width, position = tonumber(sub(format, position, last)), last + 1 end
        end
        if kind == '<' or kind == '>' then
            layout.isBig = kind == '>'
        elseif kind == '!' then
            layout.align = width or 8
            if layout.align == 0 or band(layout.align, layout.align - 1) ~= 0 then error('alignment is not a power of 2', 0) end
        elseif kind ~= ' ' then
            local size = width or sizes[kind] or error("invalid format option '" .. kind .. "'", 0)
            if kind ~= 'c' and size > 32 then error('integral size ' .. size .. ' is larger than limit of 32', 0) end
            local isAligned = kind ~= 'c' and kind ~= 's' and size > 0
            local padding = isAligned and -at % (size < layout.align and size or layout.align) or 0
            at = at + padding + visit(kind, size, padding, layout.isBig)
        end
    end
    return at
end

local function pack(format, ...)
    local values, parts, taken = { ... }, {}, 0
    local function take(expected)
        taken = taken + 1
        local value = values[taken]
        if expected == 'number' then value = tonumber(value) or value elseif type(value) == 'number' then value = tostring(value) end
        if type(value) == expected then return value end
        error(("bad argument #%d to 'pack' (%s expected, got %s)"):format(taken + 1, expected, value == nil and 'no value' or type(value)), 0)
    end
    local function encode(kind, size, isBig)
        local value = take 'number'
        local isReal = kind == 'f' or kind == 'd'
        if kind == 'f' then number.f = value elseif kind == 'd' then number.d = value elseif value < 0 then number.i = value else number.u = value end
        local data, beyond = bytes(size), not isReal and value < 0 and 255 or 0
        for i = 0, size - 1 do data[isBig and size - 1 - i or i] = i < 8 and number.b[i] or beyond end
        return ffi.string(data, size)
    end
    each(format, function(kind, size, padding, isBig)
        local part
        if kind == 'x' then part = '\0'
        elseif kind == 's' then part = take 'string' .. '\0'
        elseif kind == 'c' then
            part = take 'string'
            if #part < size then error('string too short', 0) end
            if size > 0 then part = sub(part, 1, size) end
        else part = encode(kind, size, isBig) end
        parts[#parts + 1] = rep('\0', padding) .. part
        return #part
    end)
    return concat(parts)
end

local function unpack(format, data, position)
    local values, count, at = {}, 0, (position or 1) - 1
    local function give(value)
        count = count + 1
        values[count] = value
    end
    local function decode(kind, size, isBig)
        local top = byte(data, isBig and at + 1 or at + size)
        number.i = signed[kind] and top > 127 and -1 or 0
        for i = 0, (size < 8 and size or 8) - 1 do number.b[i] = byte(data, isBig and at + size - i or at + i + 1) end
        return tonumber(kind == 'f' and number.f or kind == 'd' and number.d or signed[kind] and number.i or number.u)
    end
    each(format, function(kind, size, padding, isBig)
        at = at + padding
        if kind == 'c' and size == 0 then
            size = values[count]
            if type(size) ~= 'number' then error("format 'c0' needs a previous size", 0) end
            values[count], count = nil, count - 1
        end
        if at < 0 or size < 0 or at + size > #data then error('data string too short', 0) end
        if kind == 's' then
            local stop = find(data, '\0', at + 1, true) or error('unfinished string in data', 0)
            give(sub(data, at + 1, stop - 1))
            size = stop - at
        elseif kind == 'c' then give(sub(data, at + 1, at + size))
        elseif kind ~= 'x' then give(decode(kind, size, isBig)) end
        at = at + size
        return size
    end)
    give(at + 1)
    return spread(values, 1, count)
end

local function size(format)
    return each(format, function(kind, width)
        if kind == 's' or kind == 'c' and width == 0 then error('variable-size format', 0) end
        return width
    end)
end

-- Errors carry the line that called the module.
local function checked(call)
    local function answer(ok, ...)
        if not ok then return error(..., 2) end
        return ...
    end
    return function(...) return answer(pcall(call, ...)) end
end

struct = { pack = checked(pack), unpack = checked(unpack), size = checked(size) }
package.loaded.struct = struct

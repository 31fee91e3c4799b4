-- The struct module converts values to binary data and back: pack(format, ...), unpack(format, data, position) and size(format).
-- A format consists of:
--   < >                  little or big endian for all that follows
--   !n                   alignment to n bytes
--   b h i l              signed whole numbers of 1, 2, 4 and 8 bytes; a size may follow the i
--   B H I L T            the same without a sign; T has 8 bytes
--   f d                  floats of 4 and 8 bytes
--   s                    text that ends with a zero byte
--   cn                   n bytes; c0 takes as many bytes as the number before it says
--   x                    a zero byte
local ffi = ...

-- PERF: Don't compile this file. Every format takes another path through the loops below. Compiled, they become a hundred small pieces of
-- machine code and run five times slower.
jit.off(true, true)

local number = ffi.new 'union { double d; float f; uint64_t u; int64_t i; }'    -- converts numbers to bytes and back
local sizes = { b = 1, B = 1, h = 2, H = 2, i = 4, I = 4, l = 8, L = 8, T = 8, f = 4, d = 8, x = 1, s = 0, c = 1 }
local isSigned = { b = true, h = true, i = true, l = true }
local mayHaveSize = { i = true, I = true, c = true, ['!'] = true }
local byte, char, find, sub, rep, reverse = string.byte, string.char, string.find, string.sub, string.rep, string.reverse
local concat, copy, text = table.concat, ffi.copy, ffi.string
local ceil, floor = math.ceil, math.floor
local band, tonumber, tostring, type, error, pcall, spread = bit.band, tonumber, tostring, type, error, pcall, unpack

local MAX_FORMATS = 200
local stepsOfFormat, formatCount = {}, 0

-- Parses a format into a list of steps, one for each value. The list is stored, because scripts use the same formats over and over.
local function parse(format)
    local steps, position, isBig, align = {}, 1, false, 1
    while position <= #format do
        local kind = sub(format, position, position)
        local width
        position = position + 1
        if mayHaveSize[kind] then
            local _, last = find(format, '^%d+', position)
            if last then
                width = tonumber(sub(format, position, last))
                position = last + 1
            end
        end
        if kind == '<' or kind == '>' then
            isBig = kind == '>'
        elseif kind == '!' then
            align = width or 8
            if align == 0 or band(align, align - 1) ~= 0 then error('alignment is not a power of 2', 0) end
        elseif kind ~= ' ' then
            local size = width or sizes[kind] or error("invalid format option '" .. kind .. "'", 0)
            local isText = kind == 's' or kind == 'c'
            if not isText and (size == 0 or size > 32) then error('integral size ' .. size .. ' is not within 1 and 32', 0) end
            -- Numbers are aligned to their own size, but at most to the alignment of the format. Texts are not aligned.
            steps[#steps + 1] = { kind = kind, size = size, isBig = isBig, align = isText and 1 or size < align and size or align }
        end
    end
    if formatCount == MAX_FORMATS then
        stepsOfFormat = {}
        formatCount = 0
    end
    stepsOfFormat[format] = steps
    formatCount = formatCount + 1
    return steps
end

-- Returns an argument of pack. Numbers and strings are converted into each other as needed, and other types are an error.
local function argument(values, index, expected)
    local value = values[index]
    if expected == 'number' then
        value = tonumber(value) or value
    elseif type(value) == 'number' then
        value = tostring(value)
    end
    if type(value) == expected then return value end
    local actual = value == nil and 'no value' or type(value)
    return error(("bad argument #%d to 'pack' (%s expected, got %s)"):format(index + 1, expected, actual), 0)
end

-- Returns the bytes of a number. PERF: LuaJIT only interprets this file, which makes the ffi library slow. So whole numbers of up to six
-- bytes are divided by arithmetic, which is exact for them. Only larger numbers go through the ffi value `number`.
local function encode(step, value)
    local kind, size, bytes = step.kind, step.size, nil
    if kind == 'f' then
        number.f = value
        bytes = text(number, 4)
    elseif kind == 'd' then
        number.d = value
        bytes = text(number, 8)
    else
        value = value < 0 and ceil(value) or floor(value)
        if size <= 6 then
            bytes = char(value % 0x100, floor(value / 0x100) % 0x100, floor(value / 0x10000) % 0x100,
                floor(value / 0x1000000) % 0x100, floor(value / 0x100000000) % 0x100, floor(value / 0x10000000000) % 0x100)
        else
            if value < 0 then number.i = value else number.u = value end
            bytes = text(number, 8) .. rep(value < 0 and '\255' or '\0', size - 8)
        end
        bytes = sub(bytes, 1, size)
    end
    return step.isBig and reverse(bytes) or bytes
end

-- Reads the number that begins at an offset in the data.
local function decode(step, data, offset)
    local kind, size = step.kind, step.size
    local bytes = sub(data, offset + 1, offset + size)
    if step.isBig then bytes = reverse(bytes) end
    if kind == 'f' then
        copy(number, bytes, 4)
        return tonumber(number.f)
    elseif kind == 'd' then
        copy(number, bytes, 8)
        return number.d
    elseif size <= 6 then
        local a, b, c, d, e, f = byte(bytes, 1, size)
        local value = a + (b or 0) * 0x100 + (c or 0) * 0x10000 + (d or 0) * 0x1000000 + (e or 0) * 0x100000000 + (f or 0) * 0x10000000000
        local isNegative = isSigned[kind] and value >= 2 ^ (8 * size - 1)
        return isNegative and value - 2 ^ (8 * size) or value
    end
    -- A number of 7 bytes doesn't set the highest byte of the union. Begin with -1 for a negative number, so that all bits of that byte are
    -- 1.
    number.i = isSigned[kind] and byte(bytes, size) > 127 and -1 or 0
    copy(number, bytes, size < 8 and size or 8)
    return tonumber(isSigned[kind] and number.i or number.u)
end

-- Returns a string with the values in the given format.
local function pack(format, ...)
    local steps = stepsOfFormat[format] or parse(format)
    local values = { ... }
    local parts = {}
    local valueIndex = 0
    local offset = 0
    for i = 1, #steps do
        local step = steps[i]
        local kind = step.kind
        local part = '\0'
        if kind ~= 'x' then
            valueIndex = valueIndex + 1
            if kind == 's' then
                part = argument(values, valueIndex, 'string') .. '\0'
            elseif kind == 'c' then
                part = argument(values, valueIndex, 'string')
                if #part < step.size then error('string too short', 0) end
                if step.size > 0 then part = sub(part, 1, step.size) end
            else
                part = encode(step, argument(values, valueIndex, 'number'))
            end
        end
        -- Fill up with zeros to the next multiple of the alignment.
        local padding = -offset % step.align
        parts[i] = padding > 0 and rep('\0', padding) .. part or part
        offset = offset + padding + #part
    end
    return concat(parts)
end

-- Returns the values that a string contains from a position on, and the position after the last one.
local function unpack(format, data, position)
    local steps = stepsOfFormat[format] or parse(format)
    local values = {}
    local count = 0
    local offset = (position or 1) - 1
    for i = 1, #steps do
        local step = steps[i]
        local kind, size = step.kind, step.size
        offset = offset + -offset % step.align
        if kind == 'c' and size == 0 then
            -- The number before this text is its length, and is not returned.
            size = values[count]
            if type(size) ~= 'number' then error("format 'c0' needs a previous size", 0) end
            count = count - 1
        end
        if not (offset >= 0 and size >= 0 and offset + size <= #data) then error('data string too short', 0) end
        if kind ~= 'x' then count = count + 1 end
        if kind == 's' then
            local stop = find(data, '\0', offset + 1, true) or error('unfinished string in data', 0)
            values[count] = sub(data, offset + 1, stop - 1)
            size = stop - offset
        elseif kind == 'c' then
            values[count] = sub(data, offset + 1, offset + size)
        elseif kind ~= 'x' then
            values[count] = decode(step, data, offset)
        end
        offset = offset + size
    end
    values[count + 1] = offset + 1
    return spread(values, 1, count + 1)
end

-- Returns the number of bytes of a format in which all values have a fixed size.
local function size(format)
    local steps = stepsOfFormat[format] or parse(format)
    local offset = 0
    for i = 1, #steps do
        local step = steps[i]
        if step.kind == 's' or step.kind == 'c' and step.size == 0 then error('variable-size format', 0) end
        offset = offset + -offset % step.align + step.size
    end
    return offset
end

-- Wraps a function of the module so that its errors name the line in the script that called it.
local function checked(call)
    -- Returns the results of pcall without the first, or raises the error at the caller of the module.
    local function answer(ok, ...)
        if not ok then return error(..., 2) end
        return ...
    end
    return function(...) return answer(pcall(call, ...)) end
end

struct = { pack = checked(pack), unpack = checked(unpack), size = checked(size) }
package.loaded.struct = struct

-- Reads any JSON, and writes tables whose values are texts.
local lpeg = require 'lpeg'
local P, R, S, V, C, Cc, Cf, Cg, Cs, Ct = lpeg.P, lpeg.R, lpeg.S, lpeg.V, lpeg.C, lpeg.Cc, lpeg.Cf, lpeg.Cg, lpeg.Cs, lpeg.Ct

local LETTERS = { b = '\b', f = '\f', n = '\n', r = '\r', t = '\t' }

-- Encodes a character as UTF-8. Each byte after the first one holds six bits of its code.
local function character(code)
    if code < 0x80 then return string.char(code) end
    local followingBytes = ''
    -- The first byte has room for codes below this limit, which halves with each following byte.
    local firstByteLimit = 0x40
    repeat
        followingBytes = string.char(0x80 + code % 0x40) .. followingBytes
        code = math.floor(code / 0x40)
        firstByteLimit = firstByteLimit / 2
    until code < firstByteLimit
    return string.char(0x100 - 2 * firstByteLimit + code) .. followingBytes
end

local space = S ' \t\r\n' ^ 0
local hex = R('09', 'af', 'AF')
local function number16(digits) return tonumber(digits, 16) end
-- JSON writes a character above U+FFFF as two escaped halves, which are joined here.
local highHalf = '\\u' * C(S 'dD' * S '89abAB' * hex * hex) / number16
local lowHalf = '\\u' * C(S 'dD' * S 'cdefCDEF' * hex * hex) / number16
local escaped = highHalf * lowHalf / function(high, low) return character(0x10000 + (high - 0xD800) * 0x400 + low - 0xDC00) end
    + '\\u' * C(hex * hex * hex * hex) / number16 / character
    + '\\' * C(1) / function(letter) return LETTERS[letter] or letter end
local text = '"' * Cs((escaped + (1 - S '"\\')) ^ 0) * '"' * space
local number = C(P '-' ^ -1 * R '09' ^ 1 * (S '.eE+-' + R '09') ^ 0) / tonumber * space
local word = (P 'true' * Cc(true) + P 'false' * Cc(false) + P 'null' * Cc(nil)) * space
local comma, colon = ',' * space, ':' * space

local value = space * P {
    text + number + word + V 'list' + V 'record',
    list = Ct('[' * space * (V(1) * (comma * V(1)) ^ 0) ^ -1 * ']') * space,
    record = Cf(Ct '' * '{' * space * (V 'pair' * (comma * V 'pair') ^ 0) ^ -1 * '}', rawset) * space,
    pair = Cg(text * colon * V(1)),
}

local function quote(part)
    return '"' .. part:gsub('[%c"\\]', function(sign) return ('\\u%04x'):format(sign:byte()) end) .. '"'
end

local Json = {}

-- Returns nil when the text is not JSON.
function Json.Decode(source) return value:match(source) end

function Json.Encode(record)
    local members = {}
    for key, part in pairs(record) do members[#members + 1] = quote(key) .. ':' .. quote(part) end
    return '{' .. table.concat(members, ',') .. '}'
end

return Json

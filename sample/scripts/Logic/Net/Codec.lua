-- Turns messages into bytes and back, as Protos/Messages describes them.
local struct = require 'struct'
local Known = require 'Utils.Known'

local messages = Known('the table of messages', require 'Protos.Messages')

-- Formats for the library struct. A text begins with its length.
local ID = '>I2'
local NUMBER = '>I4'
local TEXT = '>I2c0'

local Codec = {}

local namesById = {}
for name, message in pairs(messages) do namesById[message.id] = name end

-- Returns the name of a message. If there is no such message, the table "messages" raises an error.
function Codec.Check(name) return messages[name] and name end

local function write(fields, values, parts)
    for _, field in ipairs(fields) do
        local name, kind = field[1], field[2]
        local value = values[name]
        if kind == 'number' then
            parts[#parts + 1] = struct.pack(NUMBER, value)
        else
            parts[#parts + 1] = struct.pack(TEXT, #value, value)
        end
    end
end

local read

-- Returns the value of a field, and the position after it.
local function readField(kind, data, at)
    if kind == 'number' then return struct.unpack(NUMBER, data, at) end
    if kind == 'text' then return struct.unpack(TEXT, data, at) end
    -- Everything else is a list: its length, and then its numbers or the fields of its items.
    local count, list = nil, {}
    count, at = struct.unpack(NUMBER, data, at)
    for i = 1, count do
        if kind == 'numbers' then
            list[i], at = struct.unpack(NUMBER, data, at)
        else
            list[i], at = read(kind, data, at)
        end
    end
    return list, at
end

function read(fields, data, at)
    local values = {}
    for _, field in ipairs(fields) do
        local name, kind = field[1], field[2]
        values[name], at = readField(kind, data, at)
    end
    return values, at
end

function Codec.Encode(name, values)
    local message = messages[name]
    local parts = { struct.pack(ID, message.id) }
    write(message, values, parts)
    return table.concat(parts)
end

-- Returns the name and the values of a message. If this version does not know the message, returns nil and the id of the message.
function Codec.Decode(data, at)
    local id
    id, at = struct.unpack(ID, data, at)
    local name = namesById[id]
    if not name then return nil, id end
    return name, (read(messages[name], data, at))
end

return Codec

-- Opens the native modules: lpeg at once, the cores of socket and mime when a script requires them. These modules tell the types of their
-- objects apart by the metatables. Scripts must not change these metatables, because an object that passes for one of another type would
-- give access to any memory.
local registry, openLpeg, openSocket, openMime = ...
local getmetatable, ipairs, pairs, setmetatable, type = getmetatable, ipairs, pairs, setmetatable, type

openLpeg()
local patternMeta = registry['lpeg-pattern']
local operators = {}
for name, operator in pairs(patternMeta) do operators[name] = operator end
operators.__gc = nil
patternMeta.__metatable = operators    -- grammar libraries read the operators by getmetatable

package.preload['mime.core'] = openMime

package.preload['socket.core'] = function(name)
    local core = openSocket(name)
    local originalSelect = core.select
    local entryMetas = {}    -- the metatables of the entries that stand for sockets in a call of select, by the type of the socket
    for _, class in ipairs { 'tcp{master}', 'tcp{client}', 'tcp{server}', 'udp{connected}', 'udp{unconnected}' } do
        local meta = registry[class]
        local methods = meta.__index
        local getfd, dirty = methods.getfd, methods.dirty
        entryMetas[class] = { __index = {
            getfd = function(entry) return getfd(entry.socket) end,
            dirty = function(entry) return dirty(entry.socket) end,
        } }
        -- Remove these functions. With them, a script could take over any connection of the process.
        methods.getfd = nil
        methods.setfd = nil
        methods.dirty = nil
        meta.__metatable = class
    end

    -- The original select calls getfd on each object in its lists. Sockets no longer have this function, so put each socket into a table
    -- that has it, called an entry.
    local function toEntries(sockets)
        local entries = {}
        for _, socket in ipairs(sockets or {}) do
            local meta = type(socket) == 'userdata' and entryMetas[getmetatable(socket)]
            if meta then entries[#entries + 1] = setmetatable({ socket = socket }, meta) end
        end
        return entries
    end
    -- Returns the sockets of a list of entries. Like the result of the original select, the table contains each socket both as an item and
    -- as a key.
    local function toSockets(entries)
        local sockets = {}
        for i, entry in ipairs(entries) do
            sockets[i] = entry.socket
            sockets[entry.socket] = i
        end
        return sockets
    end
    function core.select(readers, writers, timeout)
        local readable, writable, problem = originalSelect(toEntries(readers), toEntries(writers), timeout)
        return toSockets(readable), toSockets(writable), problem
    end
    return core
end
